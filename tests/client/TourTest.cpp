// Opens everything that a user can open, once. The lists come from registries, resources and menus, so new things are
// included.
#include "tests/client/Tour.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/commands/ViewModeCommands.h"
#include "modules/utility/TextUtil.h"
#include "pages/model/PageFile.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/WindowTypes.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/menus/MenuTracker.h"
#include "platform/resources/Resources.h"
#include "tests/client/BuiltInPages.h"
#include "tests/client/ChartPane.h"
#include "tests/client/MenuItems.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/views/VeltView.h"

namespace {

// Both addresses name the same page and symbol and differ only in the number after PaneTab. The
// tours of windows and ticks start from 0, those of menus and charts from 1, where they expect a
// chart pane.
constexpr const char* chartPage = "page://[PELM.RCFILE]\\個股分析?2330.TW;PaneTab,0";
constexpr const char* technicalPage = "page://[PELM.RCFILE]\\個股分析?2330.TW;PaneTab,1";
constexpr UINT IDM_CHART = 8580;
constexpr UINT ID_DAYS = 8596, ID_CANDLES = 8606, ID_NO_MAIN_CHART = 8611;

// Words in the titles of trade views that list orders, fills or holdings
constexpr const char* reportWords[] = {"回報", "庫存", "彙總"};

// Commands that end or hide the client, open a second one or the user's mail program.
constexpr UINT notOnTour[] = {
    FrameCommand::Exit,          FrameCommand::LogOutButton,  ManagerCommand::LogOut,   ManagerCommand::Exit,
    FrameCommand::NewQuoteFrame, ViewModeCommand::Mini,       ViewModeCommand::Hidden,  FrameCommand::StandardMenu,
    FrameCommand::SimpleMenu,    FrameCommand::NewTradeFrame, ManagerCommand::SendLogs,
};

// FALSE tells DoUpdate not to grey a command merely because nothing handles it, so the state stays
// enabled unless an update handler greys it. If the frame refuses the command all the same, the
// entry is grey for want of a handler.
bool IsWithoutHandler(UINT command, CMainFrame& frame)
{
    CCmdUI state(command);
    state.DoUpdate(&frame, FALSE);
    return state.IsEnabled() && !frame.IsCommandEnabled(command);
}

std::vector<MenuItem> CollectChartItems(CMenu& menu, const CTestClient& client)
{
    // The click comes before PrepareMenu, so the entries get their state with the chart in front.
    // The enabled and checked flags in the result are a snapshot of this moment and do not follow
    // later commands.
    ClickChartPane(client);
    std::vector<MenuItem> items;
    PrepareMenu(menu, client.Frame());
    CollectItems(menu, items);
    return items;
}

// The symbol is part of the name, so one entry that is drawn for two symbols gives two distinct
// visits. The chart pane is looked up when the finder runs, not before the command.
void VisitChart(CTour& tour, const MenuItem& item, cstr symbol)
{
    CHECK_MESSAGE(item.enabled, item.text);
    tour.Visit(
        fmt::format("chart-{}-{}{}", item.id, item.text, symbol), [&] { tour.Client().Command(item.id); },
        [&] { return std::vector<CWnd*>{&FindChartPane(tour.Frame())->GetChartWnd()}; });
}

}  // namespace

TEST_CASE_FIXTURE(CTour, "tour of pages: every built-in page and page view is filled" * doctest::skip())
{
    for (cstr url : ListBuiltInPages())
        OpenPage(url);
}

