/*
 * Drives the monitor page of a whole client through simulated trades and alerts, and checks what
 * its panes paint. MonitorPage opens the page and sorts its panes, Force gives the simulator a
 * command and demands that it succeeds, and CountTexts counts what is painted. As the results
 * arrive through messages, the tests pump until a sign appears before they check exact numbers.
 * The data folder is created before the client, so it outlives it.
 */
#include "app/OrderEntryInterface.h"
#include "app/commands/FrameCommands.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/alerts/AlertData.h"
#include "panes/monitor/DUZPaneWnd.h"
#include "panes/monitor/alerts/AlertGrid.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"

namespace {

constexpr const char* MONITOR_PAGE = "page://[PELM.RCFILE]\\即時監控";

// The search does not go into a visible monitor that it has found, but it does look through the
// children of a hidden one.
std::vector<DUZPaneWnd*> FindMonitors(const CWnd& parent)
{
    std::vector<DUZPaneWnd*> found;
    for (const HWND handle : parent.GetChildren()) {
        CWnd& child = *CWnd::FromHandle(handle);
        if (auto* pane = dynamic_cast<DUZPaneWnd*>(&child); pane && pane->IsWindowVisible())
            found.push_back(pane);
        else
            std::ranges::copy(FindMonitors(child), std::back_inserter(found));
    }
    return found;
}

// MonitorPage: the monitor page with its three panes: ticker, trades and alerts
struct MonitorPage {
    explicit MonitorPage(const CTestClient& client)
    {
        REQUIRE(client.Frame().ExecuteCommandString(MONITOR_PAGE, 0));
        // The page is built through messages, so the panes are collected only once exactly three
        // are visible.
        REQUIRE(PumpUntil([&] { return FindMonitors(client.Frame()).size() == 3; }));
        const std::vector<DUZPaneWnd*> panes = FindMonitors(client.Frame());
        for (DUZPaneWnd* pane : panes) {
            // The type is looked at first: an alerts pane counts as such whatever its match form
            // is. Among the others, grids means the trades pane, and what remains is the ticker.
            const DUZModeData& settings = pane->GetSettings<DUZModeData>();
            (settings.m_uiType == DUZModeData::Alerts     ? alerts
             : settings.m_matchForm == DUZModeData::Grids ? matches
                                                          : ticker) = pane;
        }
    }

    // The pointers refer to windows of the client's frame, so they must not be used after the page
    // has been closed.
    DUZPaneWnd* ticker = nullptr;
    DUZPaneWnd* matches = nullptr;
    DUZPaneWnd* alerts = nullptr;
};

void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

int CountTexts(CWnd& window, cstr text)
{
    return static_cast<int>(std::ranges::count(GetPaintedTexts(window), text, &PaintedText::text));
}

}  // namespace

TEST_CASE("the monitor page shows each trade and each alert once, as they come")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const MonitorPage page(client);

    Force("price 2330.TW 941");
    CHECK(PumpUntil([&] { return ShowsText(*page.matches, "941.00") && ShowsText(*page.ticker, "941.00"); }));
    // The wait above accepts one or more, so the exact count is checked apart, to find a trade
    // that is shown twice.
    CHECK(CountTexts(*page.matches, "941.00") == 1);

    // Alerts may be there from the start, so the counts are compared with those taken before the
    // new one.
    const int before = GetIKeloSymbolAlertData()->GetTriggerCount("2330.TW", AlertDirection::Any);
    const int shownBefore = CountTexts(*page.alerts, "台積電");
    Force("alert 2330.TW");
    CHECK(PumpUntil([&] { return CountTexts(*page.alerts, "台積電") > shownBefore; }));
    CHECK(CountTexts(*page.alerts, "台積電") == shownBefore + 1);
    CHECK(GetIKeloSymbolAlertData()->GetTriggerCount("2330.TW", AlertDirection::Any) == before + 1);

    Force("alert 2412.TW");
    REQUIRE(PumpUntil([&] { return ShowsText(*page.alerts, "中華電"); }));
    REQUIRE(ClickText(*page.alerts, "中華電"));
    CHECK(PumpUntil([&] { return client.Frame().GetBars().GetSymbolBox(false)->GetEditText() == "2412"; }));

    DUZModeData settings = page.alerts->GetSettings<DUZModeData>();
    // With the general source as the only one chosen, the alert for 2330.TW must disappear from
    // rows that are already shown.
    settings.m_triggerSources = {static_cast<int>(AlertSource::General)};
    page.alerts->ApplyModeData(&settings);
    CHECK(CountTexts(*page.alerts, "台積電") == 0);
}

