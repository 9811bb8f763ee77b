/*
 * Drives the K-line chart of a running client by keys, mouse and menu commands, and reads the
 * result from the pane's settings, its drawings or the text it shows. Each test begins with a
 * fresh data folder and a client, so nothing carries over from one test to the next. Answers to
 * dialogs and menus are set with WhenModal before the input that opens them, because that input
 * does not return until they close.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/SysParam.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panes/kline/KChartCommands.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/ChartPane.h"
#include "tests/client/DrawnButtons.h"
#include "tests/support/Testing.h"

namespace {

// Types a code with the slash of the number pad: the other slash opens the pane's menu.
void EnterCode(cstr digits)
{
    PressKey(VK_DIVIDE);
    TypeText(digits);
    PressKey(VK_RETURN);
}

}  // namespace

TEST_CASE("a line drawn on the chart stays with its symbol, and comes back with the saved page")
{
    // Outlives both clients of this test, so the second one starts from what the first one saved.
    const CFreshDataFolder folder;
    CString drawn;
    {
        const CTestClient client;
        GetSysParam().UseLastPage = true;
        // The second client can know of this setting only if it is written to the folder.
        GetSysParam().Save();
        client.Command(FrameCommand::CopyToNewPage);
        CKChartPaneWnd& pane = ClickChartPane(client);
        CTABaseWnd& chart = pane.GetChartWnd();
        EnterCode("83");
        REQUIRE(chart.GetCurrentToolID() == Tool::Trend);
        const CPoint middle = chart.GetAreaRect(0).CenterPoint();
        // The line starts 150 pixels left of the centre and 12 below it, and ends 100 right and 10
        // above, so it is 250 wide and rises by 22.
        Drag(chart, middle + CSize(-150, 12), middle + CSize(100, -10));
        REQUIRE(chart.GetDrawings().GetCount() == 1);
        drawn = pane.GetPaneData()->GetToolDataCommand();

        // Page Down goes to another symbol, where the line must not appear, and Page Up comes back
        // to the one it was drawn on.
        PressKey(VK_NEXT);
        CHECK(chart.GetDrawings().GetCount() == 0);
        PressKey(VK_PRIOR);
        CHECK(chart.GetDrawings().GetCount() == 1);

        WhenModal([](CWnd&) {
            TypeText("lines");
            PressKey(VK_RETURN);
        });
        client.Command(PageCommand::Save);
    }
    const CTestClient client;
    CKChartPaneWnd& pane = ClickChartPane(client);
    CHECK(pane.GetPaneData()->GetToolDataCommand() == drawn);
    CHECK(pane.GetChartWnd().GetDrawings().GetCount() == 1);
}

TEST_CASE("the keyboard drives the chart of the start page")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CKChartPaneWnd& pane = ClickChartPane(client);
    const CKChartModeData& settings = pane.GetKChartModeData();

    // The code 00 opens a box to choose from. One step down picks the weekly chart.
    WhenModal([](CWnd&) {
        PressKey(VK_DOWN);
        PressKey(VK_RETURN);
    });
    EnterCode("00");
    CHECK(ShowsText(pane, "週線圖"));
    PressKey(VK_F5, WithControl);
    CHECK(ShowsText(pane, "還原週線圖"));
    // The same key switches the adjusted prices on and off, so this press must take 還原 out of the
    // title again.
    PressKey(VK_F5, WithControl);
    CHECK_FALSE(ShowsText(pane, "還原週線圖"));

    PressKey(VK_F3, WithControl);
    CHECK_FALSE(settings.m_showGrid);
    PressKey(VK_F5, WithAlt);
    CHECK(settings.GetCoord() == PriceScale::Logarithmic);
    PressKey(VK_F10, WithControl);
    CHECK_FALSE(settings.m_showYCoord);
    PressKey(VK_ADD);
    CHECK(settings.m_statusIdx > CKChartModeData::DEFAULT_STATUS_IDX);
    PressKey(VK_SPACE);
    EnterCode("05");
    CHECK_FALSE(ShowsText(pane, "成交量"));

    PressKey(VK_F2);
    const auto newest = pane.GetChartWnd().GetInspectedPlace();
    // The place is optional, and the next check reads from it.
    REQUIRE(newest);
    PressKey(VK_LEFT);
    // One step to the left is one bar older: from bar 99 to bar 98.
    CHECK(pane.GetChartWnd().GetInspectedPlace()->point.bar == newest->point.bar - 1);
    EnterCode("84");
    CHECK(pane.GetChartWnd().GetCurrentToolID() == Tool::Pointer);

    CHECK(pane.GetInspectWnd() == nullptr);
    PressKey(VK_F10);
    CHECK(pane.GetInspectWnd() != nullptr);
    PressKey(VK_F10);
    CHECK(pane.GetInspectWnd() == nullptr);
}

TEST_CASE("a sub-chart is added through its dialog, and a saved indicator set brings it back from the menu")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CKChartPaneWnd& pane = ClickChartPane(client);

    // Leaving the dialog with Escape must add nothing. Only the second visit, closed with OK, adds
    // the RSI.
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    PressKey(VK_F7);
    CHECK_FALSE(ShowsText(pane, "RSI"));
    WhenModal([](CWnd& dialog) { dialog.PostMessage(WM_COMMAND, IDOK); });
    PressKey(VK_F7);
    CHECK(ShowsText(pane, "RSI"));

    WhenModal([](CWnd&) {
        // An ampersand in a Windows menu normally marks the access key of an item, so this name
        // shows whether the menu keeps it as text.
        TypeText("a&b");
        PressKey(VK_RETURN);
    });
    client.Command(KChartCommand::SaveSet);
    // With the area gone, the RSI can come back only from the saved set.
    client.Command(KChartCommand::RemoveArea);
    CHECK_FALSE(ShowsText(pane, "RSI"));

    WhenModal([](CWnd& menu) {
        REQUIRE(ClickText(menu, "套用指標設定"));
        // The sets are in a submenu, a window of its own that is topmost once the first click has
        // opened it.
        REQUIRE(ClickText(*TopmostShownWindow(), "a&b"));
    });
    RightClick(pane, pane.GetClientRect().CenterPoint());
    CHECK(ShowsText(pane, "RSI"));
}

TEST_CASE("a chart with two scales compares with the symbol that its second title's button asks for")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CKChartPaneWnd& pane = ClickChartPane(client);
    constexpr UINT twoScales = 8609;
    client.Command(twoScales);
    // The last check reads through this pointer, so the test ends here if there is no second
    // symbol.
    REQUIRE(pane.GetChartWnd().GetSecondStockKey());

    WhenModal([](CWnd&) {
        TypeText("2317");
        PressKey(VK_RETURN);
    });
    Click(pane.GetChartWnd(), FindDrawnButtons(pane.GetChartWnd()).at(0).rect.CenterPoint());
    CHECK(pane.GetChartWnd().GetSecondStockKey()->GetID() == "2317.TW");
}

TEST_CASE("a chart that was saved without a symbol shows the first of its list")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Enter("11");
    const CKChartPaneWnd* pane = FindChartPane(client.Frame());
    // The double parentheses hand doctest one finished bool, as it cannot take a condition with &&
    // apart.
    REQUIRE((pane && pane->GetStockKey()));
    CHECK(pane->GetStockKey()->GetID() == pane->GetStockList()->GetSymbolID(0));
}
