#pragma once

#include "modules/records/StockKey.h"

// Today's record of a data series, from the live quote. `dataType` is a DataType; a key "1" asks for
// the opening orders without warrants. Nothing when the quote does not tell.
std::optional<TAData> GetInstantData(const CStockKey& symbol, int dataType, cstr key = "");

// False: the data series has no value of today.
bool HasInstantData(int dataType);
