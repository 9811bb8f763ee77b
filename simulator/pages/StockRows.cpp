// The rows that tell about the shares and the money of a securities account. This broker charges no interest.
#include "simulator/pages/Books.h"

namespace Pages {

using namespace Broker;

namespace {

// StockPosition: the shares of a stock that are paid in full, bought on margin or sold short.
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
    // proceeds of a short sale, which the broker keeps
    Money Proceeds() const { return type == Holding::Short ? cost : 0; }

    // Collateral returns what the broker holds as security, Debt what the customer owes him.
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

// `part` in percent of `whole`; empty when `whole` is 0.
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

// The tax that would be due if the position were closed now.
Money ClosingTax(const Books& books, const StockPosition& position)
{
    const Leg closing{position.holding.product, position.IsSold() ? Side::Buy : Side::Sell};
    return books.visit.broker.GetTariff().Tax(closing, position.holding.price, position.quantity, 0);
}

// AdjustmentOf returns the part of a balance that the client cannot work out from the day's trades. It has two causes:
// shares that moved between whole lots and odd ones, and a margin purchase and a short sale on the same day, which the
// client sets off against each other, but the broker does not.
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

// Attributes of a trade on credit: the money lent or paid back, and the deposit taken or returned.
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

// The customer's gain, after charges, if he closed the position now. Price is the position's average price.
Attributes NetGainAttributes(const Books& books, const StockPosition& position)
{
    const Product& product = position.holding.product;
    const Money value = position.Value(), gain = position.IsSold() ? position.cost - value : value - position.cost;
    const Money net =
        gain - books.visit.broker.GetTariff().Fee(product, value, position.quantity) - ClosingTax(books, position);
    return {{"OT", position.type},
            {"Market", product.kind == ProductKind::EmergingStock ? "EMG" : "S"},
            {"Price", position.AveragePrice()},
            {"Cost", position.cost},
            {"MarketPrice", FromPrice(position.holding.price)},
            {"MarketValue", value},
            {"PositionNet", gain},
            {"Net", net},
            {"Ratio", Percent(net, position.cost)},
            {"StockType", product.kind}};
}

// Attributes of a quota: the whole, the part in use, and the rest. This broker's only limit is the customer's money, so
// the rest is what he can still pay for.
Attributes QuotaAttributes(const char* whole, cstr prefix, Money used, Money left)
{
    return {{whole, used + left}, {prefix + "UsedQuota", used}, {prefix + "RemainQuota", left}};
}

Money FreeCashOf(const Books& books)
{
    return std::max<Money>(books.statement.cash - books.statement.reserved, 0);
}

struct QuotedStock {
    Product product;
    MarketView quote;

