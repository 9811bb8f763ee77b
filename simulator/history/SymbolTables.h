#pragma once

#include "simulator/history/PastDays.h"

// A symbol's table by DBBlock, worked out when somebody asks. Any thread may.
std::vector<DBItem> SymbolTable(const CInstrumentTable& table, const CPastDays& past, const CInstrument& instrument,
                                int block);

// The last cash dividend; for shares without such days the figure of their quote, and 0 where there is none.
double DividendPerShare(const CPastDays& past, const CInstrument& instrument);
