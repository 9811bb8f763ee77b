#pragma once

#include "protocol/feed/Quote.h"

// Series that tell more about a symbol's order book than its quote does.

FieldSeries BookEntries(const QuoteSnapshot& stock);  // the order book with more than the five levels of the quote
FieldSeries BrokerQuotes(const QuoteSnapshot& symbol);
FieldSeries BrokerQueue(const QuoteSnapshot& hongKongStock);
