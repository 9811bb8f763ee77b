#pragma once

#include "platform/core/String.h"
#include "protocol/broker/TradeCodes.h"

// SymbolChoice: start and result of a search dialog. Only the legs of a combination have a side.
struct SymbolChoice {
    CString id, name;
    char side = NyT_BS::None;
};
