// The rows that tell about the shares and the money of a securities account. This broker charges no interest.
#include "simulator/pages/Books.h"

namespace Pages {

using namespace Broker;

namespace {

// One of the ways in which a stock is held.
struct StockPosition {
    const Holding& holding;
    int type = 0;  // 0 paid in full, 1 on margin, 2 sold short, 16 sold first
    Quantity quantity = 0, yesterday = 0, tradedToday = 0;
    Money cost = 0, tied = 0;

    bool IsSold() const { return type == Holding::Short || type == Credit::SellFirst; }
    Money Value() const { return AmountOf(holding.price, quantity); }
    double AveragePrice() const { return FromPrice(Portion(cost, priceScale, quantity)); }
    Money Loan() const { return type == Holding::Margin ? holding.Loan() : 0; }
    Money Pledge() const { return type == Holding::Short ? holding.Pledge() : 0; }
    Money Proceeds() const { return type == Holding::Short ? cost : 0; }  // of a short sale: the broker keeps them

    // What the broker holds, and what it is owed.
    Money Collateral() const { return type == Holding::Margin ? Value() : Pledge() + Proceeds(); }
    Money Debt() const { return type == Holding::Short ? Value() : Loan(); }
};

std::vector<StockPosition> StockPositionsOf(const Books& books)
{
    std::vector<StockPosition> positions;
    for (const Holding& holding : books.statement.holdings) {
        for (const int group : {Holding::Custody, Holding::Margin, Holding::Short}) {
            const HoldingGroup &held = holding.groups[group],
                               odd = group == Holding::Custody ? holding.groups[Holding::Odd] : HoldingGroup();
            const Quantity balance = held.balance + odd.balance;
            if (balance == 0)
                continue;
            const bool isSold = group == Holding::Short || balance < 0;
            positions.push_back({holding, balance < 0 ? int{Credit::SellFirst} : group, std::abs(balance),
                                 held.yesterday + odd.yesterday,
                                 isSold ? held.sold + odd.sold : held.bought + odd.bought, std::abs(held.cost),
                                 held.tied});
        }
    }
    return positions;
}

// Empty when there is no whole.
CString Percent(Money part, Money whole)
{
    return whole != 0 ? fmt::format("{:.2f}", 100.0 * static_cast<double>(part) / static_cast<double>(whole)) : "";
}

Attributes Identity(const Books& books, const StockPosition& position)
{
    return {{"TDate", books.statement.tradeDate},
            {"AID", books.account},
            {"StockID", position.holding.product.code},
            {"StockName", position.holding.product.name},
            {"Type", position.type},
            {"Qty", position.quantity}};
}

// Due if the position were closed now.
Money ClosingTax(const Books& books, const StockPosition& position)
{
    const Leg closing{position.holding.product, position.IsSold() ? Side::Buy : Side::Sell};
    return books.visit.broker.GetTariff().Tax(closing, position.holding.price, position.quantity, 0);
}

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

// Of a credit trade: what is borrowed or paid back, pledged or released.
Attributes CreditAttributes(const Order& order, const OrderStep& fill)
{
    const Leg& leg = order.legs[0];
    const Closing& closing = fill.closings[0];
    const Money own = std::abs(fill.net + fill.fee + fill.tax - closing.gain);
    const bool isCredit = leg.book == Book::Credit, isOnMargin = (leg.side == Side::Buy) != leg.mayClose;
    const Money cost = leg.mayClose ? closing.cost : fill.amount;
    return {{"CRDBAmount", isCredit ? cost - (isOnMargin ? own : 0) : 0},
            {"DBGuarantee", isCredit && !isOnMargin ? own : 0},
            {"DBFee", 0},
            {"Interest", 0}};
}

}  // namespace

CString HoldingRows(const Books& books)
{
    CString rows;
    for (const Holding& holding : books.statement.holdings) {
        const HoldingGroup &onMargin = holding.groups[Holding::Margin], &soldShort = holding.groups[Holding::Short];
        Attributes row{{"AID", books.account},
                       {"TT", TradeType::WholeLots},
                       {"StockID", holding.product.code},
                       {"StockName", holding.product.name},
                       {"Cost", holding.cost},
                       {"RefPrice", FromPrice(holding.price)},
                       {"AMT", holding.value},
                       {"CRAmount", onMargin.cost - onMargin.tied},
                       {"DBAmount", soldShort.cost},
                       {"DBGuarantee", soldShort.tied},
                       {"CRSellOut", onMargin.sold},
                       {"DBSellOut", soldShort.sold}};
        for (const char* none :
             {"Restricted", "Remit", "Payment", "CRRedeem", "DBRedeem", "CRSecurityAmt", "CRInt", "DBInt", "Fee"})
            row.emplace_back(none, 0);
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

// Borrowed for margin purchases, and pledged for short sales. This broker sets no limits on either.
CString CreditRow(const Books& books)
{
    Money loans = 0, pledges = 0;
    for (const StockPosition& position : StockPositionsOf(books)) {
        loans += position.Loan();
        pledges += position.Pledge();
    }
    return Row({{"Info0", loans}, {"Info1", pledges}});
}

CString PositionListRows(const Books& books)
{
    CString rows;
    for (const StockPosition& position : StockPositionsOf(books)) {
        rows += Row(Identity(books, position)
                    + Attributes{{"Price", position.AveragePrice()},
                                 {"refPrice", FromPrice(position.holding.price)},
                                 {"UnQty", position.quantity},
                                 {"Rent", position.Loan() + position.Proceeds()},
                                 {"UnRent", position.Loan() + position.Proceeds()},
                                 {"Retio", Percent(position.Collateral(), position.Debt())},
                                 {"ExpectTax", ClosingTax(books, position)},
                                 {"DepositValue", position.Pledge()},
                                 {"ExpectInt", 0},
                                 {"MarginInt", 0},
                                 {"AssureInt", 0}});
    }
    return rows;
}

// A ratio sets the collateral against the debt: of one position, and of the whole account.
CString CreditRatioRows(const Books& books)
{
    const std::vector<StockPosition> positions = StockPositionsOf(books);
    Money collateral = 0, debt = 0;
    for (const StockPosition& position : positions) {
        collateral += position.Collateral();
        debt += position.Debt();
    }
    CString rows;
    for (const StockPosition& position : positions) {
        rows += Row(Identity(books, position)
                    + Attributes{{"Price", position.AveragePrice()},
                                 {"MatchQty", position.tradedToday},
                                 {"Ratio", Percent(position.Collateral(), position.Debt())},
                                 {"TotalRatio", Percent(collateral, debt)},
                                 {"CRAmount", position.Loan()},
                                 {"DBAmount", position.Proceeds()},
                                 {"DBGuarantee", position.Pledge()},
                                 {"CRQty", position.type == Holding::Margin ? position.quantity : 0},
                                 {"DBQty", position.type == Holding::Short ? position.quantity : 0}});
    }
    return rows;
}

// Fee and tax are those of closing now; the gain is before them.
CString UnrealisedGainRows(const Books& books)
{
    const Tariff& tariff = books.visit.broker.GetTariff();
    CString rows;
    for (const StockPosition& position : StockPositionsOf(books)) {
        const Money value = position.Value();
        rows += Row(Identity(books, position)
                    + Attributes{{"TT", TradeType::WholeLots},
                                 {"OT", position.type},
                                 {"BS", position.IsSold() ? "S" : "B"},
                                 {"InfoQty", position.yesterday},
                                 {"avgCost", position.AveragePrice()},
                                 {"SCost", position.cost},
                                 {"Bcost", position.tied},
                                 {"Price", FromPrice(position.holding.price)},
                                 {"Amt", value},
                                 {"Benefit", position.IsSold() ? position.cost - value : value - position.cost},
                                 {"Fee", tariff.Fee(position.holding.product, value, position.quantity)},
                                 {"Tax", ClosingTax(books, position)},
                                 {"Cramt", position.Loan()},
                                 {"Crrate", Percent(position.Loan(), position.cost)},
                                 {"CRSelfAmt", position.type == Holding::Margin ? position.tied : 0},
                                 {"Dnamt", position.Proceeds()},
                                 {"Gtamt", position.Pledge()},
                                 {"Mrate", Percent(position.Collateral(), position.Debt())},
                                 {"Dnint", 0},
                                 {"Gtint", 0}});
    }
    return rows;
}

// F1 to F3: amount, fee and tax.
CString TransactionRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t index) {
        const bool buys = order.request.side == Side::Buy;
        const int payDate = books.visit.broker.PayDateOf(order.tradeDate);
        rows += Row(FillAttributes(order, index) + CreditAttributes(order, fill)
                    + Attributes{{"Qty", fill.quantity},
                                 {"F1", fill.amount},
                                 {"F2", fill.fee},
                                 {"F3", fill.tax},
                                 {"Net", fill.net},
                                 {"BuyAMT", buys ? fill.amount : 0},
                                 {"SellAMT", buys ? 0 : fill.amount},
                                 {"InAmt", std::max<Money>(fill.net, 0)},
                                 {"OutAmt", std::max<Money>(-fill.net, 0)},
                                 {"PayDate", payDate},
                                 {"TakeDate", payDate},
                                 {"Cost", fill.closings[0].cost},
                                 {"Benefit", fill.closings[0].gain}});
    });
    return rows;
}

// A row a day that is not settled yet: Net is received, Net2 paid; T counts the trading days since.
CString SettlementRows(const Books& books)
{
    CString rows;
    for (const Settlement& day : books.statement.settlements) {
        rows += Row(Attributes{{"Type", 1},
                               {"T", day.age},
                               {"TDate", day.tradeDate},
                               {"PayDate", day.payDate},
                               {"Net", std::max<Money>(day.net, 0)},
                               {"Net2", std::max<Money>(-day.net, 0)},
                               {"NetPay", day.net},
                               {"TakeDate", day.payDate}}
                    + DayTotals(books.orders, day.tradeDate));
    }
    return rows;
}

}  // namespace Pages
