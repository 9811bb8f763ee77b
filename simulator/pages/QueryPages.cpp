// The pages that tell about an account. It is the first value of the row, unless a page says otherwise.
#include "simulator/pages/Markup.h"
#include "simulator/pages/Pages.h"

#include <ranges>

namespace Pages {
namespace {

using namespace Broker;
using Orders = std::vector<Order>;

// One account at one moment: its orders of the day, or of a range of days, and what it holds.
struct Books {
    const Visit& visit;
    CValues row;
    std::string account;
    Orders orders;
    Statement statement;
};

using Rows = CString (*)(const Books&);

void ForEachFill(const Orders& orders, const std::function<void(const Order&, const OrderStep&, std::size_t)>& use)
{
    for (const Order& order : orders) {
        for (std::size_t i = 0; i < order.steps.size(); ++i) {
            if (order.steps[i].action == Action::Fill)
                use(order, order.steps[i], i);
        }
    }
}

// Orders

CString OrderRow(const Order& order, Attributes update)
{
    return Row(OrderAttributes(order) + std::move(update)
                   + Attributes{{"Code", order.code}, {"CodeMsg", order.codeText}},
               OrderDetails(order));
}

CString OrderRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders)
        rows += OrderRow(order, {{"UpdateTime", MomentText(order.steps.back().when)}});
    return rows;
}

// Here the moment of the last change stands in two attributes.
CString FuturesOrderRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders) {
        const Moment update = order.steps.back().when;
        rows += OrderRow(order, {{"UpdateDate", update.date}, {"UpdateTime", fmt::format("{:06}", update.time)}});
    }
    return rows;
}

// Fills

CString FillRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep&, std::size_t index) {
        rows += Row(FillAttributes(order, index));
    });
    return rows;
}

CString FillSumRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders) {
        if (order.filled > 0)
            rows += Row(OrderAttributes(order) + Attributes{{"Qty", order.request.quantity}, {"Amount", order.amount}});
    }
    return rows;
}

// F1 to F3: amount, fee and tax.
CString TransactionRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t index) {
        const bool buys = order.request.side == Side::Buy;
        rows += Row(FillAttributes(order, index)
                    + Attributes{{"Qty", fill.quantity},
                                 {"F1", fill.amount},
                                 {"F2", fill.fee},
                                 {"F3", fill.tax},
                                 {"Net", fill.net},
                                 {"BuyAMT", buys ? fill.amount : 0},
                                 {"SellAMT", buys ? 0 : fill.amount},
                                 {"InAmt", std::max<Money>(fill.net, 0)},
                                 {"OutAmt", std::max<Money>(-fill.net, 0)},
                                 {"Benefit", fill.closings[0].gain}});
    });
    return rows;
}

CString ClosedPositionRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t) {
        for (std::size_t i = 0; i < order.Legs().size(); ++i) {
            const Leg& leg = order.legs[i];
            const auto [quantity, gain] = fill.closings[i];
            if (quantity == 0)
                continue;
            // Fee and tax of a fill stand with its first leg.
            rows += Row({{"TDate", order.tradeDate},
                         {"ProductType", int{leg.product.IsOption()}},
                         {"CommID", leg.product.code},
                         {"CommName", leg.product.name},
                         {"BS", SideText(leg.side)},
                         {"Qty", quantity},
                         {"AvgPrice", FromPrice(fill.legPrices[i])},
                         {"Gain", gain},
                         {"OffsetGain", gain},
                         {"Fee", i == 0 ? fill.fee : 0},
                         {"Tax", i == 0 ? fill.tax : 0},
                         {"MatchTime", MomentText(fill.when)},
                         {"OrderNo", order.OrderNo()},
                         {"CID", order.request.cid},
                         {"Currency", "TWD"}});
        }
    });
    return rows;
}

// Holdings

// The client works a balance out from the day's trades. The sixth quantity is what that leaves out:
// shares that went between whole lots and odd ones, and credit trades that did not cancel out.
Quantity AdjustmentOf(const Holding& holding, int group)
{
    const HoldingGroup& own = holding.groups[group];
    const Quantity cancelledOut = std::min(holding.groups[Holding::Margin].bought, holding.groups[Holding::Short].sold);
    Quantity change = group == Holding::Short ? own.sold - own.bought : own.bought - own.sold;
    if (group == Holding::Margin || group == Holding::Short)
        change -= cancelledOut;
    return own.balance - own.yesterday - change;
}

