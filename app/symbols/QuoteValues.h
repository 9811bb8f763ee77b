// Which values of a quote are valid, and which fields a window should show.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Calendar.h"

class CStockKey;

// IsValidSecondOfDay and the like refuse NO_VALUE.
constexpr bool IsValidSecondOfDay(int seconds)
{
    return seconds >= 1 && seconds <= SECONDS_PER_DAY;
}

// Prices of spreads may be 0 and below; no others.
constexpr bool IsValidValueForKind(int value, int symbolType, int subType)
{
    return symbolType == SymbolType::Futures && subType == SubType::Spread ? value != NO_VALUE : value > 0;
}

// Whether a stock is to be shown by the simulated matches of an auction.
bool IsSimulatedMatchingQuote(const CStockKey* symbol);

// The field that stands for another meanwhile; most stand for themselves.
int MapPeriodCodeToField(int field);
