/*
 * Tests the account queries against a simulated broker. Some cases call the calculations for
 * holdings, fills and positions directly; the others use Shown, which puts one view into a host
 * window, places orders and waits until the view shows their effect. Answers arrive through the
 * message queue, so a check of something still to come goes through PumpUntil, and Settle lets a
 * running query finish before the next step. Cells are addressed by item number, which doesn't
 * depend on where a column stands on the screen.
 */
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/TextUtil.h"
#include "tests/trading/Trading.h"
#include "trade/queries/MatchSums.h"
#include "trade/queries/ModeViews.h"
#include "trade/queries/PageViews.h"
#include "trade/queries/Positions.h"

namespace {

using namespace NyT_BS;

CString TextOf(const CXTPReportRecord& row)
{
    // Starts at item 1, so the expected texts below leave out the first cell of the row.
    std::vector<CString> cells;
    for (int item = 1; item < row.GetItemCount(); ++item)
        cells.push_back(row.GetItem(item)->GetCaption());
    return Join(cells, " ");
}

// The order of construction matters: the Trading base comes first, then the host, then the view.
// Members are destroyed in reverse, so the view goes before the window it lies in.
template <class View>
struct Shown : Trading {
    explicit Shown(cstr user = "demo")
        : Trading(user)
    {
        view.Create(&host);
        view.MoveWindow(host.GetClientRect());
        view.ShowWindow(SW_SHOW);
        Settle();
    }

    void Settle()
    {
        // Painting and pending messages may start a query. Handling them first keeps the wait
        // below from ending at once just because the query hasn't begun yet.
        view.UpdateWindow();
        PumpMessages();
        REQUIRE(PumpUntil([&] { return !view.IsQuerying(); }));
    }

    void Place(COrder order) { REQUIRE(Send(order)); }

    CStockTradeRec* RowOf(cstr id)
    {
        // Only top-level records are searched; the second leg of a spread is a child and isn't
        // found here. Cell looks the row up anew at each call, so it can be polled while answers
        // replace the rows.
        for (const auto& listed : *view.GetReport().GetRecords()) {
            if (auto& row = static_cast<CStockTradeRec&>(*listed); row.GetOrder().prodId == id)
                return &row;
        }
        return nullptr;
    }

    // Returns the text of a cell in the row of product `id`; empty if there is no such row.
    CString Cell(cstr id, int item) { return RowOf(id) ? RowOf(id)->GetItem(item)->GetCaption() : CString(); }

    CTestWindow host{{900, 300}};
    View view;
};

}  // namespace

TEST_CASE_FIXTURE(Trading, "a click on a holding stands for the order that closes what is not yet offered")
{
    using enum HoldingLayout;
    COrder held{.prodId = tsmc};
    // The four groups are whole lots in custody, margin, short and odd shares. In custody, 5000
    // held and 2000 bought less 6000 on offer leave 1000 to sell.
    held.holdings = {
        HoldingSlots{.yesterday = 5000, .buyOrdered = 2000, .bought = 2000, .sellOrdered = 6000, .sold = 3000},
        {.yesterday = 4000, .buyOrdered = 3000, .bought = 3000, .sellOrdered = 1000},
        {.yesterday = 2000, .buyOrdered = 3000, .sellOrdered = 1000, .sold = 1000},
        {.yesterday = 600, .today = 450, .sellOrdered = 250, .sold = 150}};
    // Further sums: margin has 4000 - 1000 = 3000 left, odd shares 600 - 250 = 350, and the Hong
    // Kong case adds 1000 + 350 = 1350. Item 5 buys back 3000 sold less 2000 already ordered.
    // Where more is ordered than held, as with 3000 against 2000 in item 13, the result is 0 and
    // not negative.
    const struct {
        HoldingLayout layout;
        int item;
        char side;
        int shares, orderType;
    } cases[] = {
        {Regular, 1, Sell, 1000, NyT_OT::Cash},
        {Regular, 3, Sell, 1000, NyT_OT::Cash},
        {Regular, 5, Buy, 1000, NyT_OT::Cash},
        {Regular, 7, Sell, 3000, NyT_OT::Margin},
        {Regular, 9, Sell, 2000, NyT_OT::Short},
        {Regular, 13, Buy, 0, NyT_OT::Short},
        {Regular, 17, Buy, 0, NyT_OT::Margin},
        {Regular, 2, None, 0, NyT_OT::Cash},
        {OddShares, 1, Sell, 350, NyT_OT::Cash},
        {Emerging, 1, Sell, 0, NyT_OT::Cash},
        {HongKong, 7, Sell, 1350, OverseasOrderType::Limit},
    };
    for (const auto& c : cases) {
        INFO(static_cast<int>(c.layout), " ", c.item);
        COrder order = held;
        PrepareHoldingClose(c.layout, c.item, DealMgr()->GetAccounts()[0], order);
        CHECK(std::tuple(order.bs, order.vol, order.orderType) == std::tuple(c.side, c.shares, c.orderType));
        CHECK(order.IsOddLot() == (c.layout == OddShares));
    }
    // The regular row counts in lots of 1000 shares, six cells for each of the first three groups.
    // The odd shares don't appear in it.
    CHECK(TextOf(*MakeHoldingRow(Regular, held, {})) == "5 2 2 6 3 4 4 3 3 1 0 0 2 3 0 1 1 0");
    CHECK(!MakeHoldingRow(Emerging, held, {}));
    CHECK(!MakeHoldingRow(OddShares, {.prodId = tsmc}, {}));
}

