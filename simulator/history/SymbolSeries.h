#pragma once

#include "simulator/market/InstrumentTable.h"

// A series of today by its number in TickSeries. Some are worked out from the trades now, others were recorded by the
// market. Any thread may ask. `today`: the instrument's snapshot.
FieldSeries SymbolSeries(const CInstrumentTable& table, const CInstrument& instrument, const QuoteSnapshot& today,
                         int series);
