#include "simulator/broker/Ledger.h"

#include <algorithm>
#include <stdexcept>

namespace Broker {
namespace {

using Kind = Event::Kind;

void Require(bool fits)
{
    if (!fits)
        throw std::out_of_range("an event does not fit the books");
}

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

}  // namespace

CLedger::CLedger()
{
    for (const AccountTerms& terms : accountTerms)
        m_accounts[terms.id].terms = &terms;
}

void CLedger::Apply(const Event& event)
{
    Account& account = m_accounts.at(event.request.account);
    ++m_eventCount;
    switch (event.kind) {
    case Kind::Deposited: account.cash += event.amount; break;
    case Kind::Transferred: Transfer(account, event); break;
    case Kind::DayBegan: BeginDay(account, event.tradeDate); break;
    case Kind::Accepted:
    case Kind::Refused: Enter(account, event); break;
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
    account.cash += AmountOf(event.price, event.quantity);
    account.Open(event.legs[0], event.quantity, event.price, event.price);
}

void CLedger::BeginDay(Account& account, int date)
{
    account.BeginDay(date);
    std::erase_if(m_orders, [&](const auto& entry) {
        const Order& order = entry.second;
        const bool isPast = order.request.account == account.terms->id && order.tradeDate < date && !order.IsOpen();
        if (isPast)
            m_pastOrders.push_back(order);
        return isPast;
    });
    std::erase_if(account.oidByCid, [&](const auto& entry) { return !m_orders.contains(entry.second); });
}

void CLedger::Enter(Account& account, const Event& event)
{
    Require(event.oid > m_lastOid);
    m_lastOid = event.oid;

    Order& order = m_orders[event.oid];
    order.request = event.request;
    order.oid = event.oid;
    order.tradeDate = event.tradeDate;
    order.legs = event.legs;
    if (!order.request.cid.empty())
        account.oidByCid[order.request.cid] = order.oid;
    if (event.kind == Kind::Refused)
        return Refuse(order, event);

    order.state = event.state;
    order.limit = event.limit;
    order.feeReserve = event.fee;
    order.priority = m_eventCount;
    AddStep(order, Action::New, event, order.request.quantity);
    Settle(account, order);
}

void CLedger::Update(Account& account, Order& order, const Event& event)
{
    Require(order.IsOpen());
    account.Reserve(order, -1);
    switch (event.kind) {
    case Kind::Released: order.state = OrderState::Working; break;
    case Kind::Rejected: Refuse(order, event); break;
    case Kind::Filled: Fill(account, order, event); break;
    case Kind::Reduced: TakeBack(order, Action::Quantity, event, event.quantity); break;
    case Kind::Repriced: Reprice(order, event); break;
    case Kind::Cancelled: TakeBack(order, Action::Cancel, event, order.Rest()); break;
    default: Require(false);
    }
    Settle(account, order);
}

void CLedger::Fill(Account& account, Order& order, const Event& event)
{
    Require(event.quantity > 0 && event.quantity <= order.Rest());
    const Money cashBefore = account.cash;
    OrderStep& step = AddStep(order, Action::Fill, event, event.quantity);
    step.price = event.price;
    step.legPrices = event.legPrices;
    step.fee = event.fee;
    step.tax = event.tax;

    for (std::size_t i = 0; i < order.Legs().size(); ++i) {
        Leg& leg = order.legs[i];
        const Quantity closed = leg.mayClose ? std::min(event.quantity, account.Against(leg).Free()) : 0;
        step.closings[i] = {closed, account.Close(leg, closed, event.legPrices[i])};
        account.Open(leg, event.quantity - closed, event.legPrices[i], event.legTies[i]);
        leg.closing -= std::min(leg.closing, closed);
    }
    account.cash -= event.fee + event.tax;
    step.net = account.cash - cashBefore;
    account.netByTradeDate[order.tradeDate] += step.net;

    step.amount = AmountOf(event.price * order.legs[0].product.multiplier, event.quantity);
    order.amount += step.amount;
    order.fee += event.fee;
    order.filled += event.quantity;
    order.priceTimesFilled += event.price * event.quantity;
    order.state = order.Rest() > 0 ? OrderState::PartlyFilled : OrderState::Filled;
}

void CLedger::Reprice(Order& order, const Event& event)
{
    order.request.priceType = PriceType::Limit;
    order.request.price = order.limit = event.price;
    for (std::size_t i = 0; i < order.legs.size(); ++i)
        order.legs[i].reservePerUnit = event.legs[i].reservePerUnit;
    order.feeReserve = event.fee;
    order.priority = m_eventCount;
    AddStep(order, Action::Price, event, order.Rest());
}

// Reserves for what is left of the order and keeps it among the waiting ones for as long as there is any.
void CLedger::Settle(Account& account, Order& order)
{
    for (Leg& leg : order.Legs()) {
        leg.closing = std::min(leg.closing, order.Rest());
        std::set<int>& waiting = m_waiting[leg.product.code];
        if (order.IsOpen())
            waiting.insert(order.oid);
        else
            waiting.erase(order.oid);
        if (waiting.empty())
            m_waiting.erase(leg.product.code);
    }
    account.Reserve(order, +1);
}

}  // namespace Broker
