/*
 * Takes signals from raw blocks to the rows that a pane shows. The first three cases call the data
 * classes directly: merging numbered blocks, loading and saving settings, filtering. Most of the
 * others start from Desk, which sets up a market, a page and one signal pane; they steer the
 * market with text commands, pump messages so that posted changes reach the main thread, and then
 * read the pane's signals or its grid. The last case delivers signals from a second thread while
 * panes are built and destroyed.
 */
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/signals/SignalFilter.h"
#include "panes/signals/SignalPaneWnd.h"

#include <doctest/doctest.h>

namespace {

constexpr int MONDAY = 20250303, TUESDAY = 20250304;

// The entries are default-constructed, since only date and serials matter here. Serials count up
// from `firstSerial`: BlockOf(5, 2) holds 5 and 6.
SignalBlock BlockOf(int firstSerial, int count, int date = MONDAY)
{
    return {.tradingDate = date, .firstSerial = firstSerial, .entries = std::vector<SignalEntry>(count)};
}

std::vector<int> SerialsOf(const SignalItems& items)
{
    std::vector<int> serials;
    for (const SignalItemPtr& item : items)
        serials.push_back(item->serial);
    return serials;
}

struct Desk {
    // Counts one symbol only, so signals that the market raises for other symbols don't disturb a
    // check. Tab 0 is the one with the signals of all lists.
    int CountRows(cstr symbol, int tab = 0) const
    {
        return static_cast<int>(std::ranges::count_if(
            signals.GetItems(tab), [&](const SignalItemPtr& signal) { return signal->symbol == symbol; }));
    }
    // Signals are added on the main thread by posted changes, so without the pumping a check right
    // after the command could still see the old rows.
    void Do(cstr command)
    {
        market.Do(command);
        PumpMessages();
    }

    // The order of these members matters: the page needs a running market, `pane` refers into the
    // page and `signals` into the pane. They are destroyed in reverse, so the market goes last.
    CTestMarket market;
    CTestPage page;
    CSignalPaneWnd& pane = dynamic_cast<CSignalPaneWnd&>(*page.AddPane({PaneMode::Signal}).GetActivePaneWnd());
    const CSignalUIDataManager& signals = pane.GetSignals();
};

}  // namespace

TEST_CASE("blocks may come twice, with gaps and in any order")
{
    // All steps work on this one object, so each starts from what the step before it left and they
    // can't be reordered. `added` is what Apply returns, `held` is everything kept afterwards,
    // sorted by serial.
    CSignalCallBackData data;
    using Serials = std::vector<int>;
    struct {
        const char* what;
        SignalBlock block;
        Serials added;
        Serials held;
    } steps[] = {
        {"the first", BlockOf(5, 2), {5, 6}, {5, 6}},
        {"again", BlockOf(5, 2), {}, {5, 6}},
        {"overlapping", BlockOf(6, 2), {7}, {5, 6, 7}},
        {"older, with a gap", BlockOf(1, 2), {1, 2}, {1, 2, 5, 6, 7}},
        {"the gap", BlockOf(1, 5), {3, 4}, {1, 2, 3, 4, 5, 6, 7}},
        {"the next day", BlockOf(1, 1, TUESDAY), {1}, {1}},
        {"late from the day before", BlockOf(8, 1), {}, {1}},
    };
    for (const auto& [what, block, added, held] : steps) {
        INFO(what);
        CHECK(SerialsOf(data.Apply(block, "AL000001.TW")) == added);
        CHECK(SerialsOf(data.GetItems()) == held);
    }

    // Serial 1 is held from the last step, so serials 2 to 2001 would make 2001 signals; the size
    // must stop at the limit instead.
    data.Apply(BlockOf(2, 2000, TUESDAY), "AL000001.TW");
    CHECK(data.GetItems().size() == SIGNALS_KEPT);
    // dropped before to make room, so this signal does not count as new
    CHECK(data.Apply(BlockOf(1, 500, TUESDAY), "AL000001.TW").empty());
}

