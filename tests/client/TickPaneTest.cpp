/*
 * Works the tick pane through real clicks and keys in a running client. Each test first finds the
 * pane in the window tree and clicks its chart, so that what is typed next goes to this pane.
 * Results are read from the texts that the windows paint. Where the client needs time to react,
 * the tests pump messages until the text has changed.
 */
#include "panes/tick/TickPaneWnd.h"
#include "platform/dialogs/DialogIds.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/ChartPane.h"
#include "tests/support/Testing.h"

namespace {

// Searches depth first and stops at the first match. Hidden children are skipped together with all
// that is below them, so a pane in a hidden window is not found.
CTickPaneWnd* FindTickPane(CWnd& window)
{
    auto* found = dynamic_cast<CTickPaneWnd*>(&window);
    for (CWnd* child = window.GetWindow(GW_CHILD); child && !found; child = child->GetWindow(GW_HWNDNEXT))
        found = child->IsWindowVisible() ? FindTickPane(*child) : nullptr;
    return found;
}

CTickPaneWnd& ClickTickPane(const CTestClient& client)
{
    CTickPaneWnd* pane = FindTickPane(client.Frame());
    REQUIRE(pane);
    Click(*pane->GetShownView(TickKind::Chart));
    return *pane;
}

}  // namespace

TEST_CASE("the tick pane leads to the quotes of a stock's sector and to its analysis page")
{
    CFreshDataFolder folder;
    CTestClient client;
    CTickPaneWnd& pane = ClickTickPane(client);
    client.Enter("2454");

    SUBCASE("by the group bar")
    {
        // The settings are changed in a copy, and take effect only through ApplyModeData.
        CTickModeData edited = pane.GetTickSettings();
        edited.m_showGroupInfo = true;
        pane.ApplyModeData(&edited);
        REQUIRE(ClickText(pane, "半導體"));
        CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "聯電"); }));
        CHECK(ShowsText(*FindTickPane(client.Frame()), "聯發科"));
        KeepPicture(client.Frame(), "tick-group-link");
    }
    SUBCASE("by the Home key")
    {
        PressKey(VK_HOME);
        CHECK_FALSE(FindTickPane(client.Frame()));
        REQUIRE(FindChartPane(client.Frame()));
        CHECK(ShowsText(*FindChartPane(client.Frame()), "聯發科"));
    }
    SUBCASE("but to no vendor's page")
    {
        WhenModal([](CWnd& box) {
            CHECK(ShowsText(box, "此商品不適用這項內容"));
            box.PostMessage(WM_COMMAND, IDOK);
        });
        CString code = "/999";
        CHECK(pane.RunKeyText(code));
    }
}

TEST_CASE("a code is typed beside the cross of a chart as without it")
{
    CFreshDataFolder folder;
    CTestClient client;
    const CToolPaneBase& chart = *ClickTickPane(client).GetToolChild();
    DoubleClick(chart, chart.GetClientRect().CenterPoint());
    REQUIRE(chart.GetCurrentToolID() == Tool::Inspector);
    // The pane is clicked anew for each code, and looked up anew before its texts are read.
    for (const auto& [code, name] : {std::pair("1504", "東元"), std::pair("TSE", "加權指數")}) {
        ClickTickPane(client);
        TypeText(code);
        PressKey(VK_RETURN);
        CHECK(ShowsText(*FindTickPane(client.Frame()), name));
    }
}

TEST_CASE("the menu key opens the pane's menu also while its list has the keys")
{
    CFreshDataFolder folder;
    CTestClient client;
    CTickPaneWnd& pane = ClickTickPane(client);
    Click(*pane.GetShownView(pane.GetShownKind()));
    // Stays false when no menu opens at all, so the check at the end covers this case too.
    bool isOpen = false;
    WhenModal([&](CWnd& menu) {
        isOpen = ShowsText(menu, "座標範圍");
        PressKey(VK_ESCAPE);
    });
    PressKey(VK_APPS);
    CHECK(isOpen);
}

TEST_CASE("the status bar tells of no trade of the day before")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CWnd& chart = *ClickTickPane(client).GetShownView(TickKind::Chart);
    // The double click brings up the chart's cross, and the mouse then has to rest on the chart
    // for the status bar to tell of a trade.
    DoubleClick(chart, chart.GetClientRect().CenterPoint());
    MoveMouse(chart, chart.GetClientRect().CenterPoint());
    const auto tellsOfTrade = [&] { return client.Frame().GetMessageBar()->GetWindowText().Contains("昨收"); };
    REQUIRE(tellsOfTrade());
    // The embedded clock started at 09:10 on 3 March 2025. This sets it to 08:50 on the next day,
    // and the words about the earlier trade must go.
    CEmbeddedServices::Shared()->Do("time 20250304-085000");
    CHECK(PumpUntil([&] { return !tellsOfTrade(); }));
}
