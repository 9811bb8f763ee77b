#pragma once

#include "simulator/broker/Ledger.h"
#include "simulator/broker/Tariff.h"

#include <functional>

namespace Broker {

// Office: the tools of the broker's businesses. They read the books, and change them by recording events.
struct Office {
    const IExchange& exchange;
    const Tariff& tariff;
    const CLedger& ledger;
    std::function<void(Event)> record;  // applies the event to the ledger before it returns

    // Ends what is left of an order without its customer's will; `why` is a LapseText.
    void LetLapse(const Order& order, const char* why) const
    {
        Event event(Event::Kind::Cancelled, order.request.account, order.oid);
        event.text = why;
        record(std::move(event));
    }
};

}  // namespace Broker
