// The embedded broker beyond single orders: plans, combinations, subscriptions, cover and expiry.
#include "protocol/feed/QuoteFeed.h"
#include "tests/plugin/PagesDesk.h"

using namespace PagesDesk;

namespace {

// Sends a request whose answer is lost, and then the same request again.
Reply SendTwice(Desk& desk, int marketType, int command, const Row& row)
{
    // The drop lets the order reach the broker but loses the answer, so the plug-in can only
    // report Unknown. The second request is identical down to its CID, and the callers' checks of
    // the journal or of the order list then show whether the broker took the pair as one order.
    desk.Do("order drop");
    CHECK(desk.Ask(marketType, command, {row}).holder.DeliveryOf(0) == Delivery::Unknown);
    return desk.Ask(marketType, command, {row});
}

// Asks the broker's core directly instead of a page, so it also works after a restart, when the
// plug-in still has the address of the services that have ended.
Broker::Statement StatementOf(Desk& desk, const char* account)
{
    return desk.services->Trading().Core().StatementOf(account);
}

// Rewrites the journal with the last trading date of each leg set to 0. The services must have
// ended before this is called, because the file is removed and written anew.
void ForgetLastTradingDates(const Path& journal)
{
    // Replay hands out constant events, so they are copied here and changed in the copy. They must
    // all be in memory before the file is removed.
    std::vector<Broker::Event> events;
    Broker::CJournal(journal).Replay([&](const Broker::Event& event) {
        for (Broker::Leg& leg : events.emplace_back(event).legs)
            leg.product.lastTradingDate = 0;
    });
    std::filesystem::remove(journal);
    Broker::CJournal(journal).Append(events);
}

}  // namespace

TEST_CASE_FIXTURE(Desk, "a conditional order waits at the broker, and lists the order that it has released")
{
    enum { Set = 28, Query = 29, Cancel = 32 };
    // Field 1 is the last day, field 9 the CID and field 14 the price that releases the order,
    // here 880. The quantity of 2 comes back as 2000 shares.
    Row stop{"", "20250305", "0", "0", "2", "2330", "2", "0", "850", "stop", "", "", "", "1", "880", "", "", "", ""};
    const Reply set = SendTwice(*this, Market::Securities, Set, stop);
    REQUIRE(set.holder.DeliveryOf(0) == Delivery::Accepted);
    CHECK(set.At<CResultIOrder>(0).Qoriginal == "2000");
    CHECK(set.xml.Contains("F0='1' F1='00000001' F2='20250303'"));

    // A new CID makes this a second conditional order; with the old one it would be a repeat of
    // the first.
    stop[9] = "another";
    const CString other = Ask(Market::Securities, Set, {stop}).At<CResultIOrder>(0).IOID;
    CHECK(Ask(Market::Securities, Cancel, {{"", "1", other}}).holder.errorCode == "1016");
    CHECK(Ask(Market::Securities, Cancel, {{"", "0", other}}).outcome == Outcome::Done);
    stop[9] = "past";
    // The broker's clock stands at 20250303, so an order whose last day is 20250228 has already
    // run out and is refused.
    stop[1] = "20250228";
    CHECK(Ask(Market::Securities, Set, {stop}).holder.DeliveryOf(0) == Delivery::Refused);

    CHECK(Page(Market::Securities, Query).Contains("F12='3' F13='20250303' F14='091000' F15='0' F16='等待觸發'"));
    // 879 is just past the mark of 880. The clock is stopped, so the step of 30 seconds is needed
    // before the broker's answer to the new price can be checked.
    Do("price 2330.TW 879");
    Do("step 30");
    const Reply listed = Ask(Market::Securities, Query, {{stocks}});
    // This refers into the reply, which must therefore be kept in a variable for as long as the
    // reference is used.
    const auto& released = listed.At<CResultIOrder>(0);
    CHECK(Join({released.Qmatched, released.ReachFlag, released.ComparePrice, released.EndDate}, " ")
          == "2000 1 880 20250305");
    CHECK(released.DetailList.at(0).OrderNo == "A0001");
    // The list keeps the sequence in which the orders were set: the released one, the cancelled
    // one, then the refused one. The repeated first request has no entry of its own, or these
    // indexes would shift.
    CHECK(listed.At<CResultIOrder>(1).Qcancel == "2000");
    CHECK(listed.At<CResultIOrder>(2).StateFlag == "1");
    // Journal ends the services, so it has to come after the last request. One line means that the
    // repeat, the cancelled order and the refused order have put nothing on the market.
    CHECK(Split(Journal(), '\n', EmptyParts::Skip).size() == 1);
}

