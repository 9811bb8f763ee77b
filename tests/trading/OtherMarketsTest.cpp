// Orders for foreign and emerging stocks, on their way from the deal manager to the broker and back.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "tests/trading/Trading.h"

namespace {

constexpr const char* overseas = "SIM0-2000001";

// Builds a limit order for two trading units. The size of a unit differs between stocks, so it is
// looked up, and the id must be one that the quote directory knows.
COrder Abroad(cstr id, double price)
{
    COrder order{.bs = NyT_BS::Buy,
                 .price = price,
                 .vol = 2 * NyDGetBaseAttr(id)->tradingUnit,
                 .prodId = id,
                 .accountId = overseas};
    order.dealType = NyT_DEAL::SubBrokerage;
    order.tradeType = NyT_TT::SubBrokerage;
    order.orderType = OverseasOrderType::Limit;
    return order;
}

}  // namespace

TEST_CASE_FIXTURE(Trading, "foreign stocks are bought, changed and cancelled, and show as orders, fills and holdings")
{
    // At 500 and 400 the orders fill, while 10 is far too low and leaves an order that can still
    // be changed and cancelled.
    COrder bought = Abroad("0005.HK", 500), waiting = Abroad("0005.HK", 10), american = Abroad("AAPL.US", 400);
    REQUIRE(Send({&bought, &waiting}));
    REQUIRE(Send(american));
    waiting.price = 11;
    CHECK(Send(waiting, AUTH_OPTION::ChangePrice));
    // The orders are listed in the sequence of their sending, which the positions used from here
    // on rely on.
    CHECK(Orders(overseas).at(1).price == 11);
    CHECK(Send(waiting, AUTH_OPTION::Cancel));

    // A single answer holds both the orders and the fills, so it is read twice in different ways.
    const TSResultPtr day = Ask(NyTPRequest_HKQueryMergeOrder(service), overseas);
    const ITSResultQueryOrder orders = NyTPResult_QueryAll(*day).value();
    CHECK(orders.GetAt(0)->qtyMatched == bought.vol);
    CHECK(orders.GetAt(1)->state == OrderState::Cancelled);
    CHECK(orders.GetAt(2)->currency == "USD");
    CHECK(NyTPResult_QueryMatch(*day)->GetAt(0)->oid == bought.oid);
    CHECK(Orders(overseas).at(2).prodId == "AAPL.US");

    // The clock moves on before the holdings are asked for. The cancelled order leaves none, so
    // two remain.
    Do("time 20250305-100000");
    const ITSResultHKHolding held =
        NyTPResult_HKQueryHolding(*Ask(NyTPRequest_HKQueryHolding(service), overseas)).value();
    REQUIRE(held.size() == 2);
    CHECK(held[0].groups[HoldingGroup::Custody].today == bought.vol);
    CHECK(held[1].groups[HoldingGroup::Custody].today == american.vol);
}

TEST_CASE_FIXTURE(Trading, "a foreign order to be settled in NT$ says so, and is never paid from foreign money")
{
    COrder order = Abroad("0005.HK", 500), another = Abroad("0005.HK", 500), usual = Abroad("0005.HK", 500);
    order.payType = another.payType = NyT_PAY::HomeMoney;
    // Must be set up before DoModal, which returns only when the dialog closes; the cancel at the
    // end closes it.
    WhenModal([](CWnd& dialog) {
        CHECK(ShowsText(dialog, "台幣交割　"));
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
    });
    COrderConfirmDlg({&order, &usual}, OrderAction::New, nullptr).DoModal();

    Send(order);
    CHECK(order.resultText.Contains("未約定台幣交割"));
    // Sending the pair succeeds as a whole although one order in it is refused, so each status has
    // to be looked at.
    CHECK(Send({&another, &usual}));
    CHECK(another.status == OrderStatus::Refused);
    CHECK(usual.status == OrderStatus::Accepted);

    std::vector<int> listed;
    for (const COrder& known : Orders(overseas))
        listed.push_back(known.payType);
    // The refused orders are listed too, and each keeps the way of payment it was sent with.
    CHECK(listed == std::vector<int>{NyT_PAY::HomeMoney, NyT_PAY::HomeMoney, NyT_PAY::ForeignMoney});
}

TEST_CASE_FIXTURE(Trading, "a foreign order that gets no answer is found, and is there once")
{
    COrder order = Abroad("0005.HK", 500);
    Do("order drop");
    CHECK(!Send(order));
    // Send has given up without an answer; the client then searches for the order and tells the
    // result later. One order in the books shows that it was not sent a second time.
    REQUIRE(PumpUntil([&] { return !lateResults.orders.empty(); }));
    CHECK(lateResults.orders.at(0).sendState == SendState::Accepted);
    CHECK(Books(overseas)["orders"].size() == 1);
}

TEST_CASE_FIXTURE(Trading, "an emerging stock is bought from a market maker")
{
    COrder order{.bs = NyT_BS::Buy, .price = 200, .vol = 300, .prodId = "7801.TE", .accountId = stocks};
    order.dealType = NyT_DEAL::Emerging;
    order.tradeType = NyT_TT::Emerging;
    // Names the market maker to deal with, and must come back with the listed order.
    order.brokerId = "9100";
    REQUIRE(Send(order));
    const COrder listed = Orders().at(0);
    CHECK(listed.matchVol == 300);
    CHECK(listed.brokerId == "9100");
    CHECK(listed.tradeType == NyT_TT::Emerging);
}