CString HoldingRows(const Books& books)
{
    CString rows;
    for (const Holding& holding : books.statement.holdings) {
        Attributes row{{"AID", books.account},
                       {"TT", TradeType::WholeLots},
                       {"StockID", holding.product.code},
                       {"StockName", holding.product.name},
                       {"Cost", holding.cost},
                       {"RefPrice", FromPrice(holding.price)},
                       {"AMT", holding.value}};
        for (int group = 0; group < Holding::GroupCount; ++group) {
            const HoldingGroup& held = holding.groups[group];
            int info = 0;
            for (const Quantity quantity : {held.yesterday, held.buyOrdered, held.sellOrdered, held.bought, held.sold,
                                            AdjustmentOf(holding, group)})
                row.emplace_back(fmt::format("Qty{}Info{}", group, ++info), quantity);
        }
        rows += Row(row);
    }
    return rows;
}

// A row for each way in which a stock is held: 0 paid in full, 1 on margin, 2 sold short, 16 sold first.
CString StockPositionRows(const Books& books)
{
    CString rows;
    for (const Holding& holding : books.statement.holdings) {
        for (const int group : {Holding::Custody, Holding::Margin, Holding::Short}) {
            const HoldingGroup& held = holding.groups[group];
            const Quantity balance =
                held.balance + (group == Holding::Custody ? holding.groups[Holding::Odd].balance : 0);
            if (balance == 0)
                continue;
            const Quantity quantity = std::abs(balance);
            const Money cost = std::abs(held.cost), value = AmountOf(holding.price, quantity);
            const bool isSold = group == Holding::Short || balance < 0;
            const int type = balance < 0 ? static_cast<int>(Credit::SellFirst) : group;
            const Money loan = group == Holding::Margin ? cost - held.tied : 0,
                        pledge = group == Holding::Short ? held.tied : 0;
            rows += Row({{"TDate", books.statement.tradeDate},
                         {"AID", books.account},
                         {"StockID", holding.product.code},
                         {"StockName", holding.product.name},
                         {"TT", TradeType::WholeLots},
                         {"OT", type},
                         {"Type", type},
                         {"BS", isSold ? "S" : "B"},
                         {"Qty", quantity},
                         {"avgCost", FromPrice(Portion(cost, priceScale, quantity))},
                         {"SCost", cost},
                         {"Price", FromPrice(holding.price)},
                         {"refPrice", FromPrice(holding.price)},
                         {"Amt", value},
                         {"Benefit", isSold ? cost - value : value - cost},
                         {"Cramt", loan},
                         {"CRAmount", loan},
                         {"Gtamt", pledge},
                         {"DBGuarantee", pledge}});
        }
    }
    return rows;
}

// Borrowed for margin purchases, and pledged for short sales. This broker sets no limits on either.
CString CreditRow(const Books& books)
{
    Money loans = 0, pledges = 0;
    for (const Holding& holding : books.statement.holdings) {
        const HoldingGroup& onMargin = holding.groups[Holding::Margin];
        loans += onMargin.cost - onMargin.tied;
        pledges += holding.groups[Holding::Short].tied;
    }
    return Row({{"Info0", loans}, {"Info1", pledges}});
}

// Futures and options

Attributes PositionAttributes(const Books& books, const OpenInterest& position)
{
    const bool isLong = position.side == Side::Buy;
    const double price = FromPrice(position.price);
    return {{"TDate", books.statement.tradeDate},
            {"ProductType", int{position.product.IsOption()}},
            {"CommID", position.product.code},
            {"CommName", position.product.name},
            {"BS", SideText(position.side)},
            {"Qty", position.quantity},
            {"BQty", isLong ? position.quantity : 0},
            {"SQty", isLong ? 0 : position.quantity},
            {"AvgPrice", FromPrice(position.averagePrice)},
            {"AvgCost", FromPrice(position.averagePrice)},
            {"RefPrice", price},
            {"RealPrice", price},
            {"CurPrice", price},
            {"Gain", position.gain},
            {"Deposit", position.margin},
            {"Deposit1", position.margin},
            {"Currency", "TWD"}};
}

