// The life of an order at brokers with other habits than the embedded one.
#include "tests/trading/Trading.h"

namespace {

// A client that follows one order to its end, through the direct answer of Send or through a
// result that arrives later.
struct Life : Trading {
    // Sends the order, and waits until the client says what became of it.
    SendState End(COrder& order, std::initializer_list<SendState> ends = {SendState::Accepted, SendState::Refused})
    {
        // Results of earlier orders must go first, so that what is read below belongs to this
        // sending, also when the same order is sent a second time.
        lateResults.orders.clear();
        Send(order);
        // Whether the wait succeeded is not looked at here: after a time-out the state reached so
        // far is returned, and the caller's check shows it.
        std::ignore = PumpUntil([&] {
            for (const COrder& late : lateResults.orders)
                order = late.cid == order.cid ? late : order;
            // Missing is not among the default ends, so a caller who expects it has to name it.
            return std::ranges::count(ends, order.sendState) > 0;
        });
        return order.sendState;
    }

    COrder Listed(cstr orderNo)
    {
        // Asks for the list anew on each call, which makes it fit for polling. A number that is
        // not listed gives a default order, so a polled condition simply stays false.
        const std::vector<COrder> orders = Orders();
        const auto found = std::ranges::find(orders, orderNo, &COrder::orderNo);
        return found != orders.end() ? *found : COrder();
    }
};

}  // namespace

TEST_CASE("an order ends as it stands at the broker, whatever habits he has")
{
    constexpr const char* habits[] = {
        "off",
        "other-clock 3600",
        "repeated-cids",
        "late-orders 100",
        "busy",
        "no-cids",
        "bare-rows",
        "refused-state 95",
        "refused-state 100",
        "blanks",
        "late-acceptance",
        "no-reports",
        "late-lists 60",
        "no-fill-numbers",
        "no-steps",
        "numbers-anew",
    };
    for (const char* habit : habits) {
        INFO(habit);
        // A new client for each habit, so that no orders carry over and the count at the end
        // holds.
        Life client;
        client.Do(fmt::format("habit {}", habit));
        client.Ask(NyTPRequest_QueryAll(client.service));  // any answer tells the client the broker's clock

        // The twin is copied before either is sent, so both ask for exactly the same. Their
        // different order numbers show that the client does not take one for the other.
        COrder waiting = client.FarBelow(3000), twin = waiting, filled = client.AboveTheAsk();
        for (COrder* order : {&waiting, &twin, &filled})
            CHECK(client.End(*order) == SendState::Accepted);
        CHECK(waiting.orderNo != twin.orderNo);
        CHECK(client.Listed(filled.orderNo).matchVol == 1000);

        COrder refused = client.FarBelow(), unanswered = client.FarBelow(), refusedUnheard = client.FarBelow();
        client.Do("order refuse 77 closed 1");
        CHECK(client.End(refused) == SendState::Refused);
        CHECK(refused.resultText == "closed");
        // The order gets through but its answer does not, so the client has to find out for itself
        // that it was accepted. Below, a refusal is lost in the same way and must be found as a
        // refusal.
        client.Do("order drop");
        CHECK(client.End(unanswered) == SendState::Accepted);
        client.Do("order refuse 77 closed 1");
        client.Do("order drop");
        CHECK(client.End(refusedUnheard) == SendState::Refused);

        COrder lost = client.FarBelow();
        // Here the order itself gets lost. The client may call it missing, and sending it again
        // must then work.
        client.Do("order lose");
        CHECK(client.End(lost, {SendState::Missing}) == SendState::Missing);
        CHECK(lost.resultText == "券商尚未回覆這筆委託");
        CHECK(client.End(lost) == SendState::Accepted);

        COrder smaller = client.Listed(waiting.orderNo), cancelled = client.Listed(twin.orderNo);
        // The new quantity is what remains, so going from 3000 to 2000 shows up as 1000 cancelled.
        smaller.vol = 2000;
        client.Send(smaller, AUTH_OPTION::ChangeQuantity);
        client.Send(cancelled, AUTH_OPTION::Cancel);
        CHECK(PumpUntil([&] { return client.Listed(waiting.orderNo).cancelVol == 1000; }));
        CHECK(PumpUntil([&] { return client.Listed(twin.orderNo).cancelVol == 3000; }));
        // Three orders at first, three from the refused and unanswered ones, and the lost one,
        // which counts once for its second sending. Changes and cancels add none.
        CHECK(client.Books()["orders"].size() == 7);
    }
}

TEST_CASE("a cancel or change that the broker carries out late is not called failed before")
{
    for (const int auth : {AUTH_OPTION::Cancel, AUTH_OPTION::ChangeQuantity, AUTH_OPTION::ChangePrice}) {
        INFO(auth);
        Life client;
        COrder order = client.FarBelow(3000);
        REQUIRE(client.Send(order));
        // Set after the order is in, so that it delays the change and not the order itself.
        client.Do("habit late-orders 500");
        COrder change = client.Listed(order.orderNo);
        // Both values are set for each kind of request; auth decides which of them matters.
        change.vol = 2000;
        change.price = order.price + 5;
        CHECK(!client.Send(change, auth));
        CHECK(PumpUntil([&] {
            // Covers the three requests: a cancel and a smaller quantity raise cancelVol, a new
            // price shows in the price.
            const COrder listed = client.Listed(order.orderNo);
            return listed.cancelVol > 0 || listed.price == change.price;
        }));
        // One message, which says that the broker has not answered yet and not that he refused.
        REQUIRE(client.failures.orders.size() == 1);
        CHECK(client.failures.orders[0].resultText == "券商尚未回覆這筆委託");
    }
}

TEST_CASE("an error of the whole answer is told in the broker's words, also once the order is not found")
{
    Life client;
    client.Do("habit other-clock 3600");  // the broker refuses the first request after this
    COrder order = client.FarBelow();
    CHECK(client.End(order, {SendState::Missing}) == SendState::Missing);
    // The client's own sentence comes first and the broker's reason follows the colon, so the
    // reason survives the later search for the order.
    CHECK(order.resultText == "券商未確認這筆委託：要求的驗證碼或時間不正確");
    CHECK(client.End(order) == SendState::Accepted);
}