TEST_CASE_FIXTURE(CTour, "tour of menus: every menu entry does something" * doctest::skip())
{
    // A page of the user's own with a chart in front has the most commands. The client saves such a page when it is
    // left.
    OpenPage(technicalPage);
    const Path file = DataFolder() / "tour.velp";
    Client().Command(FrameCommand::CopyToNewPage);
    REQUIRE(SavePageFile(file, *Doc().GetMultiPageData()));
    // The content is kept as it was before any command ran. Each return to the page can then start
    // from the same state, whatever the last command changed.
    const CString ownPage = "page://" + file.string(), content = *ReadFile(file);
    const auto returnToOwnPage = [&] {
        if (GetPageUrl() != ownPage || !FindChartPane(Frame())) {
            // The order matters. Opening the other page first makes the client save and leave the
            // own page; only then is the file overwritten with the first content. Written earlier,
            // that content would be replaced by the save.
            REQUIRE(Frame().ExecuteCommandString(technicalPage, 0));
            REQUIRE(WriteFileAtomically(file, content));
            REQUIRE(Frame().ExecuteCommandString(ownPage, 0));
        }
        ClickChartPane(Client());
    };

    returnToOwnPage();
    // Starting the set with the excluded commands lets one insert do two jobs: it fails for a
    // command that is not on the tour and for one that an earlier menu already offered.
    std::set<UINT> visited(std::begin(notOnTour), std::end(notOnTour));
    for (const MenuItem& item : CollectMenuItems(Frame())) {
        if (!visited.insert(item.id).second)
            continue;
        const CString name = fmt::format("{}-{}", item.id, StripMnemonics(item.text));
        if (item.enabled) {
            Visit(name, [&] { Client().Command(item.id); });
            if (item.id >= FrameCommand::FirstColorStyle && item.id <= FrameCommand::LastColorStyle)
                ChooseStyle();
            // Full screen is left before the page is restored, so the next entry starts from the
            // normal frame.
            if (item.id == FrameCommand::FullScreen || item.id == FrameCommand::PlainFullScreen)
                Client().Command(FrameCommand::LeaveFullScreen);
            returnToOwnPage();
        } else {
            MESSAGE("grey: ", name);
            // A grey entry is accepted only if an update handler greyed it; one that is grey
            // because nobody handles it fails here.
            CHECK(!IsWithoutHandler(item.id, Frame()));
        }
    }
}

TEST_CASE_FIXTURE(CTour, "tour of windows: every window type is filled, and so is its settings sheet" * doctest::skip())
{
    OpenPage(chartPage);
    Client().Command(FrameCommand::CopyToNewPage);
    // Asks for the active pane frame at each use, so no pointer is kept across the commands of the
    // tour.
    const auto frame = [&] { return dynamic_cast<CPageViewWnd&>(*Doc().GetRootWindow()).GetActivePaneFrame(); };
    // Both bounds are outside the range: Unassigned is no window type, and Count is one past the
    // last.
    for (int mode = PaneMode::Unassigned + 1; mode < PaneMode::Count; ++mode) {
        if (IsModeHidden(mode))
            continue;
        REQUIRE_MESSAGE(IsModeBuilt(mode), "no window registers itself for type ", mode, ", see WindowTypes.h");
        const CString name = GetModeName(mode);
        const auto find = [&] { return std::vector<CWnd*>{frame()->GetActivePaneWnd()}; };
        // this pane shows a web page, and is empty until the user names one
        const bool isBlankAtFirst = mode == PaneMode::User;
        Visit(
            name, [&] { CHECK(frame()->SwitchMode(mode)); }, isBlankAtFirst ? CTour::Finder() : find, Wanted::Anything);
        // The settings command goes to the active pane, so it has to follow the visit that
        // switched this pane to the mode.
        Visit(name + "-settings", [&] { Client().Command(PaneCommand::Settings); });
    }
}

TEST_CASE_FIXTURE(CTour, "tour of ticks: every tick view is filled for a symbol that has it" * doctest::skip())
{
    OpenPage(chartPage);
    Client().Command(FrameCommand::CopyToNewPage);
    // at(0) throws if the page shows no tick pane, which ends the test here. The same pane then
    // serves all kinds; only its settings are replaced.
    CTickPaneWnd& pane = *FindShown<CTickPaneWnd>(Frame()).at(0);
    const std::set<int> missing = ForEachTickView([&](int kind, CTickModeData& settings) {
        Visit(
            fmt::format("tick-{}-{}", kind, GetTickKindCaption(kind)), [&] { pane.ApplyModeData(&settings); },
            [&] { return std::vector<CWnd*>{pane.GetShownView(kind)}; });
    });
    // FAIL_CHECK lets the test go on, so one run names each kind that no symbol could show.
    for (const int kind : missing)
        FAIL_CHECK("no symbol shows ", GetTickKindCaption(kind));
}