CString PositionRows(const Books& books)
{
    CString rows;
    for (const OpenInterest& position : books.statement.openInterest)
        rows += Row(PositionAttributes(books, position));
    return rows;
}

CString PositionSumRows(const Books& books)
{
    CString rows;
    for (const OpenInterest& position : books.statement.openInterest) {
        std::map<Side, Quantity> ordered, filled;
        for (const Order& order : books.orders) {
            for (const Leg& leg : order.Legs()) {
                const bool counts = leg.product.code == position.product.code;
                ordered[leg.side] += counts ? order.filled + order.Rest() : 0;
                filled[leg.side] += counts ? order.filled : 0;
            }
        }
        const bool isLong = position.side == Side::Buy;
        rows += Row(PositionAttributes(books, position)
                    + Attributes{{"QtyPreB", isLong ? position.yesterday : 0},
                                 {"QtyPreS", isLong ? 0 : position.yesterday},
                                 {"QtyOrderB", ordered[Side::Buy]},
                                 {"QtyOrderS", ordered[Side::Sell]},
                                 {"QtyMatchB", filled[Side::Buy]},
                                 {"QtyMatchS", filled[Side::Sell]}});
    }
    return rows;
}

// This broker makes no margin calls, so it names no margin to keep.
CString MarginRows(const Books& books)
{
    const Tariff& tariff = books.visit.broker.GetTariff();
    const std::tuple<const char*, const char*, Money> margins[] = {{"TXF", "台指期", tariff.marginFuture},
                                                                   {"MXF", "小台指", tariff.marginMini},
                                                                   {"TXO", "台指選擇權 A 值", tariff.marginOptionA},
                                                                   {"TXO", "台指選擇權 B 值", tariff.marginOptionB}};
    CString rows;
    for (const auto& [code, name, margin] : margins)
        rows += Row({{"CommID", code}, {"CommName", name}, {"Deposit", margin}});
    return rows;
}

// Money

Attributes DayTotals(const Orders& orders, int tradeDate)
{
    std::map<Side, OrderStep> sums;
    Money gains = 0;
    ForEachFill(orders, [&](const Order& order, const OrderStep& fill, std::size_t) {
        if (order.tradeDate != tradeDate)
            return;
        OrderStep& sum = sums[order.request.side];
        for (const auto figure : {&OrderStep::amount, &OrderStep::fee, &OrderStep::tax, &OrderStep::net})
            sum.*figure += fill.*figure;
        gains += fill.closings[0].gain;
    });
    const OrderStep &bought = sums[Side::Buy], &sold = sums[Side::Sell];
    return {{"BAcc", bought.amount}, {"BFee", bought.fee}, {"BNet", -bought.net}, {"SAcc", sold.amount},
            {"SFee", sold.fee},      {"STax", sold.tax},   {"SNet", sold.net},    {"Gains", gains}};
}

// A row a day that is not settled yet: Net is received, Net2 paid.
CString SettlementRows(const Books& books)
{
    Orders orders = books.visit.broker.PastOrdersOf(books.account);
    orders.insert(orders.end(), books.orders.begin(), books.orders.end());
    CString rows;
    for (const Settlement& day : books.statement.settlements) {
        rows += Row(Attributes{{"Type", 1},
                               {"TDate", day.tradeDate},
                               {"PayDate", day.payDate},
                               {"Net", std::max<Money>(day.net, 0)},
                               {"Net2", std::max<Money>(-day.net, 0)},
                               {"NetPay", day.net}}
                    + DayTotals(orders, day.tradeDate));
    }
    return rows;
}

// With a second value of 1 it gives the day's fills instead.
CString TransferRows(const Books& books)
{
    return books.row.Text(1) == "1" ? TransactionRows(books) : SettlementRows(books);
}

// Pages

Books BooksOf(const Visit& visit, const std::string& account)
{
    if (std::ranges::find(accountTerms, account, &AccountTerms::id)->kind == AccountKind::SubBrokerage)
        throw PageError::NotOffered();
    return {visit, visit.form.OneRow(), account, visit.broker.OrdersOf(account), visit.broker.StatementOf(account)};
}