TEST_CASE("a stored pane gets back its lists, limits and widths; what it lacks has defaults of its own")
{
    CXmlDoc document("Mode");
    const auto set = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    set->SetText("AlertID", "AL000003.TW|AL000001.TW");
    set->SetText("ExchID", "8");
    // Of these three conditions only the first adds an alert list, AL000058.HK, and its last
    // number, 3, turns up below in the text "> 3%".
    set->SetText("Condition", "7,1,1,3;1,0,0,200;1,x");
    set->SetText("AL000001.TWColumnWidth", "1,2,3,4,5,6,7,8");
    CSignalModeData settings;
    settings.Load(*set, PAGE_VERSION);
    settings.SyncConditionAlerts();

    CHECK(settings.m_alertIDs == std::vector<CString>{"AL000003.TW", "AL000001.TW", "AL000058.HK"});
    // One tab for all signals and one for each of the three lists.
    CHECK(settings.GetTabCount() == 4);
    CHECK(settings.ApplyConditionText("AL000058.HK", "> %1%") == "> 3%");
    CHECK(settings.m_shownColumns.size() == 5);
    CHECK(settings.m_shanghai);  // Shanghai is chosen as an exchange, so its only part must be chosen, too
    CHECK(settings.m_filterByExch);
    CHECK_FALSE(settings.m_hkStocks);

    CXmlDoc saved("Mode");
    const auto copy = CXmlAttrSet::Create(saved.GetRoot(), CXmlAttrSet::Access::Write);
    // One entry for each tab: the third belongs to AL000001.TW, since tab 0 shows all lists and
    // tab 1 AL000003.TW. The numbers differ from the loaded ones, so old widths can't pass for
    // saved ones, and the empty entries must come back empty.
    settings.m_columnWidths = {{}, {}, {9, 8, 7, 6, 5, 4, 3, 2}, {}};
    settings.Save(*copy, PAGE_VERSION);
    CSignalModeData again;
    again.Load(*copy, PAGE_VERSION);
    CHECK(again.HasSameSettings(settings));
    CHECK(again.m_columnWidths == settings.m_columnWidths);
}

TEST_CASE("a signal is shown when it passes every filter that is on")
{
    CTestMarket market;
    const SharedAttr tsmc = NyDGetBaseAttr("2330.TW");
    // The cases below are built around these numbers: they put a limit just below, at or just
    // above the signal's own value to show that equality does not pass. The volume of 300 is 1
    // percent of the previous 30000.
    CSignalItem item{{.symbol = "2330.TW", .price = 95000, .volume = 300, .previousVolume = 30000}, "AL000001.TW"};
    CSignalItem large = item;
    // The same trade in two other alert lists. The key decides which condition is applied: index 0
    // for AL000134.TW, index 1 for AL000135.TW.
    large.alertKey = "AL000134.TW";
    CSignalItem share = item;
    share.alertKey = "AL000135.TW";
    using Data = CSignalModeData;
    // Returns a reference, so that a case can assign all limits at once: first the switch and
    // value for the price, then those for the average volume.
    const auto limits = [](Data& data) -> Data::Limits& { return data.m_limits[Data::Taiwan]; };

    const struct {
        const char* what;
        const CSignalItem& signal;
        std::function<void(Data&)> choose;
        bool passes;
    } cases[] = {
        {"no filter", item, [](Data&) {}, true},
        {"its market", item, [](Data& d) { d.m_filterByExch = true, d.m_exchIDs = {Exchange::Taiwan}; }, true},
        {"the other part of its market", item,
         [](Data& d) { d.m_filterByExch = true, d.m_exchIDs = {Exchange::Taiwan}, d.m_listed = false; }, false},
        {"a list without it", item, [](Data& d) { d.m_symbolList = true; }, false},
        {"a lower price", item,
         [&](Data& d) {
             limits(d) = {true, 94999};
         },
         true},
        {"its very price", item,
         [&](Data& d) {
             limits(d) = {true, 95000};
         },
         false},
        {"its average volume", item,
         [&](Data& d) {
             // Unlike the price, the average volume is limited from above: it must be less than
             // the limit, so its very value fails and one more passes.
             limits(d) = {false, 0, true, tsmc->averageVolume};
         },
         false},
        {"a higher average", item,
         [&](Data& d) {
             limits(d) = {false, 0, true, tsmc->averageVolume + 1};
         },
         true},
        {"above the lots", large,
         [](Data& d) {
             d.m_conditions = {{Exchange::Taiwan, 0, true, {299}}};
         },
         true},
        {"not above the lots", large,
         [](Data& d) {
             d.m_conditions = {{Exchange::Taiwan, 0, true, {300}}};
         },
         false},
        {"not above the share", share,
         [](Data& d) {
             // The share is exactly 1 percent (300 of 30000), and a limit of 1 must be exceeded.
             d.m_conditions = {{Exchange::Taiwan, 1, true, {1}}};
         },
         false},
    };
    for (const auto& [what, signal, choose, passes] : cases) {
        INFO(what);
        // Fresh settings for each case, so that filters don't add up.
        Data settings;
        choose(settings);
        // The last argument is empty, so with `m_symbolList` on no symbol is listed and the signal
        // is rejected.
        CHECK(PassesSignalFilter(signal, settings, {}) == passes);
    }
}