TEST_CASE_FIXTURE(Trading, "emerging stocks are sold in parts: whole lots first, then the rest")
{
    // Of 5000 shares in whole lots, 0, 1000 or 5000 are already offered. That leaves 5000, then
    // 4000, and in the last case the 600 odd shares, which alone set emergingType. The first pair
    // names its type, because a list of bare braces would have none.
    for (const auto& [offered, left] : {std::pair(0, 5000), {1000, 4000}, {5000, 600}}) {
        COrder order{.prodId = "7801.TE"};
        order.holdings[HoldingGroup::Custody] = {.yesterday = 5000, .sellOrdered = offered};
        order.holdings[HoldingGroup::Odd].yesterday = 600;
        PrepareHoldingClose(HoldingLayout::Emerging, 1, DealMgr()->GetAccounts()[0], order);
        CHECK(order.vol == left);
        CHECK(order.emergingType == (left == 600));
    }
}

TEST_CASE_FIXTURE(Trading, "fills of all kinds share one average a side")
{
    const auto fill = [](char side, int orderType, int shares, double price) {
        return COrder{.bs = side, .orderType = orderType, .vol = shares, .prodId = tsmc, .amount = shares * price};
    };
    // The buys average (2000 * 50 + 1000 * 53) / 3000 = 51.00 and the sells (54,000 + 55,000) /
    // 2000 = 54.50, whatever the order type.
    const auto sums = SumFills({fill(Buy, NyT_OT::Cash, 2000, 50), fill(Buy, NyT_OT::Margin, 1000, 53),
                                fill(Sell, NyT_OT::SellFirst, 1000, 54), fill(Sell, NyT_OT::Short, 1000, 55)});
    REQUIRE(sums.size() == 1);
    CHECK(TextOf(CModeViewStockMatchSumRec(sums[0])) == "2,000 1,000 1,000 0 0 1,000 3,000 2,000 51.00 54.50");
}

TEST_CASE("the fills of each account under one ID are summed up alone")
{
    Shown<CModeViewStockMatchSum> shown("several");
    // The quantities differ, so that neither mixed-up accounts nor a sum over both, which would be
    // 3000, could pass.
    const std::map<CString, int> shares = {{"SIM0-0000003", 1000}, {"SIM0-0000004", 2000}};
    for (const auto& [account, quantity] : shares) {
        COrder order = shown.AboveTheAsk(quantity);
        order.accountId = account;
        shown.Place(order);
    }
    for (const auto& [account, quantity] : shares) {
        INFO(account);
        REQUIRE(shown.view.ShowAccount(account));
        // The cell has a thousands separator: 2000 is compared as "2" followed by ",000".
        CHECK(PumpUntil([&] { return shown.Cell(tsmc, 1) == std::to_string(quantity / 1000) + ",000"; }));
    }
}

TEST_CASE("positions of one contract and side merge at their weighted average")
{
    const auto position = [](char side, int contracts, double price) {
        return COrder{.bs = side, .vol = contracts, .prodId = "F", .matchPrice = price};
    };
    // The two buys merge to (1 * 100 + 3 * 104) / 4 = 103, although a sell stands between them.
    // The sell stays alone and the position with quantity 0 is dropped, which leaves two.
    const auto merged =
        MergePositions({position(Buy, 1, 100), position(Sell, 2, 90), position(Buy, 3, 104), position(None, 0, 1)});
    REQUIRE(merged.size() == 2);
    CHECK(std::pair(merged[0].vol, merged[0].matchPrice) == std::pair(4, 103.0));
}

