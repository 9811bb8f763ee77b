#pragma once

#include "simulator/history/PastDays.h"

// A symbol's table by DBBlock, worked out when somebody asks. Any thread may.
std::vector<DBItem> SymbolTable(const CInstrumentTable& table, const CPastDays& past, const CInstrument& instrument,
                                int block);
