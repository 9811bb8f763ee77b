// The rows that tell about an account's cash: its movements, withdrawals, equity and statements.
#include "simulator/pages/Books.h"

#include <ranges>

namespace Pages {

using namespace Broker;

namespace {

const char* CauseText(Event::Kind cause)
{
    switch (cause) {
    case Event::Kind::Deposited: return "入金";
    case Event::Kind::Filled: return "成交價金";
    case Event::Kind::Subscribed: return "申購處理費";
    case Event::Kind::SubscriptionCancelled: return "退還申購處理費";
    case Event::Kind::Allotted: return "申購股款";
    case Event::Kind::Settled: return "到期結算";
    case Event::Kind::WithdrawalPaid: return "出金";
    default: return "其他";
    }
}

const char* StateText(Withdrawal::State state)
{
    if (state == Withdrawal::State::Asked)
        return "已申請";
    return state == Withdrawal::State::Paid ? "已撥款" : "已取消";
}

Money MarginOf(const Statement& statement)
{
    Money margin = 0;
    for (const OpenInterest& position : statement.openInterest)
        margin += position.margin;
    return margin;
}

// DaySums: the money that moved on one trade date. The start money of an account belongs to no trade date.
struct DaySums {
    Money paidOut = 0, gains = 0, fees = 0, taxes = 0;
};

DaySums SumsOf(const Books& books, int date)
{
    DaySums sums;
    for (const Withdrawal& withdrawal : books.statement.withdrawals)
        sums.paidOut +=
            withdrawal.tradeDate == date && withdrawal.state == Withdrawal::State::Paid ? withdrawal.amount : 0;
    for (const FinalSettlement& settled : books.statement.finalSettlements) {
        if (settled.leg.product.lastTradingDate != date)
            continue;
        sums.gains += settled.closing.gain;
        sums.fees += settled.fee;
        sums.taxes += settled.tax;
    }
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t) {
        if (order.tradeDate != date)
            return;
        sums.gains += fill.closings[0].gain + fill.closings[1].gain;
        sums.fees += fill.fee;
        sums.taxes += fill.tax;
    });
    return sums;
}

}  // namespace

// All changes of the account's cash, the newest first. Amount is the cash after each. A trade counts on its own day,
// not when it is settled.
CString BankMovementRows(const Books& books)
{
    CString rows;
    for (const Movement& movement : books.past.movements | std::views::reverse) {
        if (!books.Covers(movement.when.date))
            continue;
        rows += Row({{"AID", books.account},
                     {"TDate", movement.when.date},
                     {"CreateTime", MomentText(movement.when)},
                     {"Withdraw", MoneyText(std::max<Money>(-movement.amount, 0), movement.currency)},
                     {"Deposit", MoneyText(std::max<Money>(movement.amount, 0), movement.currency)},
                     {"Amount", MoneyText(movement.balance, movement.currency)},
                     {"Note", CauseText(movement.cause)},
                     {"Remark", CodeOf(movement.currency)},
                     {"BankAccount", books.Terms().bankAccount}});
    }
    return rows;
}

// A row for the customer's bank account in each currency. Amount is the money that he may withdraw.
CString BankAccountRows(const Books& books)
{
    CString rows;
    for (const Currency currency : books.statement.purses | std::views::keys) {
        rows += Row({{"AID", books.account},
                     {"BankNo", bankNumber},
                     {"BankName", bankName},
                     {"BankAccount", books.Terms().bankAccount},
                     {"Currency", CodeOf(currency)},
                     {"Amount", MoneyText(books.statement.Withdrawable(currency), currency)}});
    }
    return rows;
}

CString WithdrawalRows(const Books& books)
{
    CString rows;
    for (const Withdrawal& withdrawal : books.statement.withdrawals) {
        if (!books.Covers(withdrawal.tradeDate))
            continue;
        rows += Row({{"AID", books.account},
                     {"OID", IdText(withdrawal.id)},
                     {"CID", withdrawal.cid},
                     {"WebID", withdrawal.cid},
                     {"Source", withdrawal.source},
                     {"WD", "W"},
                     {"FuncID", "W"},
                     {"TDate", withdrawal.tradeDate},
                     {"ApplyDate", withdrawal.created.date},
                     {"TTime", TimeText(withdrawal.created.time)},
                     {"CreateTime", MomentText(withdrawal.created)},
                     {"ConfirmDate", withdrawal.updated.date},
                     {"ConfirmTime", TimeText(withdrawal.updated.time)},
                     {"Currency", CodeOf(withdrawal.currency)},
                     {"Amount", MoneyText(withdrawal.amount, withdrawal.currency)},
                     {"BankNo", bankNumber},
                     {"BankName", bankName},
                     {"BankAccount", books.Terms().bankAccount},
                     {"State", withdrawal.state},
                     {"Status", StateText(withdrawal.state)},
                     {"CanModify", withdrawal.state == Withdrawal::State::Asked},
                     {"Code", 0}});
    }
    return rows;
}

