#pragma once

#include "simulator/broker/Ledger.h"
#include "simulator/broker/Tariff.h"

#include <functional>

namespace Broker {

// Office: the data that the broker's functions work with. They change the accounts and orders in `ledger` only by
// calling `record` with an event.
struct Office {
    const IExchange& exchange;
    const Tariff& tariff;
    const CLedger& ledger;
    std::function<void(Event)> record;  // applies the event to the ledger before it returns

    // Cancels the rest of an order that its customer has not cancelled. `why` is a LapseText.
    void LetLapse(const Order& order, const char* why) const
    {
        Event event(Event::Kind::Cancelled, order.request.account, order.oid);
        event.text = why;
        record(std::move(event));
    }
};

}  // namespace Broker
