#pragma once

#include "protocol/feed/Quote.h"

// Series that tell more of a symbol's book than its quote does, and agree with it.

FieldSeries BookEntries(const QuoteSnapshot& stock);  // the five levels and those behind them
FieldSeries BrokerQuotes(const QuoteSnapshot& symbol);
FieldSeries BrokerQueue(const QuoteSnapshot& hongKongStock);
