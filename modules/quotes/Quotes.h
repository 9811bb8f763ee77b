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

// Announces the symbols as changed, so that all windows read them again. For an alert list, reports its signals again.
void NyDUpdateData(const CString& symbols);

// The quote with its trades (TickSeries::Trades, OddTrades). No trade is copied.
QuoteSnapshot NyDGetQuote(SymbolHandle symbol);

// The series TickSeries::Minutes, ChartMinutes and MinuteStatistics; for odd lots OddMinutes.
MinuteSeries NyDGetMinutes(SymbolHandle symbol, Lot lot = Lot::Board);

// Returns any other series of today by its TickSeries number, such as the volume by price. MinuteStatistics has one
// record a minute, with the values that a Minute lacks.
FieldSeries NyDGetFieldSeries(SymbolHandle symbol, int series);

// The symbol's text pages; NyDEvent::SymbolFixPageChange tells when they have changed.
std::vector<FixPage> NyDGetFixPages(SymbolHandle symbol);