TEST_CASE("a notice stands while the latest alerts of thousands of symbols are sorted")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const MonitorPage page(client);
    DUZModeData settings = page.alerts->GetSettings<DUZModeData>();
    settings.m_alertRows = DUZModeData::BySymbol;
    page.alerts->ApplyModeData(&settings);

    // SetLogin allows alerts for every symbol. Otherwise those for the made-up symbols would be refused, since the user
    // has no right to them.
    GetIKeloSymbolAlertData()->SetLogin([](cstr) { return true; });
    // The notice stands only during the sorting, which is over when the click returns, so it is
    // caught by watching paint messages.
    bool isNoticed = false;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& paint) {
        isNoticed |= CWnd::FromHandle(paint.hwnd)->GetWindowText() == "處理排序中";
    });
    // Ten symbols must sort without a notice and 5001 with one. The flag is never reset, so the
    // small number has to come first. The second round runs from 10000.TW to 15000.TW and includes
    // the ten symbols of the first.
    for (const int symbols : {10, 5001}) {
        for (int number = 0; number < symbols; ++number)
            GetIKeloSymbolAlertData()->AddRecord({.symbol = fmt::format("{}.TW", 10'000 + number)});
        // The rows must have reached the grid before the click, or fewer symbols than intended
        // would be sorted.
        REQUIRE(PumpUntil([&] {
            const std::vector<CAlertGrid*> grids = FindShown<CAlertGrid>(*page.alerts);
            return !grids.empty() && grids[0]->GetItemCount() >= symbols;
        }));
        REQUIRE(ClickText(*page.alerts, "觸發時間"));
        CHECK(isNoticed == (symbols == 5001));
    }
}

TEST_CASE("an alert that came while another work-space was in front is there on the way back")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const MonitorPage page(client);
    const int here = client.Frame().GetCurWorkspace();
    const int shownBefore = CountTexts(*page.alerts, "台積電");
    client.Command(FrameCommand::FirstWorkspace + here + 1);
    REQUIRE(FindMonitors(client.Frame()).empty());
    const auto count = [] { return GetIKeloSymbolAlertData()->GetTriggerCount("2330.TW", AlertDirection::Any); };
    const int before = count();
    Force("alert 2330.TW");
    // The alert must have arrived before the way back, or it would be an ordinary one that comes
    // while the page is in front.
    REQUIRE(PumpUntil([&] { return count() == before + 1; }));
    client.Command(FrameCommand::FirstWorkspace + here);
    CHECK(CountTexts(*page.alerts, "台積電") == shownBefore + 1);
}

TEST_CASE("an order from an alert fills the order bar and waits there")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Force("alert 2330.TW");
    client.Command(FrameCommand::AlertHistory);
    CWnd* history = TopmostShownWindow();
    REQUIRE(PumpUntil([&] { return ShowsText(*history, "台積電"); }));
    const int orders = CountOrdersAtBroker();
    REQUIRE(ClickText(*history, "台積電(2330)"));
    REQUIRE(ClickText(*history, "下單"));
    CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "2330"); }));
    // Pumping gives an order that was sent by mistake the time to reach the broker before the
    // count is compared.
    PumpMessages();
    CHECK(CountOrdersAtBroker() == orders);
}

TEST_CASE("monitors come and go a hundred times under load, through other lists and a new login")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Force("speed 60");
    Force("run");
    for (int round = 0; round < 100; ++round) {
        const MonitorPage page(client);
        DUZModeData settings = page.matches->GetSettings<DUZModeData>();
        // The remainders mix the settings differently from round to round. Round 5 shows matches
        // in grids with the default list, and round 12 shows alerts with the ticker form and the
        // list of all symbols.
        settings.m_uiType = round % 3 ? DUZModeData::Matches : DUZModeData::Alerts;
        settings.m_matchForm = round % 2 ? DUZModeData::Grids : DUZModeData::Ticker;
        // The added one keeps the number of grids between 1 and MAX_GRIDS.
        settings.m_gridCount = round % DUZModeData::MAX_GRIDS + 1;
        settings.m_listID = round % 4 ? CListID() : CListID(ListType::AllSymbols, "");
        page.matches->ApplyModeData(&settings);
        Force("alert 2330.TW");
        PumpMessages();
        REQUIRE(client.Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多圖比較", 0));
        // The old panes must be gone before the next round, or MonitorPage could find them in
        // place of the new ones.
        REQUIRE(PumpUntil([&] { return FindMonitors(client.Frame()).empty(); }));
    }
    Force("pause");
    // A page that is open during the new login must still receive prices afterwards, so it is
    // opened before DoRelogin.
    const MonitorPage page(client);
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    Force("price 2330.TW 950");
    CHECK(PumpUntil([&] { return ShowsText(*page.ticker, "950.00"); }));
}