TEST_CASE_FIXTURE(Shown<CModeViewFutOptTFXQueryOI>,
                  "a spread is one position with a row for its second leg, and is closed as a whole")
{
    COrder spread = NewOrder(nearFuture, Sell, 1000, 2);
    spread.dealType = NyT_DEAL::FuturesCombination;
    spread.tradeType = NyT_TT::FuturesSpread;
    spread.prodId2 = "FITXN*2.TF";
    spread.bs2 = Buy;
    Place(spread);
    // This position has the spread's first contract and side but another trade type, so it must
    // not merge with it. Together they make three rows, two of them for the spread.
    Place(NewOrder(nearFuture, Sell, PriceOf(nearFuture, NyT_PT::LimitDown), 1));
    auto& report = view.GetReport();
    const auto countRows = [&](int count) {
        return PumpUntil([&] { return report.GetRowCount() == count && !view.IsQuerying(); });
    };
    REQUIRE(countRows(3));
    KeepPicture(host, "positions-spread");
    // The menu command for a trade type is 45800 plus the type's number.
    const auto choose = [&](int type) { view.SendMessage(WM_COMMAND, 45800 + type); };
    choose(NyT_TT::Futures);
    CHECK(countRows(1));
    choose(NyT_TT::FuturesSpread);
    REQUIRE(countRows(2));
    CHECK(report.GetRow(0)->GetRecord()->GetItem(1)->GetCaption() == "賣出");
    CHECK(report.GetRow(1)->GetRecord()->GetItem(1)->GetCaption() == "買進");

    // The second leg is a child of the first record, so record 0 is the spread itself, and its
    // order holds both legs.
    COrder close = static_cast<CStockTradeRec*>(report.GetRecords()->GetAt(0))->GetOrder();
    PreparePositionClose(close);
    CHECK(close.GetLegSides() == std::pair<char, char>(Buy, Sell));
    Place(close);
    // The filter still shows spreads only, so no row is left. The single position comes back once
    // all types are chosen.
    CHECK(countRows(0));
    choose(NyT_TT::AllDerivatives);
    CHECK(countRows(1));
}

TEST_CASE_FIXTURE(Shown<CModeViewStockHolding>, "holdings follow fills, also those that came while they were hidden")
{
    constexpr int today = 6;
    const auto agrees = [&](int lots) { return PumpUntil([&] { return Cell(tsmc, today) == std::to_string(lots); }); };
    // Counted in lots before the first order, because the account may already hold shares. The
    // orders below then add 2, 1 and 1 lots.
    const int before = Held("2330").today / 1000;
    Place(AboveTheAsk(2000));
    CHECK(agrees(before + 2));

    view.ShowWindow(SW_HIDE);
    Place(AboveTheAsk());
    // The hidden view drops its rows instead of keeping old ones, so the next check can't be met
    // by figures from before it was hidden.
    CHECK(PumpUntil([&] { return view.GetReport().GetRowCount() == 0; }));
    view.ShowWindow(SW_SHOW);
    Settle();
    CHECK(agrees(before + 3));

    // From here on the broker's holdings lag 60 seconds behind the fills. The query after the
    // notice therefore still gets the old figure, and only the step of 60 seconds brings the new
    // lot.
    Do("habit late-holdings 60");
    notices.clear();
    Place(AboveTheAsk());
    // Without this wait, the check for the old figure could pass simply because the fill hadn't
    // been reported yet.
    REQUIRE(PumpUntil([&] { return !notices.empty(); }));
    Settle();
    CHECK(agrees(before + 3));
    Do("step 60");
    CHECK(agrees(before + 4));
}

TEST_CASE_FIXTURE(Shown<CModeViewStockHolding>, "a lot that an odd share was sold out of is neither listed nor offered")
{
    constexpr int yesterday = 1, today = 6;
    // One share sold out of 5000 leaves 4999, which is four whole lots: one fewer than before.
    // Read before the order is placed.
    const int whole = Held("2330").today / 1000 - 1;
    COrder share = NewOrder(tsmc, Sell, PriceOf(tsmc, NyT_PT::LimitDown), 1);
    share.tradeType = NyT_TT::OddInSession;
    Place(share);
    CHECK(PumpUntil([&] { return Cell(tsmc, today) == std::to_string(whole); }));
    CHECK(view.GetDlgItem(CAccountQueryDlg::IDC_SELECT)->GetWindowText().Contains("零股"));
    COrder rest = RowOf(tsmc)->GetOrder();
    PrepareHoldingClose(HoldingLayout::Regular, yesterday, *view.GetSelectedAccount(), rest);
    CHECK(rest.vol == whole * 1000);
    // Place fails the test if the broker refuses, so this shows that the quantity offered can
    // really be sold.
    Place(rest);
}

