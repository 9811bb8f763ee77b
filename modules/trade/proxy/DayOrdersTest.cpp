/*
 * Checks how CDayOrders merges what a broker tells about orders, whatever the sequence in which it
 * arrives. The tests build records, pass them to Take or TakeWholeDay, and compare the merged
 * orders, their number and their keys. At supplies one stock order at different moments, which the
 * tests alter to make a twin, a refused order or a record with gaps. The futures test gets its
 * records through the plug-in's ToRecord instead, because it depends on what such an answer leaves
 * out.
 */
#include "modules/trade/proxy/DayOrders.h"

#include "modules/trade/plugin/PluginRecords.h"

#include <doctest/doctest.h>

namespace {

using Record = CDayOrders::Record;

// Dates are plain numbers, year first, so they compare in time order. Adding 1 gives the next day
// only because this is not the last day of a month.
constexpr int today = 20250303;

// An order for 3,000 shares as the broker tells it at a time.
Record At(int time, int state, int filled = 0, int cancelled = 0, double price = 100)
{
    Record record{{.product = "2330", .price = price, .tradeDate = today, .orderNo = "A0001", .oid = "7"}, "stocks"};
    record.qtyOrdered = 3000;
    record.qtyMatched = filled;
    record.qtyCancelled = cancelled;
    record.state = state;
    record.createDate = record.updateDate = today;
    record.updateTime = time;
    // The history has one step for the order itself and, if anything is filled, one fill for the
    // whole filled quantity.
    record.details.push_back({.quantity = 3000});
    if (filled > 0)
        record.details.push_back({.action = DetailAction::Fill, .quantity = filled});
    return record;
}

}  // namespace

TEST_CASE("what has happened to an order stays happened, whatever the broker tells later")
{
    using namespace OrderState;
    // This record is of the same second as the fill it is told after. An empty history does not
    // make it earlier, and Continued keeps the longer history that is known.
    Record withoutSteps = At(2, PartlyFilled, 1000), cancelNotDone = At(3, Working);
    withoutSteps.details.clear();
    cancelNotDone.code = 5;
    Record withStateText = At(2, Cancelled, 0, 3000);
    withStateText.stateText = "cancelled";
    // The times decide only between records of equal stage and filled quantity: the cancelled
    // order of time 2 outlasts the open one of time 3. In the raised order, the cancelled quantity
    // of -1,000 turns 3,000 shares into 4,000, so 1,000 are left after a fill of 3,000.
    const struct {
        const char* when;
        std::vector<Record> told;
        Record known;
    } cases[] = {
        {"the acceptance comes after the fill", {At(2, Filled, 3000), At(1, Working)}, At(2, Filled, 3000)},
        {"both are of the same second", {At(2, PartlyFilled, 1000), At(2, Working)}, At(2, PartlyFilled, 1000)},
        {"a list is older than a new price", {At(5, Working, 0, 0, 98), At(1, Working)}, At(5, Working, 0, 0, 98)},
        {"a list is newer than a new price", {At(1, Working), At(5, Working, 0, 0, 98)}, At(5, Working, 0, 0, 98)},
        {"a cancelled order is told as open", {At(2, Cancelled, 0, 3000), At(3, Working)}, At(2, Cancelled, 0, 3000)},
        {"a refused cancel", {At(1, Working), cancelNotDone}, cancelNotDone},
        {"an order that was raised", {At(1, Working), At(2, Working, 3000, -1000)}, At(2, Working, 3000, -1000)},
        {"a list without the state's text", {withStateText, At(2, Cancelled, 0, 3000)}, withStateText},
        {"a list without steps", {At(2, PartlyFilled, 1000), withoutSteps}, At(2, PartlyFilled, 1000)},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        CDayOrders orders;
        for (const Record& told : c.told)
            orders.Take(told);
        REQUIRE(orders.GetAll().size() == 1);
        Record known = orders.GetAll().front();
        // Take gives the order a key, which the expected records lack.
        known.key.clear();
        // The extra parentheses give doctest a plain bool instead of the two records.
        CHECK((known == c.known));
    }
}

TEST_CASE("a list takes no order away before its trading day is over")
{
    Record other = At(1, OrderState::Working);
    other.product = "2317";  // the same number and OID, which this broker gives anew for each product
    CDayOrders orders;
    orders.Take(At(1, OrderState::Working));
    // The first order is missing from this list but stays, since its trading day is not before
    // today. Only the other one is new, hence 1.
    CHECK(orders.TakeWholeDay({other}, today).size() == 1);
    CHECK(orders.GetAll().size() == 2);
    CHECK(orders.TakeWholeDay({other}, today).empty());
    // Now the first order's day is past, so it goes. The other is just as old but stays because it
    // is listed, and a removal does not count as a change.
    CHECK(orders.TakeWholeDay({other}, today + 1).empty());
    REQUIRE(orders.GetAll().size() == 1);
    // The removal moves this order from index 1 to 0, so the lookup works only if the places were
    // built anew.
    CHECK(orders.Find(orders.GetAll().front().key)->product == "2317");
}

