#pragma once

#include "simulator/market/InstrumentTable.h"

// Today's series by TickSeries: those that follow from the trades when somebody asks, else those
// that the market has recorded. Any thread may ask. `today` is the instrument's snapshot.
FieldSeries SymbolSeries(const CInstrumentTable& table, const CInstrument& instrument, const QuoteSnapshot& today,
                         int series);
