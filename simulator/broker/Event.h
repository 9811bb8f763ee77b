#pragma once

#include "simulator/broker/Plan.h"

namespace Broker {

// Event: a line of the journal. It holds every figure that was decided, so that replaying needs neither market nor
// tariff.
struct Event {
    enum class Kind {
        Deposited = 0,    // amount, currency
        Transferred = 1,  // shares brought in: first leg, quantity, price
        DayBegan = 2,     // tradeDate, amount (the equity with which the day before ended)
        Accepted = 3,     // request, tradeDate, state, legs, limit, fee (reserved)
        Refused = 4,      // request, tradeDate, code, text
        Released = 5,     // a pre-order enters the session; one without a price of its own: price, limit, legs, fee
        Rejected = 6,     // the session will not have a pre-order: code, text
        Filled = 7,       // quantity, price, legPrices, legTies, relief, fee, tax
        Reduced = 8,      // quantity taken back, fee (reserved; 0 in older journals: as before)
        Repriced = 9,     // price, legs (their new reserve), fee (reserved)
        Cancelled = 10,   // text: why, when it lapsed
        Planned = 11,     // subject, planKind, request, trigger, tradeDate, legs; when it is refused: code, text
        PlanCancelled = 12,
        Subscribed = 13,  // subject, CID, first leg, quantity, price, fee, tradeDate (of the allotment)
        Allotted = 14,
        Settled = 15,  // an expired contract: first leg (the closing side), quantity, price, fee, tax
        SubscriptionCancelled = 16,
        WithdrawalAsked = 17,  // subject, CID, amount, currency
        WithdrawalCancelled = 18,
        WithdrawalPaid = 19,
        CostNoted = 20,  // request.product, price
    };

    Event() = default;
    Event(Kind what, const std::string& account, int order = 0)
        : kind(what)
        , oid(order)
    {
        request.account = account;
    }

    Kind kind = Kind::Deposited;
    Moment when;
    int oid = 0;
    // number of the plan or subscription that the event is about; for an order, of the plan that released it
    int subject = 0;
    int tradeDate = 0;
    OrderRequest request;  // the account in it is set for every kind
    OrderState state = OrderState::Working;
    std::array<Leg, 2> legs;
    Quantity quantity = 0;
    Price price = 0, limit = 0;
    std::array<Price, 2> legPrices{}, legTies{};
    Price relief = 0;  // money that each pair opened by the fill ties up less than its legs
    Money amount = 0, fee = 0, tax = 0;
    Currency currency = Currency::TWD;
    int code = 0;
    std::string text;
    PlanKind planKind = PlanKind::Conditional;
    Trigger trigger;
};

}  // namespace Broker
