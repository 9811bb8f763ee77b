#pragma once

#include "simulator/broker/Account.h"
#include "simulator/broker/Event.h"
#include "simulator/broker/Refusal.h"
#include "simulator/broker/Tariff.h"

namespace Broker {

// Decides whether an account may place or reprice an order, and what has to be reserved for it. Changes nothing.
class CAcceptance {
public:
    CAcceptance(const IExchange& exchange, const Tariff& tariff, const Account& account);

    // Completes an event of kind Accepted from its request, or returns why the order is refused.
    Refusal Accept(Event& event);

    // Checks the terms of a plan, and completes its event. Price limits and the customer's money are checked only when
    // the plan places an order.
    Refusal AcceptTerms(Event& event);

    // Completes an event of kind Repriced from the new price.
    Refusal Reprice(const Order& order, Event& event);

    // Completes an event of kind Reduced with the lower reserve for fees and taxes.
    void Reduce(const Order& order, Event& event);

    // Completes an event of kind Released. If the price type of the pre-order refers to a price of the day, such as the
    // upper limit, that price is set now.
    Refusal Release(const Order& order, Event& event);

private:
    using Check = Refusal (CAcceptance::*)();

    void Take(const Order& order);
    Refusal Run(std::initializer_list<Check> checks, Event& event);
    Refusal CheckProducts();
    Refusal CheckTradeType();
    Refusal CheckSides();
    Refusal CheckQuantity();
    Refusal CheckPrice();
    Refusal CheckGrid();
    Refusal CheckCondition();
    Refusal CheckCredit();
    Refusal CheckCover();

    Refusal ResolvePrice();
    Refusal ResolvePairPrice();
    bool IsInsideLimits() const;
    Price DayLimit(std::size_t leg, Side side) const;
    void PriceReserves();
    void ReserveForPair();
    Refusal CheckMoney(Money reservedSoFar) const;
    bool MustClose() const;
    bool MayClose() const;
    bool IsForLaterDay() const { return m_order.tradeDate > m_quotes[0].tradingDate; }

    const IExchange& m_exchange;
    const Tariff& m_tariff;
    const Account& m_account;
    Order m_order;  // the order as it is stored if it is accepted
    std::array<MarketView, 2> m_quotes;
};

}  // namespace Broker
