#pragma once

#include "platform/core/String.h"
#include "protocol/broker/TradeCodes.h"

// The selected symbol with which a search dialog starts and ends. `side` is for the legs of combinations only.
struct SymbolChoice {
    CString id, name;
    char side = NyT_BS::None;
};
