// Which values of a quote are valid, and which fields a window should show.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Calendar.h"

class CStockKey;

// True for a second of the day, counted from 1. False for NO_VALUE.
constexpr bool IsValidSecondOfDay(int seconds)
{
    return seconds >= 1 && seconds <= SECONDS_PER_DAY;
}

// True if a price can have this value. Prices of futures spreads may be 0 or negative, all others must be above 0.
constexpr bool IsValidValueForKind(int value, int symbolType, int subType)
{
    return symbolType == SymbolType::Futures && subType == SubType::Spread ? value != NO_VALUE : value > 0;
}

// True if a window must show the simulated matches of an auction for this stock.
bool IsSimulatedMatchingQuote(const CStockKey* symbol);

// Returns the field that holds the simulated value during an auction. Fields without one are returned as they are.
int MapPeriodCodeToField(int field);