TEST_CASE_FIXTURE(Shown<CModeViewStockHolding>, "the broker takes the closing orders of margin and short holdings")
{
    constexpr int marginYesterday = 7, marginToday = 12, shortYesterday = 13, shortToday = 18;
    const auto shows = [&](int item, cstr lots) { return PumpUntil([&] { return Cell(tsmc, item) == lots; }); };
    // Buys at the upper limit and sells at the lower one, so that the order is filled without
    // waiting for the market.
    const auto atOnce = [&](COrder order, int orderType) {
        order.orderType = orderType;
        order.price = PriceOf(tsmc, order.bs == Buy ? NyT_PT::LimitUp : NyT_PT::LimitDown);
        return order;
    };
    const auto close = [&](int item) {
        COrder order = RowOf(tsmc)->GetOrder();
        PrepareHoldingClose(HoldingLayout::Regular, item, *view.GetSelectedAccount(), order);
        Place(atOnce(order, order.orderType));
    };
    Place(atOnce(NewOrder(tsmc, Buy, 0, 3000), NyT_OT::Margin));
    REQUIRE(shows(marginToday, "3"));
    // On the next day the margin lots count as yesterday's. The short sale follows only now and
    // gets its own change of day below, so both can then be closed from their columns for
    // yesterday.
    Do("time 20250304-100000");
    Place(atOnce(NewOrder(tsmc, Sell, 0, 2000), NyT_OT::Short));
    REQUIRE(shows(shortToday, "2"));
    Do("time 20250305-100000");
    view.SendMessage(WM_TRADE_QUERIED);
    REQUIRE(shows(shortYesterday, "2"));

    close(marginYesterday);
    CHECK(shows(marginToday, "0"));
    // Selling the margin lots must not be set off against the short ones, nor the other way round,
    // as the checks after the second order show.
    CHECK(Cell(tsmc, shortToday) == "2");
    close(shortYesterday);
    CHECK(shows(shortToday, "0"));
    CHECK(Cell(tsmc, marginToday) == "0");

    // All shares are already sold or covered. Another click must not fill in an order of the usual size.
    Settle();
    bool wasTold = false;
    // Prepared before the click, because the message box runs its own message loop and the click
    // returns only after the box has closed.
    WhenModal([&](CWnd& box) {
        wasTold = ShowsText(box, "已沒有可沖銷的數量");
        PressKey(VK_RETURN);
    });
    auto& report = view.GetReport();
    for (int row = 0; row < report.GetRowCount(); ++row) {
        // The cell is found by its record and item number, as the place on the screen depends on
        // the layout of the columns.
        for (const ColumnSpan& span : report.GetColumnSpans()) {
            if (report.GetRow(row)->GetRecord() == RowOf(tsmc) && span.column->GetItemIndex() == shortYesterday)
                Click(report, span.CellIn(report.GetRowRect(row)).CenterPoint());
        }
    }
    CHECK(wasTold);
}

TEST_CASE_FIXTURE(Shown<CModeViewStockHolding>, "rows never outlast a failure or their account")
{
    Place(AboveTheAsk());
    REQUIRE(PumpUntil([&] { return !Cell(tsmc, 0).empty(); }));
    Settle();
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts();

    // doctest runs the whole case again for each subcase, so both start with a fresh view that
    // lists the holding, and both end with the check at the bottom.
    SUBCASE("the answer for the former account is on its way")
    {
        view.SendMessage(WM_TRADE_QUERIED);
        // The account changes while the query for the former one is still running. The rows must
        // go at once, and an answer that comes late must not bring them back.
        REQUIRE(view.ShowAccount(std::ranges::find(accounts, AccountKind::SubBrokerage, &AccInfo::kind)->accountId));
        CHECK(view.GetReport().GetRowCount() == 0);
        CHECK(ShowsText(view.GetReport(), "資料讀取中"));
        Settle();
        CHECK_FALSE(ShowsText(view.GetReport(), "資料讀取中"));
    }
    SUBCASE("the broker refuses")
    {
        // The broker gets another key for the same account, so the view's query with the right one
        // is refused. The view must then say something in place of rows and let the user ask
        // again.
        AccInfo withoutKey = accounts[0];
        withoutKey.tradeKey = "wrong";
        service->AddAccount(withoutKey);
        view.QueryAccount(accounts[0]);
        Settle();
        CHECK(!view.GetReport().GetPaintManager()->m_strNoItems.empty());
        CHECK(view.GetDlgItem(CAccountQueryDlg::IDC_QUERY)->IsWindowEnabled());
        service->AddAccount(accounts[0]);
    }
    CHECK(Cell(tsmc, 0).empty());
}

