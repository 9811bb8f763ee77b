#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/TextUtil.h"
#include "tests/trading/Trading.h"
#include "trade/queries/MatchSums.h"
#include "trade/queries/ModeViews.h"
#include "trade/queries/Positions.h"

namespace {

using namespace NyT_BS;

CString TextOf(const CXTPReportRecord& row)
{
    std::vector<CString> cells;
    for (int item = 1; item < row.GetItemCount(); ++item)
        cells.push_back(row.GetItem(item)->GetCaption());
    return Join(cells, " ");
}

template <class View>
struct Shown : Trading {
    Shown()
    {
        view.Create(&host);
        view.MoveWindow(host.GetClientRect());
        view.ShowWindow(SW_SHOW);
        Settle();
    }

    void Settle()
    {
        view.UpdateWindow();
        PumpMessages();
        REQUIRE(PumpUntil([&] { return !view.IsQuerying(); }));
    }

    void Place(COrder order) { REQUIRE(Send(order)); }

    // Empty without a row of that product.
    CString Cell(cstr id, int item)
    {
        for (const auto& row : *view.GetReport().GetRecords()) {
            if (static_cast<CStockTradeRec&>(*row).GetOrder().prodId == id)
                return row->GetItem(item)->GetCaption();
        }
        return {};
    }

    CTestWindow host{{900, 300}};
    View view;
};

}  // namespace

TEST_CASE_FIXTURE(Trading, "a click on a holding stands for the order that closes what is not yet offered")
{
    using enum HoldingLayout;
    COrder held{.prodId = tsmc};
    held.holdings = {
        HoldingSlots{.yesterday = 5000, .buyOrdered = 2000, .bought = 2000, .sellOrdered = 6000, .sold = 3000},
        {.yesterday = 4000, .buyOrdered = 3000, .bought = 3000, .sellOrdered = 1000},
        {.yesterday = 2000, .buyOrdered = 3000, .sellOrdered = 1000, .sold = 1000},
        {.yesterday = 600, .today = 450}};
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
        {OddShares, 1, Sell, 450, NyT_OT::Cash},
        {Emerging, 1, Sell, 5000, NyT_OT::Cash},
        {HongKong, 7, Sell, 1600, OverseasOrderType::Limit},
    };
    for (const auto& c : cases) {
        INFO(static_cast<int>(c.layout), " ", c.item);
        COrder order = held;
        PrepareHoldingClose(c.layout, c.item, DealMgr()->GetAccounts()[0], order);
        CHECK(std::tuple(order.bs, order.vol, order.orderType) == std::tuple(c.side, c.shares, c.orderType));
        CHECK(order.IsOddLot() == (c.layout == OddShares));
    }
    CHECK(TextOf(*MakeHoldingRow(Regular, held, {})) == "5 2 2 6 3 4 4 3 3 1 0 0 2 3 0 1 1 0");
    CHECK(!MakeHoldingRow(Emerging, held, {}));
    CHECK(!MakeHoldingRow(OddShares, {.prodId = tsmc}, {}));
}

TEST_CASE_FIXTURE(Trading, "fills of all kinds share one average a side")
{
    const auto fill = [](char side, int orderType, int shares, double price) {
        return COrder{.bs = side, .orderType = orderType, .vol = shares, .prodId = tsmc, .amount = shares * price};
    };
    const auto sums = SumFills({fill(Buy, NyT_OT::Cash, 2000, 50), fill(Buy, NyT_OT::Margin, 1000, 53),
                                fill(Sell, NyT_OT::SellFirst, 1000, 54), fill(Sell, NyT_OT::Short, 1000, 55)});
    REQUIRE(sums.size() == 1);
    CHECK(TextOf(CModeViewStockMatchSumRec(sums[0])) == "2,000 1,000 1,000 0 0 1,000 3,000 2,000 51.00 54.50");
}

TEST_CASE("positions of one contract and side merge at their weighted average")
{
    const auto position = [](char side, int contracts, double price) {
        return COrder{.bs = side, .vol = contracts, .prodId = "F", .matchPrice = price};
    };
    const auto merged =
        MergePositions({position(Buy, 1, 100), position(Sell, 2, 90), position(Buy, 3, 104), position(None, 0, 1)});
    REQUIRE(merged.size() == 2);
    CHECK(std::pair(merged[0].vol, merged[0].matchPrice) == std::pair(4, 103.0));
}

TEST_CASE_FIXTURE(Shown<CModeViewStockHolding>, "holdings follow fills, also those that came while they were hidden")
{
    constexpr int today = 6;
    const auto agrees = [&](int lots) { return PumpUntil([&] { return Cell(tsmc, today) == std::to_string(lots); }); };
    const int before = Held("2330").today / 1000;
    Place(AboveTheAsk(2000));
    CHECK(agrees(before + 2));

    view.ShowWindow(SW_HIDE);
    Place(AboveTheAsk());
    CHECK(PumpUntil([&] { return view.GetReport().GetRowCount() == 0; }));
    view.ShowWindow(SW_SHOW);
    Settle();
    CHECK(agrees(before + 3));
}

TEST_CASE_FIXTURE(Shown<CModeViewStockHolding>, "rows never outlast a failure or their account")
{
    Place(AboveTheAsk());
    REQUIRE(PumpUntil([&] { return !Cell(tsmc, 0).empty(); }));
    Settle();
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts();

    SUBCASE("the answer for the former account is on its way")
    {
        view.SendMessage(WM_TRADE_QUERIED);
        REQUIRE(view.ShowAccount(std::ranges::find(accounts, AccountKind::SubBrokerage, &AccInfo::kind)->accountId));
        CHECK(view.GetReport().GetRowCount() == 0);
        Settle();
    }
    SUBCASE("the broker refuses")
    {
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

TEST_CASE_FIXTURE(Shown<CModeViewFutOptTFXQueryOI>, "the gain of a position follows the market")
{
    Place(NewOrder(nearFuture, Sell, PriceOf(nearFuture, NyT_PT::LimitDown), 2));
    REQUIRE(PumpUntil([&] { return view.GetReport().GetRowCount() == 1 && !view.IsQuerying(); }));
    COrder position = static_cast<CStockTradeRec*>(view.GetReport().GetRecords()->GetAt(0))->GetOrder();
    Do("step 600");
    CHECK(PumpUntil([&] {
        const double gain = (position.matchPrice - CStockMgr2::GetPriceNow(position.prodId)) * 200 * 2;
        const auto* cell = view.GetReport().GetRecords()->GetAt(0)->GetItem(4);
        return gain != position.gain && static_cast<const CXTPReportRecordItemNumber*>(cell)->GetValue() == gain;
    }));

    PreparePositionClose(position);
    Place(position);
    CHECK(PumpUntil([&] { return view.GetReport().GetRowCount() == 0; }));
}