CString EquityText(const Books& books)
{
    const Statement& now = books.statement;
    const DaySums today = SumsOf(books, now.tradeDate);
    const Money margin = MarginOf(now);
    const std::pair<const char*, Money> lines[] = {
        {"平倉損益", today.gains}, {"手續費", today.fees},     {"期交稅", today.taxes},
        {"現金餘額", now.cash},    {"保證金及權利金", margin}, {"未平倉損益", now.equity - now.cash - margin},
        {"權益數", now.equity},    {"圈存金額", now.reserved}, {"可出金金額", now.Withdrawable(Currency::TWD)}};
    CString text = fmt::format("{} {}\n", books.account, now.tradeDate);
    for (const auto& [title, amount] : lines)
        text += fmt::format("{} {}\n", title, amount);
    return text;
}

// A row for each finished day. F1 to F6: equity and cash at the end of the day, realised gain, fees, taxes,
// withdrawals.
CString EquityHistoryRows(const Books& books)
{
    CString rows;
    for (const DayEnd& day : books.past.dayEnds) {
        if (!books.Covers(day.tradeDate))
            continue;
        const DaySums sums = SumsOf(books, day.tradeDate);
        rows += Row({{"Date", day.tradeDate},
                     {"Currency", "TWD"},
                     {"F1", day.equity},
                     {"F2", day.cash},
                     {"F3", sums.gains},
                     {"F4", sums.fees},
                     {"F5", sums.taxes},
                     {"F6", sums.paidOut}});
    }
    return rows;
}

// A row for the account if it has too little equity (F1) for the margin (F2), else none. Amount is what is missing.
// This broker closes no position by force.
CString MarginCallRows(const Books& books)
{
    const Money equity = books.statement.equity, margin = MarginOf(books.statement);
    if (equity >= margin)
        return {};
    return Row({{"AID", books.account},
                {"TDate", books.statement.tradeDate},
                {"F1", equity},
                {"F2", margin},
                {"Amount", margin - equity},
                {"Currency", "TWD"}});
}

// A row for each leg of a fill, and for each position that its contract's expiry has closed.
// F1 to F8: contract, name, side, quantity, price, fee, tax, realised gain.
CString StatementRows(const Books& books)
{
    CString rows;
    const auto add = [&](int date, const Leg& leg, Quantity quantity, Price price, Money fee, Money tax, Money gain,
                         const std::string& orderNo) {
        rows += Row({{"TDate", date},
                     {"F1", leg.product.code},
                     {"F2", leg.product.name},
                     {"F3", SideText(leg.side)},
                     {"F4", quantity},
                     {"F5", FromPrice(price)},
                     {"F6", fee},
                     {"F7", tax},
                     {"F8", gain},
                     {"Currency", "TWD"},
                     {"OrderNo", orderNo}});
    };
    ForEachFill(books.orders, [&](const Order& order, const OrderStep& fill, std::size_t) {
        for (std::size_t i = 0; i < order.Legs().size(); ++i)
            add(order.tradeDate, order.legs[i], fill.quantity, fill.legPrices[i], i == 0 ? fill.fee : 0,
                i == 0 ? fill.tax : 0, fill.closings[i].gain, order.OrderNo());
    });
    for (const FinalSettlement& settled : books.statement.finalSettlements) {
        if (const int date = settled.leg.product.lastTradingDate; books.Covers(date))
            add(date, settled.leg, settled.closing.quantity, settled.price, settled.fee, settled.tax,
                settled.closing.gain, "到期結算");
    }
    return rows;
}

// A text with a line for each movement, and the cash after it.
CString StatementText(const Books& books)
{
    CString text = books.account + " 對帳單\n";
    for (const Movement& movement : books.past.movements) {
        if (books.Covers(movement.when.date))
            text += fmt::format("{} {} {} {}\n", MomentText(movement.when), CauseText(movement.cause), movement.amount,
                                movement.balance);
    }
    return text;
}

}  // namespace Pages
