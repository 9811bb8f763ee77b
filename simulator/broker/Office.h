#pragma once

#include "simulator/broker/Ledger.h"
#include "simulator/broker/Tariff.h"

#include <functional>

namespace Broker {

// What each of the broker's businesses works with. They read the books, and change them by recording events.
struct Office {
    const IExchange& exchange;
    const Tariff& tariff;
    const CLedger& ledger;
    std::function<void(Event)> record;  // applies the event to the ledger before it returns
};

}  // namespace Broker