TEST_CASE_FIXTURE(Desk, "a mark that is no price releases nothing")
{
    constexpr int set = 28;
    for (const char* mark : {"nan", "-inf", "-1e12", "1e12", "-5"}) {
        // The text serves as CID and as mark, so each of the requests is an order of its own and
        // not a repeat of the one before.
        const Row stop{"", "", "0", "0", "2", "2330", "1", "0", "900", mark, "", "", "", "1", mark, "", "", "", ""};
        CHECK_MESSAGE(Ask(Market::Securities, set, {stop}).holder.DeliveryOf(0) == Delivery::Refused, CString(mark));
    }
    CHECK(Journal() == "");
}

TEST_CASE_FIXTURE(Desk, "a conditional order for futures is released at its time")
{
    enum { Set = 32, Query = 33 };
    const Row timed{futures, "",       "0", "TXFC5", "1", "0", "21000", "3", "2", "0",
                    "timed", "091100", "",  "",      "",  "",  "",      "",  "",  ""};
    REQUIRE(SendTwice(*this, Market::Futures, Set, timed).holder.DeliveryOf(0) == Delivery::Accepted);
    CHECK(Ask(Market::Futures, Query, {{futures}}).At<CResultTfxIOrder>(0).DetailList.empty());
    // The clock goes from 09:10:00 to 09:11:30, past the target of 09:11:00. Before this step the
    // list of released orders has to be empty.
    Do("step 90");
    const Reply listed = Ask(Market::Futures, Query, {{futures}});
    CHECK(listed.At<CResultTfxIOrder>(0).TargetTime == "091100");
    CHECK(listed.At<CResultTfxIOrder>(0).DetailList.at(0).CommID == "TXFC5");
    // The line starts with a space because the released order carries no CID of its own; the CID
    // belongs to the conditional order.
    CHECK(Journal() == " A0001, new 3 at 21000\n");
}

TEST_CASE_FIXTURE(Desk, "a sliced order goes out a slice at a time, until it is cancelled")
{
    enum { Set = 54, Cancel = 55, Query = 57 };
    // 7 lots in slices of 2, one every 30 seconds. After 45 seconds two slices are out, the second
    // at 09:10:30, which makes 4000 of 7000 shares.
    const Row sliced{"", "0", "0", "1", "2330", "7", "0", "900", "", "sliced", "", "", "", "2", "30"};
    const CString id = SendTwice(*this, Market::Securities, Set, sliced).At<CResultIOrder>(0).IOID;
    Do("step 45");
    CHECK(Ask(Market::Securities, Cancel, {{"", id}}).holder.DeliveryOf(0) == Delivery::Accepted);
    CHECK(Ask(Market::Securities, Cancel, {{"", id}}).holder.DeliveryOf(0) == Delivery::Refused);
    // Without the cancellation a third slice would be due at 09:11:00, within this step. The
    // journal must still show two orders.
    Do("step 45");

    const Reply listed = Ask(Market::Securities, Query, {{""}});
    CHECK(listed.xml.Contains("F9='1' F10='2330' F11='7000' F12='900' F13='0' F14='4000' F15='0'"));
    const CResultIOrderDetail second = listed.At<CResultIOrder>(0).DetailList.at(1);
    CHECK(Join({second.Action, second.CreateDate, second.CreateTime, second.Qexec, second.BS}, " ")
          == "10 20250303 091030 2000 B");
    CHECK(Journal() == " A0001, new 2000 at 900\n A0002, new 2000 at 900\n");
}

TEST_CASE_FIXTURE(Desk, "a combination order has two legs")
{
    constexpr int combine = 50;
    // The price is the difference between the two legs, so it may be below zero.
    Row spread{futures, "TXFC5", "2", "1", "TXFD5", "1", "0", "-500", "2", "R", "spread"};
    CHECK(
        SendTwice(*this, Market::Futures, combine, spread).xml.Contains("F1='A0001' F2='20250303' F3='091000' F4='1'"));
    // A future and an option can't form this combination. The broker refuses it with 1005 but
    // still writes it to the journal, where the order number stays empty.
    spread[4] = "TXO22200C5";
    spread[10] = "mixed";
    CHECK(Ask(Market::Futures, combine, {spread}).xml.Contains("F4='0' F5='1005'"));
    CHECK(Journal() == "spread A0001, new 1 at -500\nmixed , refuse 1 at -500\n");
}

