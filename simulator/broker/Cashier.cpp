/*
 * Checks each request against the ledger's present state and, if it passes, records an event
 * through the office; no function here alters an account directly. Refusals are returned as
 * answers and leave no event behind. Accounts are looked up by id and dereferenced at once, so
 * they must already exist.
 */
#include "simulator/broker/Cashier.h"

#include "simulator/broker/Refusal.h"
#include "simulator/broker/Statement.h"

#include <ranges>

namespace Broker {
namespace {

using Kind = Event::Kind;

void RecordAbout(const Office& office, Kind kind, const std::string& account, int id)
{
    Event event(kind, account);
    event.subject = id;
    office.record(std::move(event));
}

}  // namespace

void OpenPurses(const Office& office, const AccountTerms& terms)
{
    for (std::size_t i = 0; i < terms.startMoney.size(); ++i) {
        // The index into startMoney serves as purse index and Currency value alike, so all three
        // must keep the same order.
        if (terms.startMoney[i] == 0 || office.ledger.FindAccount(terms.id)->purses[i].isOpened)
            continue;
        Event deposit(Kind::Deposited, terms.id);
        deposit.currency = Currency(i);
        deposit.amount = terms.startMoney[i];
        office.record(std::move(deposit));
    }
}

Answer Withdraw(const Office& office, const WithdrawalRequest& request)
{
    const Account& account = *office.ledger.FindAccount(request.account);
    // Comes before the cash check because the first request has already reserved its money, and a
    // repeat might otherwise be refused. Paid and cancelled withdrawals match too; an empty CID
    // matches none.
    for (const Withdrawal& known : account.withdrawals | std::views::values) {
        if (request.cid.empty() || known.cid != request.cid)
            continue;
        // If CID "a" asked for 500 and got id 7, a repeat with 500 in the same currency returns 7,
        // while 600 is refused.
        const bool isSame = known.currency == request.currency && known.amount == request.amount;
        return isSame ? Answer{0, {}, known.id} : AnswerOf(Refusal::TakenWithOtherTerms);
    }
    // A negative amount would slip through the comparison with the withdrawable sum below.
    if (request.amount <= 0 || !account.In(request.currency).isOpened)
        return AnswerOf(Refusal::BadAmount);
    if (request.amount > StatementOf(account, office.ledger, office.exchange).Withdrawable(request.currency))
        return AnswerOf(Refusal::NotEnoughCash);

    Event event(Kind::WithdrawalAsked, request.account);
    event.subject = office.ledger.NextSubject();
    event.request.cid = request.cid;
    event.request.source = request.source;
    event.currency = request.currency;
    event.amount = request.amount;
    office.record(event);
    return {0, {}, event.subject};
}

Answer CancelWithdrawal(const Office& office, const std::string& account, int id)
{
    const std::map<int, Withdrawal>& withdrawals = office.ledger.FindAccount(account)->withdrawals;
    if (!withdrawals.contains(id))
        return AnswerOf(Refusal::UnknownOrder);
    // A second cancellation also ends here, as does one after payment.
    if (withdrawals.at(id).state != Withdrawal::State::Asked)
        return AnswerOf(Refusal::TooLate);
    RecordAbout(office, Kind::WithdrawalCancelled, account, id);
    return {0, {}, id};
}

void PayWithdrawals(const Office& office, const std::string& account)
{
    // This walks the ledger's own map, so recording a payment must not erase the entry.
    for (const auto& [id, withdrawal] : office.ledger.FindAccount(account)->withdrawals) {
        if (withdrawal.state == Withdrawal::State::Asked)
            RecordAbout(office, Kind::WithdrawalPaid, account, id);
    }
}

Answer NoteCost(const Office& office, const std::string& account, const std::string& code, Price cost)
{
    // One matching position with a quantity above 0 is enough.
    const auto isHeld = [&](const auto& entry) { return entry.first.code == code && entry.second.quantity > 0; };
    if (std::ranges::none_of(office.ledger.FindAccount(account)->positions, isHeld))
        return AnswerOf(Refusal::NotEnoughHeld);
    if (cost <= 0 || cost >= highestPrice)
        return AnswerOf(Refusal::BadAmount);
    Event event(Kind::CostNoted, account);
    event.request.product = code;
    event.price = cost;
    office.record(std::move(event));
    return {};
}

}  // namespace Broker
