#pragma once

#include "modules/quotes/QuoteTypes.h"

// Finished days, oldest first. Any thread may ask; nothing waits. What is not at hand answers empty, and
// a subscribed symbol gets NyDEvent::HistDataChange, TADataChange, DBDataChange or PastDayLoaded when it has come.
// When a day joins the history, subscribed symbols get NyDEvent::HistDataChange.

// `frequency` is a chart's frequency code. Tick history comes as bars of one price.
SharedSeries<VELHistData> NyDGetHistData(SymbolHandle symbol, int frequency);

// The date up to which the history is complete; 0: none.
int NyDGetHistAckDate(SymbolHandle symbol);

// A past day as it stood at its close; without attributes when the symbol did not trade then.
// CMinuteBuilder makes its minutes.
QuoteSnapshot NyDGetHistDailyData(SymbolHandle symbol, int date);

// The number of values in a record of the data series, 1 to 4; 0: there is no such series.
int NyDGetTADataKind(SymbolHandle symbol, int dataType, int frequency);

// Records of a data series, as many as the frequency has bars.
std::vector<TAData> NyDGetTAData(SymbolHandle symbol, int dataType, int frequency, const CString& key);

// Whether bars (data type 0) or a data series still have to come. Ask for them first, which sends for them.
bool NyDLacksHistory(SymbolHandle symbol, int frequency, int dataType = 0, const CString& key = {});

std::vector<DBItem> NyDGetDBData(SymbolHandle symbol, int block);
bool NyDLacksDBData(SymbolHandle symbol, int block);  // asked for, and still to come

// Drops what is at hand of the symbol, so that it is fetched anew.
void NyDClearBuffer(SymbolHandle symbol);