TEST_CASE_FIXTURE(Desk, "a signal is shown once, in every tab that it belongs to, until the next day")
{
    CSignalModeData settings = pane.GetSettings<CSignalModeData>();
    settings.m_alertIDs = {"AL000002.TW", "AL000001.TW"};
    pane.ApplyModeData(&settings);
    // The market may have raised signals for this symbol already, so only the difference counts.
    const int before = CountRows("1101.TW");
    Do("signal 1101.TW");
    Do("line off");
    Do("line on");  // the market sends everything again
    pane.SendMessage(WM_REFRESH_PANE);
    PumpMessages();
    CHECK(CountRows("1101.TW") == before + 1);
    // Tab 0 must be the sum of the two lists' tabs: with 1 row in the first and 2 in the second it
    // has 3.
    CHECK(CountRows("1101.TW", 2) == CountRows("1101.TW") - CountRows("1101.TW", 1));
    CHECK(ShowsText(pane, "台泥(1101)"));
    CHECK(ShowsText(pane, "創今日新高(台灣)"));
    KeepPicture(pane, "signals-table");

    Do("time 20240613-084600");
    CHECK(signals.GetCount(0) == 0);
}

TEST_CASE_FIXTURE(Desk, "no trade above a limit that can be set is missed")
{
    const struct {
        int market;
        const char* symbol;
        int price;
        int lotsOfOne;  // the number of lots that a limit of 1 stands for
    } cases[] = {{Exchange::Taiwan, "1101.TW", 33, 1}, {Exchange::HongKong, "0005.HK", 71, 25}};
    for (const auto& [market, symbol, price, lotsOfOne] : cases) {
        INFO(symbol);
        CSignalModeData settings = pane.GetSettings<CSignalModeData>();
        settings.m_conditions = {{market, AlertCondition::Volume, true, {1}}};
        settings.SyncConditionAlerts();
        settings.Validate();
        pane.ApplyModeData(&settings);
        // The condition's list is added behind the chosen ones, so its tab is the last.
        const int tab = settings.GetTabCount() - 1, before = CountRows(symbol, tab);
        // One lot more than the limit, because a trade equal to it is no signal. A limit of 1
        // gives 2 lots for Taiwan and 26 for Hong Kong. The value is read back after Validate, in
        // case that has changed it.
        Do(fmt::format("price {} {} {}", symbol, price, settings.m_conditions[0].values[0] * lotsOfOne + 1));
        Do("step 20");
        CHECK(CountRows(symbol, tab) > before);
    }
}

TEST_CASE_FIXTURE(Desk, "signals that are limited to a list follow its changes")
{
    CSignalModeData settings = pane.GetSettings<CSignalModeData>();
    settings.m_symbolList = true;
    REQUIRE(GetStockMgr()->GetDefaultListID(settings.m_listID));
    pane.ApplyModeData(&settings);
    Do("signal 1101.TW");
    // Shows that the list lacks the symbol at first; otherwise the last check would prove nothing.
    REQUIRE(CountRows("1101.TW") == 0);
    CVELSymbolListMgr& lists = market.m_stocks.GetSymbolListMgr();
    REQUIRE(lists.InsertSymbolList(settings.m_listID.GetID(), 0, "1101.TW"));
    lists.SaveSymbolList();
    // No further signal is raised after the insertion: the one that was filtered out before has to
    // turn up once the pane notices the changed list.
    CHECK(PumpUntil([&] { return CountRows("1101.TW") > 0; }));
}

TEST_CASE_FIXTURE(Desk, "a new high is announced with the trade that made it")
{
    Do("price 1101.TW 36.5");
    // The price falls again before the signal is looked up, so a signal that carried the latest
    // price instead of the high would be found out.
    Do("price 1101.TW 34");
    Do("step 20");
    const int high = NyDGetQuote(NyDGetSymbol("1101.TW")).quote.high;
    // Items are ordered oldest first, so the reversed search finds the newest signal of the
    // symbol.
    const auto found = std::ranges::find_if(signals.GetItems(0) | std::views::reverse,
                                            [](const SignalItemPtr& signal) { return signal->symbol == "1101.TW"; });
    REQUIRE(found != signals.GetItems(0).rend());
    CHECK((*found)->price == high);
    // Prices are held in hundredths, so 36.5 is 3650. This also shows that the high comes from the
    // trade above and not from an earlier one.
    CHECK(high == 3650);
}