TEST_CASE("an order keeps its key when its OID becomes known")
{
    Record numbered = At(1, OrderState::Working);
    numbered.oid.clear();
    CDayOrders orders;
    const CString key = orders.Take(numbered).key;
    CHECK(orders.Take(At(2, OrderState::Working)).key == key);
    // The key by OID comes last in the list. It must lead to the same order, although the order's
    // own key was given before the OID was known.
    CHECK(orders.Find(OrderKeysOf("stocks", At(2, OrderState::Working)).back())->oid == "7");

    // A broker may give two orders the same number.
    Record twin = At(2, OrderState::Working);
    // The shared number leads to the known order, but both OIDs are known and differ, so FindSame
    // rejects it.
    twin.oid = "8";
    CHECK(orders.Take(twin).key != key);
    CHECK(orders.GetAll().size() == 2);
}

TEST_CASE("an order whose answer leaves out the session is the one that the broker lists")
{
    const auto answered = [](cstr cid) {
        Ts::CResultTfxOrder answer;
        answer.OrderNo = "A0001";
        answer.OID = "7";
        NyTP_ORDER_ROW sent{{.tradeType = NyT_TT::Futures, .product = "TXFC5", .tradeDate = today, .cid = cid}};
        sent.account.accountId = "futures";
        return *ToRecord(answer, sent, OrderAction::New);
    };
    // Lists give the session but no CID, the reverse of the answers.
    const auto listed = [&](int session) {
        Record order = answered("");
        order.session = session;
        return order;
    };
    CDayOrders orders;
    // The list matches the answer because one side lacks the session and the other the CID. The
    // repeated answer then matches by its CID, so one order remains.
    orders.Take(answered("evening"));
    orders.TakeWholeDay({listed(1)}, today);
    orders.Take(answered("evening"));
    CHECK(orders.GetAll().size() == 1);

    // The broker may give the numbers again in the next session.
    const CString key = orders.Take(answered("day")).key;
    // The first listed record finds the evening order unchanged. The second cannot match that one,
    // whose session is 1, so it gives session 0 to the day order, the only change.
    CHECK(orders.TakeWholeDay({listed(1), listed(0)}, today).size() == 1);
    CHECK(orders.GetAll().size() == 2);
    CHECK(orders.Find(key)->session == 0);
}

TEST_CASE("refused orders without any number are told apart")
{
    Record refused = At(1, OrderState::Refused), other = refused;
    refused.orderNo = refused.oid = other.orderNo = other.oid = "";
    other.product = "2317";
    CDayOrders orders;
    // With neither numbers nor a CID, the product and the moment of creation form the key. The
    // second round checks that the same list finds both orders again instead of adding them.
    for (int lists = 0; lists < 2; ++lists)
        orders.TakeWholeDay({refused, other}, today);
    CHECK(orders.GetAll().size() == 2);
}

TEST_CASE("a fill stays the same fill when the broker numbers it in some of his records only")
{
    Record numbered = At(2, OrderState::PartlyFilled, 1000), more = At(3, OrderState::PartlyFilled, 1000);
    numbered.details.back().matchId = "0001";
    more.details.push_back(more.details.back());
    // The filled total is compared with the known 1,000 first, so this longer history replaces the
    // old one, and its first fill takes over the number "0001".
    more.qtyMatched = 2000;
    CDayOrders orders;
    const CString first = FillsOf(orders.Take(numbered)).at(0).key;
    const std::vector<NyTP_QUERYMATCH_RECORD> fills = FillsOf(orders.Take(more));
    REQUIRE(fills.size() == 2);
    CHECK(fills[0].key == first);
    CHECK(fills[1].key != first);

    // Some lists tell of the fills only, without the order's other steps.
    Record onlyFills = more;
    onlyFills.qtyMatched = 3000;
    onlyFills.details.clear();
    for (const char* number : {"0001", "0002", "0003"})
        onlyFills.details.push_back({.action = DetailAction::Fill, .quantity = 1000, .matchId = number});
    // The first fill keeps its number. The second was known without one, so "0002" is dropped and
    // its key stays; the third is new and keeps "0003".
    CHECK(FillsOf(orders.Take(onlyFills)).at(0).key == first);
    CHECK(FillsOf(orders.GetAll().front()).at(1).key == fills[1].key);
}
