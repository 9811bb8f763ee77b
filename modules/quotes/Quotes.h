#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"

// Today's quotes and tick series. Any thread may ask; everything answers at once.

// Subscriptions are counted per symbol: one event a change, however many hold it.
// They bring no picture; NyDGetQuote does. `symbols` are IDs joined with ",".
using Subscription = int;  // 0: failed
Subscription NyDAddQuote(const CString& symbols);
BOOL NyDUpdateQuote(Subscription subscription, const CString& symbols);
BOOL NyDRemoveQuote(Subscription subscription);

// Announces the symbols again with NyDEvent::SymbolChange, alert lists with their signals.
void NyDUpdateData(const CString& symbols);

// The quote with its trades (TickSeries::Trades, OddTrades). No trade is copied.
QuoteSnapshot NyDGetQuote(SymbolHandle symbol);

// TickSeries::Minutes, ChartMinutes, MinuteStatistics; of odd lots OddMinutes.
MinuteSeries NyDGetMinutes(SymbolHandle symbol, Lot lot = Lot::Board);

// Every other series: statistics of indices and contracts, volume by price, simulated matches.
// Of MinuteStatistics it has what a Minute lacks, one record for each of the minutes.
FieldSeries NyDGetFieldSeries(SymbolHandle symbol, int series);

// The symbol's text pages; NyDEvent::SymbolFixPageChange tells when they have changed.
std::vector<FixPage> NyDGetFixPages(SymbolHandle symbol);