    bool IsHalted() const { return quote.phase == Phase::Halted; }
    const char* Warning() const { return IsHalted() ? "暫停交易" : product.AllowsCredit() ? "" : "不得信用交易"; }
};

// Returns the stock that the request asks about, or all stocks that the account holds if it names none.
std::vector<QuotedStock> StocksAskedFor(const Books& books)
{
    std::vector<std::string> codes{books.row.Text(1)};
    if (codes[0].empty()) {
        codes.clear();
        for (const Holding& holding : books.statement.holdings)
            codes.push_back(holding.product.code);
    }
    const auto frozen = books.visit.broker.Freeze();
    const IExchange& exchange = books.visit.broker.Exchange();
    std::vector<QuotedStock> stocks;
    for (const std::string& code : codes) {
        const auto product = exchange.FindProduct(code);
        const auto quote = exchange.QuoteOf(code);
        if (product && quote && product->IsSecurity())
            stocks.push_back({*product, *quote});
    }
    return stocks.empty() && !books.row.Text(1).empty() ? throw PageError::Of(Refusal::UnknownProduct) : stocks;
}

Attributes WarningAttributes(const QuotedStock& stock)
{
    return {{"StockID", stock.product.code},
            {"StockName", stock.product.name},
            {"Stop1", stock.IsHalted() || !stock.product.AllowsCredit()},
            {"Stop2", stock.IsHalted() || !stock.product.AllowsCredit()},
            {"Reason", stock.Warning()}};
}

}  // namespace

CString HoldingRows(const Books& books)
{
    CString rows;
    for (const Holding& holding : books.statement.holdings) {
        const HoldingGroup &onMargin = holding.groups[Holding::Margin], &soldShort = holding.groups[Holding::Short];
        Attributes row{{"AID", books.account},
                       {"TT", TradeTypeText(holding.product)},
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

// The sums of money borrowed for margin purchases, and deposited for short sales. This broker limits neither.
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

// The ratio of collateral to debt, of each position and of the whole account.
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

// A row for each position. Fee and tax are what closing it now would cost; the gain does not include them. If the
// request's second value is 0, the rows have the net gain instead.
CString UnrealisedGainRows(const Books& books)
{
    const Tariff& tariff = books.visit.broker.GetTariff();
    CString rows;
    for (const StockPosition& position : StockPositionsOf(books)) {
        if (books.row.Text(1) == "0") {
            rows += Row(Identity(books, position) + NetGainAttributes(books, position));
            continue;
        }
        const Money value = position.Value();
        const auto noted = books.statement.notedCosts.find(position.holding.product.code);
        rows += Row(
            Identity(books, position)
            + Attributes{{"TT", TradeTypeText(position.holding.product)},
                         {"ModifyCost",
                          noted != books.statement.notedCosts.end() ? fmt::to_string(FromPrice(noted->second)) : ""},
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

// A row for each fill of the day. F1 to F3: amount, fee and tax.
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
                                 {"Action", fill.action},
                                 {"TTime", TimeText(fill.when.time)},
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

// A row for each day that is not settled yet. Net is received, Net2 paid; T counts the trading days since the trades.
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

// A row for each fill that closed a position. Bcost and Scost are what the shares were bought and sold for. The gain is
// after charges.
CString RealisedGainRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t index) {
        const Closing& closing = fill.closings[0];
        if (closing.quantity == 0)
            return;
        const Money value = AmountOf(fill.price, closing.quantity);
        const bool sells = order.request.side == Side::Sell;
        rows += Row(
            FillAttributes(order, index)
            + Attributes{{"Qty", closing.quantity},
                         {"Bcost", sells ? closing.cost : value},
                         {"Scost", sells ? value : closing.cost},
                         {"Benefit", closing.gain - Portion(fill.fee + fill.tax, closing.quantity, fill.quantity)}});
    });
    return rows;
}

// The quotas for the day's purchases, for margin loans and for short sales, in this order.
CString QuotaRow(const Books& books)
{
    Money spent = books.statement.reserved, loans = 0, soldShort = 0;
    ForEachFill(books.orders,
                [&](const Order&, const OrderStep& fill, std::size_t) { spent -= std::min<Money>(fill.net, 0); });
    for (const StockPosition& position : StockPositionsOf(books)) {
        loans += position.Loan();
        soldShort += position.Proceeds();
    }
    constexpr Rate whole = 100 * ratePerPercent;
    const Money free = FreeCashOf(books);
    const auto frozen = books.visit.broker.Freeze();
    return Row(QuotaAttributes("DayQuota", "", spent, free)
               + QuotaAttributes("OT1TradeQuota", "OT1", loans,
                                 Portion(free, whole - ownShareOfMarginPurchase, ownShareOfMarginPurchase))
               + QuotaAttributes("OT2TradeQuota", "OT2", soldShort, Portion(free, whole, depositOfShortSale))
               + Attributes{{"AID", books.account}, {"DataTime", MomentText(books.visit.broker.Exchange().Now())}});
}

// A row for each stock with what can be bought and sold on credit. Attributes that end in 1 are for margin purchases,
// in 2 for short sales: the lots that the free cash covers, and the percentage lent or pledged.
CString StockQuotaRows(const Books& books)
{
    CString rows;
    for (const QuotedStock& stock : StocksAskedFor(books)) {
        const Money lot = AmountOf(stock.quote.LastOrReference(), stock.product.lotSize);
        const auto lots = [&](Rate own) {
            return *stock.Warning() ? 0 : FreeCashOf(books) / std::max<Money>(AtRate(lot, own), 1);
        };
        rows += Row(WarningAttributes(stock)
                    + Attributes{{"TDate", books.statement.tradeDate},
                                 {"Qty1", lots(ownShareOfMarginPurchase)},
                                 {"Qcurrent1", lots(ownShareOfMarginPurchase)},
                                 {"Marge1", 100 - ownShareOfMarginPurchase / ratePerPercent},
                                 {"Qty2", lots(depositOfShortSale)},
                                 {"Qcurrent2", lots(depositOfShortSale)},
                                 {"Marge2", depositOfShortSale / ratePerPercent},
                                 {"DateTrade", stock.product.AllowsCredit()}});
    }
    return rows;
}

CString WarningRows(const Books& books)
{
    CString rows;
    for (const QuotedStock& stock : StocksAskedFor(books))
        rows += *stock.Warning() ? Row(WarningAttributes(stock)) : CString();
    return rows;
}

CString WarningGroupRows(const Books& books)
{
    std::map<std::string_view, std::vector<CString>> codesByWarning;
    for (const QuotedStock& stock : StocksAskedFor(books)) {
        if (*stock.Warning())
            codesByWarning[stock.Warning()].push_back(stock.product.code);
    }
    CString rows;
    for (const auto& [warning, codes] : codesByWarning)
        rows += Row({{"Reason", warning}, {"StockID", Join(codes, ",")}});
    return rows;
}

}  // namespace Pages
