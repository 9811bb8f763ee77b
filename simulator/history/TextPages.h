#pragma once

#include "simulator/market/InstrumentTable.h"

// The pages of a page symbol, and the short notes on a Hong Kong stock. Any thread may ask.
std::vector<FixPage> TextPagesOf(const CInstrumentTable& table, const CInstrument& instrument);
