/*
 * Keeps the books by applying one event at a time. Apply notes the cash of the account's purses,
 * lets Carry pick the handler for the kind of event, and records each difference in cash as a
 * movement. Events on an existing order go through Update, which lifts the order's reservation,
 * changes the order and has Requeue reserve again for what is left. Requeue also keeps m_waiting,
 * which the matcher reads, in step with the open orders. Priorities and positions depend on the
 * sequence of events, so a replay has to apply them as they were recorded.
 */
#include "simulator/broker/Ledger.h"

#include "simulator/settings/Habits.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace Broker {
namespace {

using Kind = Event::Kind;

// Throws the same type as the at() lookups, so an unknown account, order or plan and a wrong
// quantity reach the caller alike.
void Require(bool fits)
{
    if (!fits)
        throw std::out_of_range("an event does not fit the books");
}

// The returned reference holds until the next step is added, because the vector may then move its
// elements.
OrderStep& AddStep(Order& order, Action action, const Event& event, Quantity quantity)
{
    OrderStep& step = order.steps.emplace_back();
    step.action = action;
    step.when = event.when;
    step.quantity = quantity;
    step.price = order.request.price;
    return step;
}

void Refuse(Order& order, const Event& event)
{
    AddStep(order, Action::Refused, event, order.request.quantity - order.cancelled);
    order.state = OrderState::Refused;
    order.code = event.code;
    order.codeText = event.text;
}

void TakeBack(Order& order, Action action, const Event& event, Quantity quantity)
{
    Require(quantity > 0 && quantity <= order.Rest());
    AddStep(order, action, event, quantity);
    order.cancelled += quantity;
    if (order.Rest() == 0)
        order.state = OrderState::Cancelled;
}

// Returns the position that the order's newest fill has opened in one of its legs. The first leg bears the fee and the
// tax of the whole fill.
Opening OpeningOf(const Order& order, std::size_t leg, Quantity quantity)
{
    const OrderStep& fill = order.steps.back();
    // If 2 of 3 filled units open a position, their share is 2 parts in 3 of the fee and the tax;
    // the rest belongs to the units that closed one.
    const auto shareOf = [&](Money charge) { return leg == 0 ? Portion(charge, quantity, fill.quantity) : 0; };
    return {quantity,          fill.legPrices[leg],  order.tradeDate,        order.OrderNo(),
            order.request.cid, order.request.source, order.steps.size() - 1, shareOf(fill.fee),
            shareOf(fill.tax)};
}

void Deposit(Purse& purse, Money amount)
{
    purse.cash += amount;
    purse.isOpened = true;
}

void CancelSubscription(Account& account, const Event& event)
{
    Subscription& subscription = account.subscriptions.at(event.subject);
    Require(subscription.IsPending());
    subscription.isCancelled = true;
    account.In(Currency::TWD).cash += subscription.fee;
    account.In(Currency::TWD).reserved -= AmountOf(subscription.price, subscription.quantity);
}

void EndWithdrawal(Account& account, const Event& event, Withdrawal::State state)
{
    Withdrawal& withdrawal = account.withdrawals.at(event.subject);
    // Swaps in the new state and checks the former one, so a withdrawal can't end twice. Of 500
    // asked, both ends release 500 from the reserve, but cash falls by 500 only when it is paid.
    Require(std::exchange(withdrawal.state, state) == Withdrawal::State::Asked);
    withdrawal.updated = event.when;
    Purse& purse = account.In(withdrawal.currency);
    purse.reserved -= withdrawal.amount;
    purse.cash -= state == Withdrawal::State::Paid ? withdrawal.amount : 0;
}

}  // namespace

CLedger::CLedger(const CHabits& habits)
    : m_habits(&habits)
{
    for (const AccountTerms& terms : accountTerms)
        m_accounts[terms.id].terms = &terms;
}

void CLedger::Apply(const Event& event)
{
    Account& account = m_accounts.at(event.request.account);
    // Counted before the event is carried out, because orders take this number as their priority.
    ++m_eventCount;
    std::array<Money, std::size(currencyCodes)> before{};
    std::ranges::transform(account.purses, before.begin(), &Purse::cash);
    Carry(account, event);
    // A purse that goes from 1000 to 940 gets a movement of -60 with the balance 940. Changes to
    // reservations alone leave no movement.
    for (std::size_t i = 0; i < before.size(); ++i) {
        if (const Money cash = account.purses[i].cash; cash != before[i])
            account.movements.push_back(
                {event.kind, event.when, account.tradeDate, Currency(i), cash - before[i], cash});
    }
}

