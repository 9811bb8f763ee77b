#pragma once

#include "platform/core/Types.h"

#include <optional>

// The badge of a symbol whose trading is halted or put off.
struct TradeStatus {
    UINT mark = 0;  // string ids: one character, and what it means
    UINT text = 0;
    int ink = 0;  // numbers in the colour set
    int ground = 0;
};

// Values of Field::DeferredMatch: where the price was heading.
constexpr char DEFERRED_FALLING = '1', DEFERRED_RISING = '2';

// The badge for Field::State and Field::DeferredMatch; nullopt while trading goes on as usual.
std::optional<TradeStatus> GetTradeStatus(int state, int deferredMatch);
