#pragma once

#include "simulator/broker/Office.h"

namespace Broker {

// Settles in cash the futures and options whose last trading day lies before `tradeDate`, by that day's close of the
// index. While the close is unknown they stay open.
void SettleExpired(const Office& office, const std::string& account, int tradeDate);

// Adds the last trading days that an event of an older journal lacks. Without them its contracts would never expire.
Event WithLastTradingDates(Event event, const IExchange& exchange);

}  // namespace Broker
