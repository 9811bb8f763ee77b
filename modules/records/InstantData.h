#pragma once

#include "modules/records/StockKey.h"

// Today's record of a data series, computed from the live quote; nullopt if the quote lacks a value. `dataType` is a
// DataType. For DataType::OpeningOrders, key "1" leaves out warrants.
std::optional<TAData> GetInstantData(const CStockKey& symbol, int dataType, cstr key = "");

// False for a data type whose values the live quote never has.
bool HasInstantData(int dataType);