Books BooksOf(const Visit& visit)
{
    return BooksOf(visit, visit.Account(visit.form["p0"]));
}

// The reset time is the moment at which the trade date ends.
CString Data(const Books& books, cstr rows, Attributes more = {})
{
    constexpr int century = 1'000'000;
    const int time = std::ranges::find(accountTerms, books.account, &AccountTerms::id)->rollOverTime;
    more.emplace_back("ResetTime", fmt::format("{:06}-{:06}", books.statement.tradeDate % century, time));
    return Element("Data", more, rows);
}

template <Rows rows>
std::optional<CString> Today(const Visit& visit)
{
    const Books books = BooksOf(visit);
    return Data(books, rows(books));
}

// The second and third values may name the first and the last trade date.
template <Rows rows>
std::optional<CString> History(const Visit& visit)
{
    Books books = BooksOf(visit);
    const Orders past = visit.broker.PastOrdersOf(books.account);
    books.orders.insert(books.orders.begin(), past.begin(), past.end());
    const int first = books.row.NumberOr(1, 0), last = books.row.NumberOr(2, std::numeric_limits<int>::max());
    std::erase_if(books.orders, [&](const Order& order) { return order.tradeDate < first || order.tradeDate > last; });
    return Data(books, rows(books));
}

template <Rows positionRows>
std::optional<CString> WholeDay(const Visit& visit)
{
    const Books books = BooksOf(visit);
    CString sections;
    int type = 0;
    for (const Rows rows : {OrderRows, FillRows, positionRows})
        sections += Data(books, rows(books), {{"Type", type++}});
    return sections;
}

// Names no account. Its values, where given, narrow the list: emerging stocks, trade date, order number, OID.
std::optional<CString> StockOrders(const Visit& visit)
{
    enum { Emerging, TradeDate, OrderNo, OID };
    Books books = BooksOf(visit, visit.Account(AccountKind::Securities));
    const CValues& row = books.row;
    std::erase_if(books.orders, [&](const Order& order) {
        return row.Text(Emerging) == "1" || row.NumberOr(TradeDate, order.tradeDate) != order.tradeDate
               || row.NumberOr(OID, order.oid) != order.oid
               || (!row.Text(OrderNo).empty() && row.Text(OrderNo) != order.OrderNo());
    });
    return Data(books, OrderRows(books));
}

std::optional<CString> AccountText(const Visit& visit)
{
    const Books books = BooksOf(visit);
    const Statement& money = books.statement;
    return Element("Data", {},
                   fmt::format("{} 現金 {} 圈存 {} 權益 {}", books.account, money.cash, money.reserved, money.equity));
}

}  // namespace

Page FindQueryPage(std::string_view name)
{
    static const std::map<std::string_view, Page> pages = {
        {"eQueryAll", StockOrders},
        {"eQueryHisOrder", History<OrderRows>},
        {"eQueryTrade", WholeDay<HoldingRows>},
        {"eQueryTrade2", WholeDay<HoldingRows>},
        {"eMatch", Today<FillRows>},
        {"eMatchSum", Today<FillSumRows>},
        {"eTrans", History<TransactionRows>},
        {"eRtPosition", Today<HoldingRows>},
        {"eCredit", Today<CreditRow>},
        {"ePositionlist", Today<StockPositionRows>},
        {"ePositionList", Today<StockPositionRows>},
        {"eUnGains", Today<StockPositionRows>},
        {"eGainlist", Today<StockPositionRows>},
        {"eTransMoney", Today<TransferRows>},
        {"ePayMoney", Today<SettlementRows>},
        {"eQueryAccountHtm", AccountText},
        {"efQueryAll", Today<FuturesOrderRows>},
        {"efQueryHisOrder", History<OrderRows>},
        {"efQueryTrade", WholeDay<PositionRows>},
        {"efMatch", Today<FillRows>},
        {"efHisMatch", History<FillRows>},
        {"efClosedPosition", History<ClosedPositionRows>},
        {"efPosition", Today<PositionRows>},
        {"efPositionSum", Today<PositionSumRows>},
        {"efQueryMargin", Today<MarginRows>},
    };
    return pages.contains(name) ? pages.at(name) : nullptr;
}

}  // namespace Pages
