#pragma once

#include "simulator/broker/Ledger.h"
#include "simulator/broker/Tariff.h"

#include <functional>

namespace Broker {

// Office: what the broker's functions work with. They read the books, and change them only by recording events.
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