void CLedger::Carry(Account& account, const Event& event)
{
    switch (event.kind) {
    case Kind::Deposited: Deposit(account.In(event.currency), event.amount); break;
    case Kind::Transferred: Transfer(account, event); break;
    case Kind::DayBegan: BeginDay(account, event); break;
    case Kind::Accepted:
    case Kind::Refused: Enter(account, event); break;
    case Kind::Planned: EnterPlan(event); break;
    case Kind::PlanCancelled: EndPlan(event, PlanState::Cancelled); break;
    case Kind::Subscribed: Subscribe(account, event); break;
    case Kind::Allotted: Allot(account, event); break;
    case Kind::Settled: Settle(account, event); break;
    case Kind::SubscriptionCancelled: CancelSubscription(account, event); break;
    case Kind::WithdrawalAsked: AskWithdrawal(account, event); break;
    case Kind::WithdrawalCancelled: EndWithdrawal(account, event, Withdrawal::State::Cancelled); break;
    case Kind::WithdrawalPaid: EndWithdrawal(account, event, Withdrawal::State::Paid); break;
    case Kind::CostNoted: account.notedCosts[event.request.product] = event.price; break;
    // The remaining kinds concern an order that must exist; Update rejects those it doesn't know.
    default: Update(account, m_orders.at(event.oid), event);
    }
}

const Account* CLedger::FindAccount(const std::string& id) const
{
    const auto found = m_accounts.find(id);
    return found != m_accounts.end() ? &found->second : nullptr;
}

const Order* CLedger::FindOrder(int oid) const
{
    const auto found = m_orders.find(oid);
    return found != m_orders.end() ? &found->second : nullptr;
}

void CLedger::Transfer(Account& account, const Event& event)
{
    account.In(Currency::TWD).cash += AmountOf(event.price, event.quantity);
    account.Open(event.legs[0], {event.quantity, event.price}, event.price);
}

void CLedger::BeginDay(Account& account, const Event& event)
{
    const int date = event.tradeDate;
    // A trade date of 0 means that no day has begun yet, so there is none to close.
    if (account.tradeDate != 0)
        account.dayEnds.push_back({account.tradeDate, account.In(Currency::TWD).cash, event.amount});
    account.BeginDay(date);
    // Only this account's orders move, because each account begins its day by its own event. Open
    // orders stay even if their trade date is past.
    std::erase_if(m_orders, [&](const auto& entry) {
        const Order& order = entry.second;
        const bool isPast = order.request.account == account.terms->id && order.tradeDate < date && !order.IsOpen();
        if (isPast)
            m_pastOrders.push_back(order);
        return isPast;
    });
    // Has to follow the removal of the orders; a cid left behind would point to an OID that
    // m_orders no longer has.
    std::erase_if(account.oidByCid, [&](const auto& entry) { return !m_orders.contains(entry.second); });
    std::erase_if(m_plans, [&](const auto& entry) {
        const Plan& plan = entry.second;
        const bool isPast = plan.order.account == account.terms->id && plan.tradeDate < date && !plan.IsOpen();
        if (isPast)
            m_pastPlans.push_back(plan);
        return isPast;
    });
}

void CLedger::Enter(Account& account, const Event& event)
{
    Require(event.oid > m_lastOid);
    m_lastOid = event.oid;

    Order& order = m_orders[event.oid];
    order.request = event.request;
    order.oid = event.oid;
    order.plan = event.subject;
    order.tradeDate = event.tradeDate;
    order.legs = event.legs;
    order.number = NumberOf(order);
    if (!order.request.cid.empty())
        account.oidByCid[order.request.cid] = order.oid;
    // A refused order counts for its plan too, so this comes before the return below.
    if (order.plan != 0)
        NoteRelease(event);
    if (event.kind == Kind::Refused)
        return Refuse(order, event);

    order.state = event.state;
    order.limit = event.limit;
    order.feeReserve = event.fee;
    order.priority = m_eventCount;
    AddStep(order, Action::New, event, order.request.quantity);
    Requeue(account, order);
}

