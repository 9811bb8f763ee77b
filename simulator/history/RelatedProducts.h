#pragma once

#include "simulator/history/SymbolTables.h"

// The items of DBBlock::RelatedProducts.
std::vector<DBItem> RelatedProducts(const CInstrumentTable& table, const CInstrument& instrument);
