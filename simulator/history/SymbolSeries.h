#pragma once

#include "simulator/market/InstrumentTable.h"

// Today's series by TickSeries: those that follow from the trades when somebody asks, else those
// that the market has recorded. Any thread may ask.
FieldSeries SymbolSeries(const CInstrumentTable& table, const CInstrument& instrument, int series);