int CLedger::NumberOf(const Order& order) const
{
    if (!m_habits->Has(Habit::NumbersAnew))
        return order.oid;
    // A derivative counts on from the highest number among all orders of its account and trade
    // date, a security only from those in the same product. After 1 and 2 in one share, the first
    // order in another gets 1.
    int last = 0;
    for (const Order& other : m_orders | std::views::values) {
        const bool isInOneRow = !order.legs[0].product.IsSecurity() || other.request.product == order.request.product;
        if (isInOneRow && other.request.account == order.request.account && other.tradeDate == order.tradeDate)
            last = std::max(last, other.number);
    }
    return last + 1;
}

void CLedger::Update(Account& account, Order& order, const Event& event)
{
    Require(order.IsOpen());
    // Has to happen while the order still has its old figures. An order for 10 that fills 4 gives
    // up the reservation for 10, and Requeue makes one for 6.
    account.Reserve(order, -1);
    switch (event.kind) {
    case Kind::Released: Release(order, event); break;
    case Kind::Rejected: Refuse(order, event); break;
    case Kind::Filled: Fill(account, order, event); break;
    case Kind::Reduced:
        order.feeReserve = event.fee != 0 ? event.fee : order.feeReserve;
        TakeBack(order, Action::Quantity, event, event.quantity);
        break;
    case Kind::Repriced: Reprice(order, event); break;
    case Kind::Cancelled:
        order.codeText = event.text;
        TakeBack(order, Action::Cancel, event, order.Rest());
        break;
    default: Require(false);
    }
    Requeue(account, order);
}

void CLedger::Fill(Account& account, Order& order, const Event& event)
{
    Require(event.quantity > 0 && event.quantity <= order.Rest());
    Purse& purse = account.In(order.GetCurrency());
    const Money cashBefore = purse.cash;
    // OpeningOf reads the prices, the fee and the tax from this step, so it is complete before the
    // legs are booked.
    OrderStep& step = AddStep(order, Action::Fill, event, event.quantity);
    step.price = event.price;
    step.legPrices = event.legPrices;
    step.fee = event.fee;
    step.tax = event.tax;

    for (std::size_t i = 0; i < order.Legs().size(); ++i) {
        Leg& leg = order.legs[i];
        // Update has lifted the order's own reservation, so the units it was to close count as
        // free here. Buying 5 against 3 free sold units closes 3 and opens 2.
        const Quantity closed = leg.mayClose ? std::min(event.quantity, account.Against(leg).Free()) : 0;
        step.closings[i] = account.Close(leg, closed, event.legPrices[i]);
        account.Open(leg, OpeningOf(order, i, event.quantity - closed), event.legTies[i]);
        leg.closing -= std::min(leg.closing, closed);
    }
    if (order.request.HasTwoLegs())
        account.Combine(order.legs, event.quantity, step.closings, event.relief);
    account.SplitBrokenCombinations();
    purse.cash -= event.fee + event.tax;
    // Measured on the purse, so that it includes whatever cash Close and Open have moved besides
    // the fee and the tax.
    step.net = purse.cash - cashBefore;
    purse.netByTradeDate[order.tradeDate] += step.net;

    step.amount = AmountOf(event.price * order.legs[0].product.multiplier, event.quantity);
    order.amount += step.amount;
    order.fee += event.fee;
    order.tax += event.tax;
    order.filled += event.quantity;
    // Divided by the filled quantity, this gives the average price: 2 at 10 and 3 at 12 make 56 /
    // 5 = 11.2.
    order.priceTimesFilled += event.price * event.quantity;
    order.state = order.Rest() > 0 ? OrderState::PartlyFilled : OrderState::Filled;
}

void CLedger::Release(Order& order, const Event& event)
{
    order.state = OrderState::Working;
    // A limit of 0 means that the release keeps the price, the limit and the reserves of the
    // acceptance.
    if (event.limit == 0)
        return;
    order.request.price = event.price;
    order.limit = event.limit;
    for (std::size_t i = 0; i < order.legs.size(); ++i)
        order.legs[i].reservePerUnit = event.legs[i].reservePerUnit;
    order.feeReserve = event.fee;
}

void CLedger::Reprice(Order& order, const Event& event)
{
    // A repriced order is a limit order from now on, even if it was a market order; the step keeps
    // the former type.
    const PriceType formerPriceType = std::exchange(order.request.priceType, PriceType::Limit);
    order.request.price = order.limit = event.price;
    for (std::size_t i = 0; i < order.legs.size(); ++i)
        order.legs[i].reservePerUnit = event.legs[i].reservePerUnit;
    order.feeReserve = event.fee;
    // The order goes behind those already waiting at the same limit, whereas a reduction keeps its
    // place.
    order.priority = m_eventCount;
    AddStep(order, Action::Price, event, order.Rest()).formerPriceType = formerPriceType;
}