TEST_CASE_FIXTURE(CTour,
                  "tour of charts: every frequency, main chart and line of the K-line chart is drawn" * doctest::skip())
{
    OpenPage(technicalPage);
    CMenu menu = CMenu::LoadPopup(IDM_CHART);
    // Each submenu is paired with the command that is sent after its last entry. ID_DAYS thus sets
    // the frequency with which the main charts of the second submenu are drawn.
    for (const auto& [position, after] : {std::pair(0, ID_DAYS), std::pair(1, ID_CANDLES)}) {
        for (const MenuItem& item : CollectChartItems(*menu.GetSubMenu(position), Client()))
            VisitChart(*this, item, "");
        Client().Command(after);
    }
    const std::vector<MenuItem> lines = CollectChartItems(*menu.GetSubMenu(2), Client());
    // The entries for lines are switches. Those that were checked at the start are switched off
    // first, so that the loop below begins with none.
    for (const MenuItem& line : lines | std::views::filter(&MenuItem::checked))
        Client().Command(line.id);
    for (const MenuItem& line : lines) {  // shows one line at a time
        VisitChart(*this, line, "");
        // The second command switches the line off again. With lines A and B, the pictures show A
        // alone and then B alone, never both.
        Client().Command(line.id);
    }
}

TEST_CASE_FIXTURE(CTour, "tour of indicators: every indicator of the K-line chart is drawn for a symbol that has it"
                             * doctest::skip())
{
    // One list for each submenu of indicators, matched by position. The third and the fifth group
    // are drawn for two symbols each.
    const std::vector<const char*> symbols[] = {
        {"2330.TW"}, {"2330.TW"}, {"2330.TW", "TSE.TW"}, {"TSE.TW"}, {"FITXN*1.TF", "TXO22200C5.TF"}, {"030001.TW"}};
    CMenu menu = ClickChartPane(Client()).MakePaneMenu();
    CMenu& groups = *menu.GetSubMenu(3);
    // Keeps symbols[group] within the array, and makes a group that is added to the menu fail
    // until it gets a symbol here.
    REQUIRE(groups.GetMenuItemCount() == std::ssize(symbols));
    for (int group = 0; group < groups.GetMenuItemCount(); ++group) {
        for (const char* symbol : symbols[group]) {
            OpenPage(fmt::format("page://[PELM.RCFILE]\\個股分析?{};PaneTab,1", symbol));
            ClickChartPane(Client());
            Client().Command(ID_NO_MAIN_CHART);  // leaves the room of the main chart to the indicators
            // Collected anew for each symbol, because VisitChart requires each entry to be enabled
            // for the symbol that is open now.
            for (const MenuItem& item : CollectChartItems(*groups.GetSubMenu(group), Client()))
                VisitChart(*this, item, CString("-") + symbol);
        }
    }
}

TEST_CASE_FIXTURE(CTour, "tour of trade: every trade view is filled" * doctest::skip())
{
    // Comes before any view is opened, so that the lists of orders, fills and holdings have
    // something to show.
    BuyShares();

    Client().Command(TradeCommand::ShowTradeWorkspace);
    CVeltView& view = Frame().GetTradeDesk()->GetTradeWorkView();
    // Last is itself a group, so the loop includes it.
    for (int group = 0; group <= GroupKind::Last; ++group) {
        if (!view.IsGroupOffered(group))
            continue;
        REQUIRE(view.SwitchGroup(group));
        // The number of tabs is read after SwitchGroup, as it belongs to the group in front.
        for (int tab = 0; tab < view.GetMainTab()->GetItemCount(); ++tab) {
            const CString caption = view.GetTabCaption(tab);
            const bool listsShares =
                (group == GroupKind::Securities || group == GroupKind::SecuritiesAccounts)
                && std::ranges::any_of(reportWords, [&](cstr word) { return caption.Contains(word); });
            const auto find = [&]() -> std::vector<CWnd*> {
                CWnd* const active = view.GetActiveView();
                // A view that should list the shares is handed over as null while their name is
                // not in it. Other views are handed over as they are, so a tab without a report
                // word needs no such text.
                return {active && listsShares && !ShowsText(*active, "鴻海") ? nullptr : active};
            };
            Visit(
                fmt::format("trade-{}-{}", group, caption), [&] { view.SelectTab(tab); }, find);
        }
    }
}
