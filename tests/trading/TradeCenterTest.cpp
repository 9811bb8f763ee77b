/*
 * Checks that a window registered with the trade center is told of changes to orders, and can
 * fetch the marks of one symbol from it. Orders are sent, the waiting messages are pumped, and the
 * marks that the window fetched are compared. The last case asks for a web page that the broker
 * lacks.
 */
#include "modules/trade/logic/OrderUtil.h"
#include "tests/trading/Trading.h"

using namespace NyT_BS;

namespace {

// Stands in for a chart: each change message makes it replace its marks with the current ones of
// one stock in the securities account.
struct CChart : CWnd {
    CChart()
    {
        CreateMessageWindow();
        DealMgr()->GetTradeCenter().AddNotifyWnd(GetSafeHwnd());
    }

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_TRADE_CENTER_CHANGED)
            marks = DealMgr()->GetTradeCenter().GetOrderMarks(tsmc)[CTradingClient::stocks];
        return CWnd::WindowProc(message, wParam, lParam);
    }

    std::vector<OrderMark> marks;
};

}  // namespace

TEST_CASE_FIXTURE(Trading, "a chart hears of its symbol's orders and fills until the logout")
{
    CChart chart;
    const double ask = COrderUtil::GetFitPrice(tsmc, Buy);
    COrder filled = AboveTheAsk(), refused = FarBelow(499'000), waiting = FarBelow(2000);
    COrder other = NewOrder(nearFuture, Buy, PriceOf(nearFuture, NyT_PT::LimitDown), 1);
    REQUIRE((Send(filled) && !Send(refused) && Send(other)));
    Do("step 5");
    REQUIRE(Send(waiting));
    // The window fetches its marks when the message reaches it, so the queue has to be emptied
    // first.
    PumpMessages();

    // The filled order, its fill and the waiting order. The refused order leaves no mark, and the
    // futures order belongs to another symbol.
    REQUIRE(chart.marks.size() == 3);
    CHECK_FALSE(chart.marks[0].IsWaiting());
    CHECK(chart.marks[1].status == OrderMark::Fill);
    CHECK(chart.marks[1].price == ask);
    CHECK(chart.marks[2].IsWaiting());
    // Five seconds after the start, because the clock was moved on just before this order was
    // sent.
    CHECK(chart.marks[2].time == CTime(20250303, 100005));
    CHECK(DealMgr()->GetTradeCenter().GetOrderMarks(nearFuture).at(futures).at(0).side == Buy);

    REQUIRE(Send(waiting, AUTH_OPTION::Cancel));
    PumpMessages();
    CHECK_FALSE(chart.marks.at(2).IsWaiting());

    TradeLogout();
    CHECK(chart.marks.empty());
    TradeLogin("demo");
    // The marks come back after the new login, the cancelled order's among them.
    CHECK(chart.marks.size() == 3);
}

TEST_CASE_FIXTURE(Trading, "a web function that the broker lacks gives its reason and opens nothing")
{
    CString problem;
    CHECK_FALSE(
        CTradeCenter::QueryGenAPIMenuDB(lateResults.GetSafeHwnd(), "eNoSuchPage", {}, AccountKind::Any, problem));
    CHECK(problem.Contains("SIM404"));
}
