// The rows that tell about a sub-brokerage account. Each stock is paid in its own currency.
#include "simulator/pages/Books.h"

namespace Pages {

using namespace Broker;

namespace {

Price RateOf(const Books& books, Currency currency)
{
    const auto frozen = books.visit.broker.Freeze();
    return books.visit.broker.Exchange().RateOf(currency);
}

Moment NowOf(const Books& books)
{
    const auto frozen = books.visit.broker.Freeze();
    return books.visit.broker.Exchange().Now();
}

}  // namespace

CString OverseasFillRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t index) {
        rows += Row(
            FillAttributes(order, index)
            + Attributes{{"CreateTime", MomentText(order.steps.front().when)}, {"UpdateTime", MomentText(fill.when)}});
    });
    return rows;
}

// A row for each foreign stock that the account holds. Odd shares are counted with the whole lots. UseQty: the shares
// that can still be sold.
CString OverseasHoldingRows(const Books& books)
{
    CString rows;
    for (const Holding& holding : books.statement.holdings) {
        const HoldingGroup &held = holding.groups[Holding::Custody], &odd = holding.groups[Holding::Odd];
        const Currency currency = holding.product.currency;
        const Quantity offered = held.sellOrdered - held.sold;
        rows += Row({{"StockID", holding.product.code},
                     {"StockName", holding.product.name},
                     {"TT", TradeTypeText(holding.product)},
                     {"Currency", CodeOf(currency)},
                     {"SettleCurrency", CodeOf(currency)},
                     {"QtyInfo1", held.yesterday + odd.yesterday},
                     {"QtyInfo2", held.buyOrdered},
                     {"QtyInfo3", held.sellOrdered},
                     {"QtyInfo4", held.bought},
                     {"QtyInfo5", held.sold},
                     {"StopQty", offered},
                     {"UseQty", held.balance + odd.balance - offered},
                     {"Cost", MoneyText(holding.cost, currency)}});
    }
    return rows;
}

// A row for each fill. Fee1 is the broker's fee, Fee2 the stamp duty.
CString OverseasTransactionRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t index) {
        const auto money = [&](Money amount) { return MoneyText(amount, order.GetCurrency()); };
        rows += Row(FillAttributes(order, index)
                    + Attributes{{"ExchangeID", TradeTypeText(order.legs[0].product)},
                                 {"AccDate", books.visit.broker.PayDateOf(order.tradeDate)},
                                 {"Qty", fill.quantity},
                                 {"Amount", money(fill.amount)},
                                 {"Fee1", money(fill.fee)},
                                 {"Fee2", money(fill.tax)},
                                 {"OtherFee", money(fill.tax)},
                                 {"Net", money(fill.net)}});
    });
    return rows;
}

// Returns a row for each currency. Balance is what the bank holds now. T1 and T2 are the payments due in one and two
// days. Amount2 is reserved, Amount3 may be withdrawn.
CString OverseasBalanceRows(const Books& books)
{
    const Moment now = NowOf(books);
    CString rows;
    for (const auto& [currency, purse] : books.statement.purses) {
        std::map<int, Money> netByAge;
        for (const Settlement& day : books.statement.settlements)
            netByAge[day.age] += day.currency == currency ? day.net : 0;
        const Money balance = purse.cash - netByAge[0] - netByAge[1];
        const Price rate = RateOf(books, currency);
        const auto money = [&, in = currency](Money amount) { return MoneyText(amount, in); };
        const auto atHome = [&, in = currency](Money amount) { return AmountOf(rate, amount) / UnitsOf(in); };
        rows += Row({{"AID", books.account},
                     {"Currency", CodeOf(currency)},
                     {"Balance", money(balance)},
                     {"BuyingPower", money(purse.Available())},
                     {"T1", money(netByAge[1])},
                     {"T2", money(netByAge[0])},
                     {"Amount2", money(purse.reserved)},
                     {"Amount3", money(books.statement.Withdrawable(currency))},
                     {"BalanceTWD", atHome(balance)},
                     {"TWD1", atHome(purse.Available())},
                     {"TWD2", atHome(netByAge[0] + netByAge[1])},
                     {"TWD3", atHome(purse.reserved)},
                     {"TDate", books.statement.tradeDate},
                     {"ConfirmDate", now.date},
                     {"ConfirmTime", TimeText(now.time)},
                     {"BankAccount", books.Terms().bankAccount}});
    }
    return rows;
}

CString OverseasBankRow(const Books& books)
{
    return Row({{"BrokerBankID", bankNumber},
                {"BrokerBankName", bankName},
                {"BrokerBankAcc", books.account},
                {"InvestBankID", bankNumber},
                {"InvestBankName", bankName},
                {"InvestBankAcc", books.Terms().bankAccount}});
}

CString OverseasPaymentRows(const Books& books)
{
    CString rows;
    for (const Settlement& day : books.statement.settlements)
        rows += Row({{"TDate", day.tradeDate},
                     {"NetPay", MoneyText(day.net, day.currency)},
                     {"Currency", CodeOf(day.currency)}});
    return rows;
}

// A row for each currency with its exchange rate. The broker exchanges no money, so both directions have the same rate.
CString CurrencyRateRows(const Books& books)
{
    const Moment now = NowOf(books);
    CString rows;
    for (const auto& [currency, name] : {std::pair(Currency::HKD, "港幣"), std::pair(Currency::USD, "美元")}) {
        const double rate = FromPrice(RateOf(books, currency));
        rows += Row({{"Currency", CodeOf(currency)},
                     {"CurrencyName", name},
                     {"TEXRATE", rate},
                     {"CEXRATE", rate},
                     {"RATE", rate},
                     {"MDATE", now.date},
                     {"MTIME", TimeText(now.time)}});
    }
    return rows;
}

}  // namespace Pages