TEST_CASE_FIXTURE(Desk, "a table that was scrolled keeps its signals in view")
{
    for (int i = 0; i < 40; ++i)
        market.Do("signal 1101.TW");
    PumpMessages();
    pane.SendMessage(WM_KEYDOWN, VK_NEXT);
    auto& grid = dynamic_cast<CSignalScrollGrid&>(*pane.GetDlgItem(CSignalPaneWnd::ID_GRID));
    const SignalItemPtr top = signals.GetItem(0, grid.GetTopItem());
    // At row 0 the table would simply show the newest signal, so the test needs one that has
    // really scrolled.
    REQUIRE(grid.GetTopItem() > 0);
    Do("signal 2330.TW");
    // Index 0 is the newest, so a new signal moves the others down: what was at row 12 is then at
    // 13, and the grid must scroll along. The pointers are compared, so it must be the same signal
    // and not just a similar one.
    CHECK(signals.GetItem(0, grid.GetTopItem()) == top);
}

TEST_CASE_FIXTURE(Desk, "the columns of a table are wide enough, also where its signals come before its size")
{
    Do("signal 1101.TW");
    // The second pane is created when signals already exist, while the first had its size before
    // the signal came.
    CPaneWnd& second = *page.AddPane({PaneMode::Signal}).GetActivePaneWnd();
    const auto widthsIn = [](CPaneWnd& shown) {
        return dynamic_cast<CSignalScrollGrid&>(*shown.GetDlgItem(CSignalPaneWnd::ID_GRID)).GetColumnWidths();
    };
    CHECK(widthsIn(second) == widthsIn(pane));
}

TEST_CASE_FIXTURE(Desk, "a table that is wider than its pane has arrows, and all columns again once there is room")
{
    CSignalModeData settings = pane.GetSettings<CSignalModeData>();
    settings.m_shownColumns = {CSignalModeData::Price, CSignalModeData::Change, CSignalModeData::TotalVolume};
    pane.ApplyModeData(&settings);
    Do("signal 1101.TW");
    const CWnd& right = *pane.GetDlgItem(CSignalPaneWnd::ID_SHIFT_RIGHT);
    const auto& grid = dynamic_cast<CSignalScrollGrid&>(*pane.GetDlgItem(CSignalPaneWnd::ID_GRID));
    const auto widths = [&] {
        std::vector<int> shown;
        for (int column = 0; column < grid.GetColumnCount(); ++column)
            shown.push_back(grid.GetColumn(column).rect.Width());
        return shown;
    };
    const CRect wide = pane.GetRectInParent();
    const std::vector<int> all = widths();
    CHECK_FALSE(right.IsWindowVisible());
    // Ten pixels less than all columns together, so they can't all fit: columns of 60, 50 and 50
    // get 150.
    pane.MoveWindow(0, 0, std::reduce(all.begin(), all.end()) - 10, 300);
    const std::vector<int> before = widths();
    Click(right);
    CHECK(widths() != before);
    pane.MoveWindow(wide);
    CHECK_FALSE(right.IsWindowVisible());
    CHECK(widths() == all);
}

TEST_CASE("panes may come and go while signals are delivered")
{
    CTestMarket market;
    // Declared after the market, so it is destroyed first: its destructor requests the stop and
    // joins, and no delivery outlives the market.
    std::jthread delivery([&](std::stop_token stop) {
        while (!stop.stop_requested())
            NyDUpdateData("AL000001.TW,AL000002.TW");
    });
    for (int round = 0; round < 20; ++round) {
        // The page dies at the end of each round while the thread goes on delivering. There is no
        // CHECK: the test passes when nothing crashes or hangs.
        CTestPage page;
        CPaneWnd& pane = *page.AddPane({PaneMode::Signal}).GetActivePaneWnd();
        CSignalModeData settings = pane.GetSettings<CSignalModeData>();
        settings.m_alertIDs = {"AL000001.TW", "AL000002.TW"};
        // Even rounds show a table, odd ones a ticker.
        settings.m_type = round % 2 ? CSignalModeData::Ticker : CSignalModeData::Table;
        pane.ApplyModeData(&settings);
        market.Do("signal 2330.TW");
        PumpMessages();
    }
}
