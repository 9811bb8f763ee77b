#pragma once

#include "simulator/market/InstrumentTable.h"

// The texts of a text page, or the short notes on a Hong Kong stock. Any thread may ask.
std::vector<FixPage> TextPagesOf(const CInstrumentTable& table, const CInstrument& instrument);
