#pragma once

#include "simulator/history/PastDays.h"

// A table about a symbol, by its number in DBBlock. It is worked out at each call. Any thread may ask.
std::vector<DBItem> SymbolTable(const CInstrumentTable& table, const CPastDays& past, const CInstrument& instrument,
                                int block);

// The last cash dividend. Without one in the history it is the figure in the quote, or 0.
double DividendPerShare(const CPastDays& past, const CInstrument& instrument);
