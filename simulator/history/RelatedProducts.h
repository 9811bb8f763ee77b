#pragma once

#include "simulator/history/SymbolTables.h"

// The items of DBBlock::RelatedProducts and RelatedFutures.
std::vector<DBItem> RelatedProducts(const CInstrumentTable& table, const CInstrument& instrument);
std::vector<DBItem> RelatedFutures(const CInstrumentTable& table, const CInstrument& instrument);
