#pragma once

#include "platform/core/String.h"
#include "protocol/broker/TradeCodes.h"

// What a search dialog starts from and ends with. Only the legs of a combination have a side.
struct SymbolChoice {
    CString id, name;
    char side = NyT_BS::None;
};