TEST_CASE_FIXTURE(Shown<CModeViewContact>, "the broker says whom the customer of each account can ask")
{
    for (const AccInfo& account : DealMgr()->GetAccounts()) {
        REQUIRE(view.ShowAccount(account.accountId));
        Settle();
        REQUIRE(view.GetReport().GetRowCount() == 1);
        const CString told = TextOf(*view.GetReport().GetRecords()->GetAt(0));
        CHECK(told == account.accountId + " 02-5550-1688 desk@korvan.example");
    }
}

TEST_CASE_FIXTURE(Shown<CModeViewFutOptTFXQueryOI>, "after the close an option's gain is what the broker says")
{
    // Takes the call whose strike is nearest to the current price of the future.
    const CString call = TradeHub()
                             ->arrOption()
                             .LookupFromTargetID("TXO00.TF")
                             ->GetNearestStrikeList(CStockMgr2::GetPriceNow(nearFuture))
                             .at(0)
                             .id;
    Place(NewOrder(call, Buy, PriceOf(call, NyT_PT::LimitUp), 1));
    REQUIRE(PumpUntil([&] { return RowOf(call) && !view.IsQuerying(); }));
    Do("time 20250303-140000");
    view.SendMessage(WM_TRADE_QUERIED);
    Settle();
    const double told = RowOf(call)->GetOrder().gain;
    // Rules out that the comparison below passes with two zeros.
    CHECK(told != 0);
    CHECK(static_cast<const CXTPReportRecordItemNumber*>(RowOf(call)->GetItem(4))->GetValue() == told);
}

TEST_CASE_FIXTURE(Shown<CModeViewFutOptTFXQueryOI>, "the gain of a position follows the market")
{
    Place(NewOrder(nearFuture, Sell, PriceOf(nearFuture, NyT_PT::LimitDown), 2));
    REQUIRE(PumpUntil([&] { return view.GetReport().GetRowCount() == 1 && !view.IsQuerying(); }));
    COrder position = static_cast<CStockTradeRec*>(view.GetReport().GetRecords()->GetAt(0))->GetOrder();
    Do("step 600");
    CHECK(PumpUntil([&] {
        // The position was sold, so it gains when the price falls: average less price, times 200
        // per point, times 2 contracts. The first comparison below makes sure that the figure has
        // moved away from the broker's.
        const double gain = (position.matchPrice - CStockMgr2::GetPriceNow(position.prodId)) * 200 * 2;
        const auto* cell = view.GetReport().GetRecords()->GetAt(0)->GetItem(4);
        return gain != position.gain && static_cast<const CXTPReportRecordItemNumber*>(cell)->GetValue() == gain;
    }));

    PreparePositionClose(position);
    Place(position);
    CHECK(PumpUntil([&] { return view.GetReport().GetRowCount() == 0; }));
}

TEST_CASE_FIXTURE(Shown<CModeViewFutOptPrivilege2>, "the equity follows the market")
{
    auto& page = dynamic_cast<CHtmlMessageWnd&>(*view.GetDlgItem(CAccountQueryDlg::IDC_CONTENT));
    const auto text = [&] {
        page.SelectAll();
        return page.GetSelectedText();
    };
    Place(NewOrder(nearFuture, Buy, PriceOf(nearFuture, NyT_PT::LimitUp), 1));
    REQUIRE(PumpUntil([&] { return text().Contains("184,000"); }));
    Settle();
    const CString before = text();
    // The view is made so low that the page has to scroll; otherwise the position set below would
    // have no effect.
    view.MoveWindow({0, 0, 400, 120});
    page.ScrollTo({0, 50});
    Do("step 600");
    // Sends the timer's message directly instead of waiting ten seconds for it.
    view.SendMessage(WM_TIMER, 1);
    // The amount of 184,000 shows that the new page is complete, and the difference from `before`
    // that other figures have followed the market.
    CHECK(PumpUntil([&] { return text().Contains("184,000") && text() != before; }));
    CHECK(page.GetScrollPosition() == CPoint(0, 50));
}
