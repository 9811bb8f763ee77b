#pragma once

#include "simulator/history/PastDays.h"

// What is worked out for one symbol when somebody asks. Any thread may.

// By DBBlock.
std::vector<DBItem> SymbolTable(const CInstrumentTable& table, const CPastDays& past, const CInstrument& instrument,
                                int block);

// By TickSeries: those that follow from the trades, else those that the market has recorded.
FieldSeries SymbolSeries(const CInstrumentTable& table, const CInstrument& instrument, int series);
