/*
 * Checks the rules by which order records are matched, split into fills and given a stage. Each
 * case builds its records in memory and needs nothing from the others.
 */
#include "protocol/broker/OrderRecords.h"

#include <doctest/doctest.h>

TEST_CASE("a number or OID that a broker uses again stands for another order")
{
    const NyTP_ORDER_TERMS order{.product = "TXFC5", .tradeDate = 20250303, .orderNo = "A0001", .oid = "7"};
    // One common key is enough, as the two records may know different identifiers.
    const auto isSame = [&](cstr accountId, const NyTP_ORDER_TERMS& other) {
        const std::vector<CString> keys = OrderKeysOf("first", order);
        return std::ranges::any_of(OrderKeysOf(accountId, other),
                                   [&](cstr key) { return std::ranges::count(keys, key); });
    };
    const auto with = [&](auto member, auto value) {
        NyTP_ORDER_TERMS other = order;
        other.*member = value;
        return other;
    };
    using Terms = NyTP_ORDER_TERMS;
    CHECK(isSame("first", order));
    // Without the order number, the key made from OID 7 still matches.
    CHECK(isSame("first", with(&Terms::orderNo, "")));
    CHECK(isSame("first", with(&Terms::oid, "")));
    CHECK(!isSame("second", order));
    CHECK(!isSame("first", with(&Terms::product, "MXFC5")));
    CHECK(!isSame("first", with(&Terms::tradeDate, 20250304)));
    CHECK(!isSame("first", with(&Terms::session, 1)));
    // Number and OID are swapped here, so only the "#" before an OID keeps the keys apart.
    CHECK(!isSame("first", {.product = "TXFC5", .tradeDate = 20250303, .orderNo = "7", .oid = "A0001"}));
    CHECK(OrderKeysOf("first", {}).empty());
}

TEST_CASE("fills without numbers count each, although they are alike")
{
    NyTP_QUERYORDER_RECORD order;
    // Three equal fills, of which only the last then gets a number. Their keys end in "_#0", "_#1"
    // and "_0003".
    order.details.resize(3, {.action = DetailAction::Fill, .quantity = 1000, .price = 100});
    order.details.back().matchId = "0003";
    std::set<CString> keys;
    for (const NyTP_QUERYMATCH_RECORD& fill : FillsOf(order))
        keys.insert(fill.key);
    CHECK(keys.size() == 3);
}

TEST_CASE("what a broker's state of an order means")
{
    // Mostly the edges of the ranges: 90 is still Open, 91 is Refused, and 97 to 99 are Done
    // between two refused ranges.
    constexpr std::pair<int, OrderStage> states[] = {
        {0, OrderStage::Open},  {30, OrderStage::Open},    {60, OrderStage::Done},
        {90, OrderStage::Open}, {91, OrderStage::Refused}, {96, OrderStage::Refused},
        {97, OrderStage::Done}, {99, OrderStage::Done},    {100, OrderStage::Refused}};
    for (const auto& [state, stage] : states) {
        INFO(state);
        CHECK(StageOf(state) == stage);
    }
    NyTP_QUERYORDER_RECORD order;
    order.qtyOrdered = 2000;
    order.qtyCancelled = 1000;
    // The state is still Received, so the quantities decide: 0 + 1000 is less than 2000. With 1000
    // filled as well, nothing is left and the order is Done.
    CHECK(StageOf(order) == OrderStage::Open);
    order.qtyMatched = 1000;
    CHECK(StageOf(order) == OrderStage::Done);
}
