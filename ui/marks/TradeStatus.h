#pragma once

#include "platform/core/Types.h"

#include <optional>

// The mark of a symbol whose trading is halted or delayed.
struct TradeStatus {
    UINT mark = 0;  // id of the mark's text, a single character; `text` is the id of its explanation
    UINT text = 0;
    int ink = 0;  // `ink` (text) and `ground` (background) are numbers of a colour set
    int ground = 0;
};

// Values of Field::DeferredMatch: the direction in which the price was moving.
constexpr char DEFERRED_FALLING = '1', DEFERRED_RISING = '2';

// The mark for the values of Field::State and Field::DeferredMatch; nullopt during normal trading.
std::optional<TradeStatus> GetTradeStatus(int state, int deferredMatch);
