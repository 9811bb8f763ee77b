/*
 * Checks that the client's picture of its orders matches the broker's books when reports, lists or
 * acceptances come late or not at all. Both sides are turned into a sorted text of the same form,
 * so one comparison covers the orders and their filled and cancelled shares. The last case
 * compares instead the sequence of report codes told to the client with and without a late
 * acceptance.
 */
#include "tests/trading/Trading.h"

namespace {

// Both sides must build their facts here, since the texts are compared literally.
CString FactsOf(cstr cid, int filled, int cancelled)
{
    return fmt::format("{}: {} filled, {} cancelled", cid, filled, cancelled);
}

// The functions for client and broker return what the two must agree on: filled and cancelled shares of each order.

CString KnownToClient(Trading& client)
{
    std::vector<CString> facts;
    for (const NyTP_QUERYORDER_RECORD& order : NyTPGet_QueryAll(client.service, client.service->GetAccounts().at(0))) {
        facts.push_back(FactsOf(order.cid, order.qtyMatched, order.qtyCancelled));
        // An order can be cancelled exactly as long as its stage is open, whatever news is still
        // outstanding.
        CHECK((StageOf(order) == OrderStage::Open) == ((order.actionFlags & ActionFlag::Cancel) != 0));
    }
    // The two sides may list the orders in a different sequence, which is no disagreement.
    std::ranges::sort(facts);
    return Join(facts, "; ");
}

CString KnownToBroker(Trading& client)
{
    std::vector<CString> facts;
    const Json::Value books = client.Books();
    for (const Json::Value& order : books["orders"])
        facts.push_back(FactsOf(order["cid"].asString(), order["filled"].asInt(), order["cancelled"].asInt()));
    std::ranges::sort(facts);
    return Join(facts, "; ");
}

// Adds up the single fills and not the totals of the orders, so a fill counted twice or left out
// shows here.
int CountFilled(Trading& client)
{
    int filled = 0;
    const auto fills = NyTPResult_QueryMatch(*client.Ask(NyTPRequest_QueryMatch(client.service)));
    for (const NyTP_QUERYMATCH_RECORD& fill : fills.value())
        filled += fill.quantity;
    return filled;
}

}  // namespace

TEST_CASE("the orders of a client agree with his broker's, whatever comes late or never")
{
    for (const char* habit : {"late-acceptance", "no-reports", "late-lists 60", "no-fill-numbers", "no-steps",
                              "numbers-anew", "no-reports,no-steps"}) {
        INFO(std::string(habit));
        Trading client;
        client.Ask(NyTPRequest_QueryAll(client.service));
        // An entry may join several habits with commas; each is switched on by a command of its
        // own.
        for (cstr name : Split(habit, ','))
            client.Do("habit " + name);

        COrder waiting = client.FarBelow(3000), filled = client.AboveTheAsk(),
               cancelled = client.NewOrder("2317.TW", NyT_BS::Buy, client.PriceOf("2317.TW", NyT_PT::LimitDown), 1000);
        REQUIRE((client.Send(waiting) && client.Send(filled) && client.Send(cancelled)));
        const bool isSilent = CString(habit).Contains("no-reports");
        // The client has to notice by itself that reports stay away, which can take a while, and
        // must not think so under the other habits.
        CHECK(PumpUntil([&] { return client.service->LacksReports() == isSilent; }));
        CHECK(KnownToClient(client) == KnownToBroker(client));
        REQUIRE(client.Send(cancelled, AUTH_OPTION::Cancel));
        CHECK(KnownToClient(client) == KnownToBroker(client));

        // The price falls to the limit of the waiting order, so its 3000 shares fill. With the
        // 1000 filled at the start that makes 4000; the cancelled order adds nothing.
        client.Do(fmt::format("price {} {}", tsmc, waiting.price));
        CHECK(CountFilled(client) == 4000);
        CHECK(KnownToClient(client) == KnownToBroker(client));
    }
}

TEST_CASE("a late acceptance is not told after what followed it")
{
    std::vector<CString> told;
    for (const char* habit : {"habit off", "habit late-acceptance"}) {
        Trading client;
        client.Do(habit);
        COrder order = client.FarBelow();
        REQUIRE((client.Send(order) && client.Send(order, AUTH_OPTION::Cancel)));
        // Lets reports that are still in the message queue arrive before the codes are read.
        PumpMessages();
        told.push_back(client.ReportCodes());
    }
    // Without this, two runs that told nothing would count as equal.
    CHECK(!told[0].empty());
    CHECK(told[1] == told[0]);
}
