#pragma once

#include "modules/quotes/QuoteTypes.h"

// The history of finished days, oldest first. Any thread may call, and no call waits: data that are not loaded yet give
// an empty result and are requested. When they have come, subscribed symbols get NyDEvent::HistDataChange,
// TADataChange, DBDataChange or PastDayLoaded. They also get HistDataChange when a finished day is added.

// Returns the symbol's price bars. `frequency` is a chart's frequency code. In a tick history each bar has a single
// price.
SharedSeries<VELHistData> NyDGetHistData(SymbolHandle symbol, int frequency);

// The date up to which the history is complete; 0: none.
int NyDGetHistAckDate(SymbolHandle symbol);

// Returns the quote and the trades of a past day, as they stood at its close. Without attributes if the symbol did not
// trade that day.
QuoteSnapshot NyDGetHistDailyData(SymbolHandle symbol, int date);

// The number of values in a record of the data series, 1 to 4; 0: there is no such series.
int NyDGetTADataKind(SymbolHandle symbol, int dataType, int frequency);

// Returns a data series, such as the open interest: one record for each price bar of this frequency.
std::vector<TAData> NyDGetTAData(SymbolHandle symbol, int dataType, int frequency, const CString& key);

// True while price bars (data type 0) or a data series are being loaded. Request them first: this function does not.
bool NyDLacksHistory(SymbolHandle symbol, int frequency, int dataType = 0, const CString& key = {});

std::vector<DBItem> NyDGetDBData(SymbolHandle symbol, int block);
bool NyDLacksDBData(SymbolHandle symbol, int block);  // true: requested, but not loaded yet

// Forgets the loaded data of the symbol, so that they are fetched again when next needed.
void NyDClearBuffer(SymbolHandle symbol);