TEST_CASE_FIXTURE(Desk, "new shares are subscribed to once, and paid for when they are allotted")
{
    enum { Query = 1, Subscribe = 3 };
    const Broker::Offer offer = *services->Trading().Core().OfferOn(20250303);
    const CString code = offer.product.code;
    // Both amounts are taken before the subscription, as the base for the checks at the end.
    const Broker::Money price = Broker::AmountOf(offer.price, 1000), cash = StatementOf(*this, stocks).cash;
    const auto held = [&] {
        const Reply holdings = Ask(Market::Securities, 6, {{stocks}});
        const auto found = holdings.holder.keys.find("_" + code);
        // The key is missing as long as the account holds none of these shares, and that counts as
        // 0.
        return found != holdings.holder.keys.end() ? ToInt(dynamic_cast<CResultHolding&>(*found->second).Qty[0].Balance)
                                                   : 0;
    };
    const int heldBefore = held();
    CHECK(Page(Market::Subscription, Query).Contains("F6='開放申購' F7='' F8='Y'"));

    CHECK(Ask(Market::Subscription, Subscribe, {{stocks, "2330", "other"}}).holder.errorCode == "1023");
    CHECK(FromBig5(SendTwice(*this, Market::Subscription, Subscribe, {stocks, code, "once"}).xml).Contains("申購成功"));
    // The new CID rules out a repeat, so this is refused because the account has already
    // subscribed. The reserved amount below must stay at the price of a single subscription.
    CHECK(Ask(Market::Subscription, Subscribe, {{stocks, code, "twice"}}).holder.DeliveryOf(0) == Delivery::Refused);
    CHECK(StatementOf(*this, stocks).reserved == price);

    // On 7 March the shares aren't there yet; on 10 March the account has 1000 more.
    Do("time 20250307-100000");
    CHECK(held() == heldBefore);
    Do("time 20250310-100000");
    CHECK(held() == heldBefore + 1000);
    CHECK(Page(Market::Subscription, Query).Contains("F6='已撥券' F7='once'"));

    // The first services must end before others start on the same folder. The new ones know the
    // payment only from what was kept there: nothing is reserved any more, and the cash is down by
    // the price and a further 20.
    services.reset();
    services = CEmbeddedServices::Start({GetPath(), "Speed = 0"});
    CHECK(StatementOf(*this, stocks).reserved == 0);
    CHECK(StatementOf(*this, stocks).cash == cash - price - 20);
}

TEST_CASE_FIXTURE(Desk, "shares of the index fund cover as many sold calls as they are worth")
{
    constexpr int coveredCalls = 24;
    Accepted(Market::Futures, Place, Contract("calls", "1", "TXO22200C5", "1", "2"));
    Do("step 60");
    // Three calls are sold and no fund shares are held yet, so the page of covered calls must be
    // empty.
    REQUIRE(StatementOf(*this, futures).openInterest.at(0).quantity == 3);
    CHECK(!Page(Market::Futures, coveredCalls).Contains("<Record"));

    // 14 lots of the fund cover two of the three calls, so here the worth of the shares sets the
    // limit and not the number of calls.
    Accepted(Market::Securities, Place, {stocks, "0", "0", "1", "0050", "14", "1", "", "0", "fund"});
    Do("step 60");
    CHECK_MESSAGE(Page(Market::Futures, coveredCalls).Contains("F3='TXO22200C5' F4='2'"),
                  Page(Market::Futures, coveredCalls));
}

TEST_CASE_FIXTURE(Desk, "a future is settled at the index of its last day, after a jump of the clock or a restart")
{
    constexpr int expiry = 20250319, closedPositions = 20;
    Row buy = Contract("buy", "0", "TXFC5", "23000");
    // Contract fills in a quantity of 3; the sums below are for one contract.
    buy[6] = "1";
    REQUIRE(Accepted(Market::Futures, Place, buy).Qmatched == "1");
    const Broker::Statement before = StatementOf(*this, futures);

    // The test framework runs the whole test again for each innermost subcase, with a new desk
    // each time: once for the jump and twice for the restart.
    SUBCASE("jump")
    {
        Do("time 20250324-100000");
        CHECK(Page(Market::Futures, closedPositions).Contains("F16='20250319'"));
    }
    SUBCASE("restart")
    {
        services.reset();
        // Empty on purpose: it gives the restart a run in which the journal is left as it is.
        SUBCASE("on the journal as it was written") {}
        SUBCASE("on one of an older version")
        {
            // The legs no longer say when they end, yet the position must be settled on the same
            // day and at the same amount.
            ForgetLastTradingDates(GetPath() / "journal.db");
        }
        services = CEmbeddedServices::Start({GetPath(), "Speed = 0\nClock = 20250324-100000"});
    }
    const auto days = services->Feed().Bars(services->Market().Find("TSE.TW"), {BarLength::Day});
    // Closing prices are kept in hundredths, so 2200050 stands for an index of 22000.5.
    const double index = std::ranges::find(days, expiry, &VELHistData::date)->close / 100.0;
    const Broker::Statement after = StatementOf(*this, futures);
    CHECK(after.openInterest.empty());
    // The value is rounded to a whole amount, and the division for the tax drops the fraction. An
    // index of 22000.5 gives a value of 4,400,100 and a tax of 88.
    const std::int64_t value = std::llround(index * 200), fee = 20, tax = value / 50'000;
    CHECK(after.cash - before.cash == 184'000 + value - before.openInterest.at(0).cost - fee - tax);
}
