// The rows that tell about positions in futures and options.
#include "simulator/pages/Books.h"

namespace Pages {

using namespace Broker;

namespace {

// Attribute writes an enum as its number, so the page receives 0 for a row that comes from a fill
// and 1 for one from a final settlement.
enum class OffsetType { ByTrade = 0, ByExpiry = 1 };

// The trade type is a parameter because the contract alone does not tell whether the row is about
// a single leg or a pair.
Attributes ContractAttributes(const Product& contract, Side side, TradeType type)
{
    return {{"ProductType", ProductTypeOf(type)}, {"CommID", contract.code}, {"CommName", contract.name},
            {"CommLongName", contract.name},      {"BS", SideText(side)},    {"Currency", "TWD"}};
}

// The quantity goes out as Qty and again in the column of its side: a short position of 3 gives
// Qty 3, BQty 0 and SQty 3.
Attributes PositionAttributes(const Books& books, const OpenInterest& position, TradeType type)
{
    const bool isLong = position.side == Side::Buy;
    const double average = FromPrice(position.averagePrice), price = FromPrice(position.price);
    return ContractAttributes(position.product, position.side, type)
           + Attributes{{"TDate", books.statement.tradeDate},
                        {"Qty", position.quantity},
                        {"BQty", isLong ? position.quantity : 0},
                        {"SQty", isLong ? 0 : position.quantity},
                        {"AvgPrice", average},
                        {"AvgCost", average},
                        {"Cost", position.cost},
                        {"RefPrice", price},
                        {"RealPrice", price},
                        {"CurPrice", price},
                        {"MPrice1", price},
                        {"Gain", position.gain},
                        {"Deposit", position.margin},
                        {"Deposit1", position.margin}};
}

// Wraps the position without a second leg, so the row gets the trade type of a position held
// alone. For a pair, pass the type to the other overload.
Attributes PositionAttributes(const Books& books, const OpenInterest& position)
{
    return PositionAttributes(books, position, ListedInterest{position}.GetTradeType());
}

Attributes SecondLegAttributes(const OpenInterest& leg)
{
    return {{"CommID2", leg.product.code},
            {"CommName2", leg.product.name},
            {"CommLongName2", leg.product.name},
            {"BS2", SideText(leg.side)},
            {"Qty2", leg.quantity},
            {"AvgPrice2", FromPrice(leg.averagePrice)},
            {"Cost2", leg.cost},
            {"RefPrice2", FromPrice(leg.price)},
            {"MPrice2", FromPrice(leg.price)},
            {"Gain2", leg.gain},
            {"Deposit2", leg.margin},
            {"Price2", FromPrice(leg.newestOpening.price)},
            {"OrderNo2", leg.newestOpening.orderNo}};
}

// Turnover: the day's orders in a contract, by side.
struct Turnover {
    // A side without orders has no entry. Callers read with operator[], which then adds a 0, so
    // their Turnover cannot be const.
    std::map<Side, Quantity> ordered, filled;
};

// Goes through all orders on each call, and the row functions call it once for each position. Each
// leg of a pair counts towards its own contract and side.
Turnover TurnoverOf(const Books& books, const Product& contract)
{
    Turnover turnover;
    for (const Order& order : books.orders) {
        for (const Leg& leg : order.Legs()) {
            if (leg.product.code != contract.code)
                continue;
            // Counts what was filled plus what still rests: with 2 filled and 3 resting, ordered
            // grows by 5 and filled by 2.
            turnover.ordered[leg.side] += order.filled + order.Rest();
            turnover.filled[leg.side] += order.filled;
        }
    }
    return turnover;
}

// A row about a closed position. RefPrice is the average price at which it was opened; the subrows are the fills that
// opened it.
CString ClosedPositionRow(const Leg& leg, const Closing& closing, Price price, Attributes more)
{
    // The leg is the closing one, so the fills that opened the position have the opposite side.
    // OrgFee and OrgTax are those of the opening; the closing's own come in `more`.
    CString subrows;
    for (const Opening& opening : closing.openings) {
        subrows += Element("Subrow", {{"OrgTDate", opening.tradeDate},
                                      {"OrgTransNo", FillNumber(opening.step)},
                                      {"OrgOrderNo", opening.orderNo},
                                      {"OrgQty", opening.quantity},
                                      {"OrgPrice", FromPrice(opening.price)},
                                      {"OrgCID", opening.cid},
                                      {"OrgSource", opening.source},
                                      {"OrgBS", SideText(Opposite(leg.side))},
                                      {"OrgCurrency", "TWD"},
                                      {"OrgFee", opening.fee},
                                      {"OrgTax", opening.tax}});
    }
    // Works the average opening price back from the cost: 8,000,000 for 2 contracts with a
    // multiplier of 200 is spread over 400, which makes 20,000 before scaling. The quantity must
    // not be 0 here.
    const Price openedAt = Portion(closing.cost, priceScale, closing.quantity * leg.product.multiplier);
    // Looks at this leg's product alone, so a leg closed by a combination or spread order still
    // appears as a plain option or future.
    const TradeType type = leg.product.IsOption() ? TradeType::Option : TradeType::Future;
    return Row(ContractAttributes(leg.product, leg.side, type) + std::move(more)
                   + Attributes{{"Qty", closing.quantity},
                                {"AvgPrice", FromPrice(price)},
                                {"RefPrice", FromPrice(openedAt)},
                                {"Gain", closing.gain},
                                {"OffsetGain", closing.gain}},
               Element("Detail", {}, subrows));
}

}  // namespace

// A row for each contract and side that is held alone, and for each pair that one order has opened. It names the newest
// fill that added to the contract.
CString PositionRows(const Books& books)
{
    CString rows;
    for (const ListedInterest& listed : books.statement.listedInterest) {
        const OpenInterest& position = listed.first;
        const Opening& newest = position.newestOpening;
        Turnover today = TurnoverOf(books, position.product);
        // Takes the type from the listed interest, since the shorter overload would see just the
        // first leg of a pair. A position held alone adds an empty list, so its row has no
        // attributes of a second leg.
        rows += Row(PositionAttributes(books, position, listed.GetTradeType())
                    + (listed.HasTwoLegs() ? SecondLegAttributes(listed.second) : Attributes())
                    + Attributes{{"BMQty", today.filled[Side::Buy]},
                                 {"SMQty", today.filled[Side::Sell]},
                                 {"Offset", Offset::Open},
                                 {"PreTDate", newest.tradeDate},
                                 {"Price", FromPrice(newest.price)},
                                 {"OrderNo", newest.orderNo},
                                 {"CID", newest.cid},
                                 {"Source", newest.source}});
    }
    return rows;
}

CString CarriedPositionRows(const Books& books)
{
    CString rows;
    for (const OpenInterest& position : books.statement.carriedInterest)
        rows += Row(PositionAttributes(books, position) + Attributes{{"SortKey", position.product.code}});
    return rows;
}

// Reads openInterest instead of listedInterest, so no row has a second leg. A short position with
// 4 from yesterday gives QtyPreB 0 and QtyPreS 4.
CString PositionSumRows(const Books& books)
{
    CString rows;
    for (const OpenInterest& position : books.statement.openInterest) {
        const bool isLong = position.side == Side::Buy;
        // The turnover belongs to the contract, not to the side held. If a contract is held on
        // both sides, both rows repeat the same four numbers.
        Turnover today = TurnoverOf(books, position.product);
        rows += Row(PositionAttributes(books, position)
                    + Attributes{{"QtyPreB", isLong ? position.yesterday : 0},
                                 {"QtyPreS", isLong ? 0 : position.yesterday},
                                 {"QtyOrderB", today.ordered[Side::Buy]},
                                 {"QtyOrderS", today.ordered[Side::Sell]},
                                 {"QtyMatchB", today.filled[Side::Buy]},
                                 {"QtyMatchS", today.filled[Side::Sell]}});
    }
    return rows;
}

// Writes the closings by fills first and those by expiry after them, so the rows are not in order
// of time across the two groups.
CString ClosedPositionRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t index) {
        // The same i picks the leg, its closing and its price, so these three must keep the same
        // order.
        for (std::size_t i = 0; i < order.Legs().size(); ++i) {
            // A leg that closed nothing gets no row. This also keeps a quantity of 0 away from the
            // calculation of the opening price.
            if (fill.closings[i].quantity == 0)
                continue;
            // Writes the fee and the tax of the whole fill into the row of its first leg; the second has 0.
            rows += ClosedPositionRow(order.legs[i], fill.closings[i], fill.legPrices[i],
                                      {{"OffsetType", OffsetType::ByTrade},
                                       {"TDate", order.tradeDate},
                                       {"MatchTime", MomentText(fill.when)},
                                       {"Fee", i == 0 ? fill.fee : 0},
                                       {"Tax", i == 0 ? fill.tax : 0},
                                       {"OID", IdText(order.number)},
                                       {"OrderNo", order.OrderNo()},
                                       {"TransNo", FillNumber(index)},
                                       {"CID", order.request.cid},
                                       {"Source", order.request.source},
                                       {"Offset", order.request.offset}});
        }
    });
    for (const FinalSettlement& settled : books.statement.finalSettlements) {
        // The last trading date decides whether the row falls in the range, both ends included,
        // and is also its TDate.
        const int date = settled.leg.product.lastTradingDate;
        if (date < books.firstDate || date > books.lastDate)
            continue;
        // No order closed this position, so the row lacks the order and fill numbers, CID, Source
        // and Offset. The settlement price goes out both as BillPrice and as AvgPrice.
        rows += ClosedPositionRow(settled.leg, settled.closing, settled.price,
                                  {{"OffsetType", OffsetType::ByExpiry},
                                   {"TDate", date},
                                   {"MatchTime", MomentText(settled.when)},
                                   {"BillPrice", FromPrice(settled.price)},
                                   {"Fee", settled.fee},
                                   {"Tax", settled.tax}});
    }
    return rows;
}

