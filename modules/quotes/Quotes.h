#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"

// Today's quotes and tick series. Any thread may call, and no call waits.

// A subscription brings the events of its symbols, but no data: these are read with NyDGetQuote. Each change causes
// only one event, however many subscriptions include the symbol. `symbols` are IDs joined with ",".
using Subscription = int;  // 0: failed
Subscription NyDAddQuote(const CString& symbols);
BOOL NyDUpdateQuote(Subscription subscription, const CString& symbols);
BOOL NyDRemoveQuote(Subscription subscription);

// Posts NyDEvent::SymbolChange for the symbols again, and reports the signals of alert lists again.
void NyDUpdateData(const CString& symbols);

// The quote with its trades (TickSeries::Trades, OddTrades). No trade is copied.
QuoteSnapshot NyDGetQuote(SymbolHandle symbol);

// The series TickSeries::Minutes, ChartMinutes and MinuteStatistics; for odd lots OddMinutes.
MinuteSeries NyDGetMinutes(SymbolHandle symbol, Lot lot = Lot::Board);

// All other series: statistics of indices and contracts, volume by price, simulated matches. For MinuteStatistics, the
// values that a Minute lacks, with one record for each minute.
FieldSeries NyDGetFieldSeries(SymbolHandle symbol, int series);

// The symbol's text pages; NyDEvent::SymbolFixPageChange tells when they have changed.
std::vector<FixPage> NyDGetFixPages(SymbolHandle symbol);
