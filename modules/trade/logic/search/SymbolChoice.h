#pragma once

#include "modules/trade/TradeCodes.h"
#include "platform/core/String.h"

// What a search dialog starts from and ends with. Only the legs of a combination have a side.
struct SymbolChoice {
    CString id, name;
    char side = NyT_BS::None;
};