CString CoveredCallRows(const Books& books)
{
    // The shares and the calls are in different accounts, so the securities statement is fetched
    // here and matched with the one in the books.
    const Statement securities = books.visit.broker.StatementOf(books.visit.Account(AccountKind::Securities));
    CString rows;
    for (const CoveredCall& covered : CoveredCallsOf(securities, books.statement)) {
        rows += Row({{"StockID", covered.fund.code},
                     {"StockName", covered.fund.name},
                     {"Qty", covered.shares},
                     {"CommID", covered.call.code},
                     {"SellCall", covered.contracts},
                     {"Cost", covered.cost}});
    }
    return rows;
}

// Returns no rows: this broker makes no margin calls.
CString MarginRows(const Books& books)
{
    // Gives a row for each line of the table, whatever the account holds. TXO stands there twice,
    // so CommID does not identify a row and CommName must tell the two apart.
    const Tariff& tariff = books.visit.broker.GetTariff();
    const std::tuple<const char*, const char*, Money> margins[] = {{"TXF", "台指期", tariff.marginFuture},
                                                                   {"MXF", "小台指", tariff.marginMini},
                                                                   {"TXO", "台指選擇權 A 值", tariff.marginOptionA},
                                                                   {"TXO", "台指選擇權 B 值", tariff.marginOptionB}};
    CString rows;
    for (const auto& [code, name, margin] : margins)
        rows += Row({{"CommID", code}, {"CommName", name}, {"Deposit", margin}, {"KeepDeposit", 0}});
    return rows;
}

}  // namespace Pages