// Reserves for the rest of the order, and keeps it among the waiting orders until nothing is left of it.
void CLedger::Requeue(Account& account, Order& order)
{
    for (Leg& leg : order.Legs()) {
        leg.closing = std::min(leg.closing, order.Rest());
        std::set<int>& waiting = m_waiting[leg.product.code];
        if (order.IsOpen())
            waiting.insert(order.oid);
        else
            waiting.erase(order.oid);
        // The lookup above creates an entry even for an order that isn't open. Empty ones must go,
        // because CancelOrdersFor takes the first OID of any entry it finds.
        if (waiting.empty())
            m_waiting.erase(leg.product.code);
    }
    account.Reserve(order, +1);
}

void CLedger::EnterPlan(const Event& event)
{
    // Plans, subscriptions and withdrawals draw their subjects from one rising series.
    Require(event.subject > m_lastSubject);
    m_lastSubject = event.subject;
    const PlanState state = event.code == 0 ? PlanState::Waiting : PlanState::Failed;
    Plan& plan = m_plans[event.subject] = {
        {event.planKind, event.request, event.trigger}, event.subject, event.tradeDate, state, event.legs};
    plan.created = plan.updated = event.when;
    plan.code = event.code;
    plan.codeText = event.text;
}

void CLedger::NoteRelease(const Event& event)
{
    Plan& plan = m_plans.at(event.subject);
    Require(plan.IsOpen() && event.request.quantity <= plan.Unreleased());
    if (plan.state == PlanState::Waiting)
        plan.firstRelease = event.when;
    plan.updated = plan.lastRelease = event.when;
    plan.code = event.code;
    plan.codeText = event.text;
    // The refused quantity isn't added to the released one, and the plan is still open here, as
    // EndPlan requires.
    if (event.kind == Kind::Refused)
        return EndPlan(event, PlanState::Failed);
    plan.released += event.request.quantity;
    // A plan for 10 units that releases 4, 4 and 2 is Releasing twice and then Released.
    plan.state = plan.Unreleased() > 0 ? PlanState::Releasing : PlanState::Released;
}

void CLedger::EndPlan(const Event& event, PlanState state)
{
    Plan& plan = m_plans.at(event.subject);
    Require(plan.IsOpen());
    plan.state = state;
    plan.updated = event.when;
}

void CLedger::Subscribe(Account& account, const Event& event)
{
    Require(event.subject > m_lastSubject);
    m_lastSubject = event.subject;
    account.subscriptions[event.subject] = {event.subject, event.request.cid, event.legs[0].product, event.quantity,
                                            event.price,   account.tradeDate, event.tradeDate,       event.fee};
    // The fee is paid at once; the price stays in the purse as a reservation until Allot or
    // CancelSubscription lifts it.
    account.In(Currency::TWD).cash -= event.fee;
    account.In(Currency::TWD).reserved += AmountOf(event.price, event.quantity);
}

void CLedger::Allot(Account& account, const Event& event)
{
    Subscription& subscription = account.subscriptions.at(event.subject);
    Require(subscription.IsPending());
    subscription.isAllotted = true;
    account.In(Currency::TWD).reserved -= AmountOf(subscription.price, subscription.quantity);
    account.Open({subscription.product, Side::Buy}, {subscription.quantity, subscription.price}, subscription.price);
}

void CLedger::AskWithdrawal(Account& account, const Event& event)
{
    Require(event.subject > m_lastSubject && event.amount > 0);
    m_lastSubject = event.subject;
    account.withdrawals[event.subject] = {event.subject, event.request.cid, event.request.source, event.currency,
                                          event.amount,  account.tradeDate, event.when,           event.when};
    // Reserved but not yet deducted, so a movement appears only when the withdrawal is paid.
    account.In(event.currency).reserved += event.amount;
}

void CLedger::Settle(Account& account, const Event& event)
{
    const Leg& leg = event.legs[0];
    // Settles the whole position at once. Units still reserved by a waiting order would make this
    // fail, which is why SettleExpired cancels those orders first.
    Require(event.quantity > 0 && event.quantity == account.Against(leg).Free());
    account.finalSettlements.push_back(
        {leg, event.price, account.Close(leg, event.quantity, event.price), event.fee, event.tax, event.when});
    account.SplitBrokenCombinations();
    account.In(leg.product.currency).cash -= event.fee + event.tax;
}

}  // namespace Broker
