#pragma once

#include "simulator/broker/Plan.h"

namespace Broker {

// Event: a line of the journal. It contains all prices and amounts that the broker has worked out, so the journal can
// be replayed without the market and the tariff.
struct Event {
    enum class Kind {
        Deposited = 0,    // money is paid in; fields: amount, currency
        Transferred = 1,  // shares brought in; fields: first leg, quantity, price
        DayBegan = 2,     // a trade date begins; fields: tradeDate, amount (the equity at the end of the day before)
        Accepted = 3,     // an order is accepted; fields: request, tradeDate, state, legs, limit, fee (reserved)
        Refused = 4,      // an order is refused; fields: request, tradeDate, code, text
        Released = 5,  // a pre-order enters the session; if the market sets its price, fields: price, limit, legs, fee
        Rejected = 6,  // a pre-order is refused when its session begins; fields: code, text
        Filled = 7,    // an order is filled; fields: quantity, price, legPrices, legTies, relief, fee, tax
        // an order's quantity is lowered; fields: quantity (taken back), fee (reserved; 0 in older journals: unchanged)
        Reduced = 8,
        Repriced = 9,    // an order's price is changed; fields: price, legs (their new reserve), fee (reserved)
        Cancelled = 10,  // an order is cancelled; fields: text (the broker's reason; empty: the customer did it)
        // a plan is set; fields: subject, planKind, request, trigger, tradeDate, legs; of a refused plan: code, text
        Planned = 11,
        PlanCancelled = 12,
        // new shares are ordered; fields: subject, CID, first leg, quantity, price, fee, tradeDate (of the allotment)
        Subscribed = 13,
        Allotted = 14,
        Settled = 15,  // an expired contract is closed; fields: first leg (the closing side), quantity, price, fee, tax
        SubscriptionCancelled = 16,
        WithdrawalAsked = 17,  // the customer wants money paid out; fields: subject, CID, amount, currency
        WithdrawalCancelled = 18,
        WithdrawalPaid = 19,
        CostNoted = 20,  // the customer notes what a share has cost him; fields: request.product, price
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
    OrderRequest request;  // the customer's request; its `account` is set for every kind of event
    OrderState state = OrderState::Working;
    std::array<Leg, 2> legs;
    Quantity quantity = 0;
    Price price = 0, limit = 0;
    std::array<Price, 2> legPrices{}, legTies{};
    Price relief = 0;  // how much less money each pair opened by the fill ties up than its two contracts alone
    Money amount = 0, fee = 0, tax = 0;
    Currency currency = Currency::TWD;
    int code = 0;
    std::string text;
    PlanKind planKind = PlanKind::Conditional;
    Trigger trigger;
};

}  // namespace Broker
