// The colours of quote values and symbol names, for every table and view.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CColorSet;
class CStockKey;

// AreQuotesOld: the line is down, and prices need the colour of old ones, or they would pass for live ones.
bool AreQuotesOld();

// Whether the user's choices for single fields count.
enum class UserFieldColors { Ignore, Heed };

// Choices for a field in place of a colour.
constexpr COLORREF FIELD_COLOR_BY_TREND = static_cast<COLORREF>(-2);
constexpr COLORREF FIELD_COLOR_BY_REVERSED_TREND = static_cast<COLORREF>(-3);

// A price at a limit gets the colour that is meant for the ground of GetLimitGround.
COLORREF GetQuoteFieldColor(const CColorSet& colors, const CStockKey* symbol, int field, int value,
                            UserFieldColors user = UserFieldColors::Heed);
// The box behind a price field that stands at a limit.
std::optional<COLORREF> GetLimitGround(const CColorSet& colors, const CStockKey& symbol, int field, int value);

// Up, down or neutral, for places that draw no box.
COLORREF GetPriceColor(const CColorSet& colors, const CStockKey* symbol, int price);
COLORREF GetSignColor(const CColorSet& colors, int value);

// The colour of the symbol's class; grey without the right to its exchange.
COLORREF GetSymbolNameColor(cstr id, const CColorSet* colors);
