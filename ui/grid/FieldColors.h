// The colours of quote values and symbol names, for every table and view.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CColorSet;
class CStockKey;

// AreQuotesOld: true while the connection is lost. Prices then get another colour, so that nobody takes them for live
// ones.
bool AreQuotesOld();

// UserFieldColors: whether a value gets the colour that the user has chosen for its field.
enum class UserFieldColors { Ignore, Heed };

// Special values for the colour that the user has chosen for a field.
constexpr COLORREF FIELD_COLOR_BY_TREND = static_cast<COLORREF>(-2);
constexpr COLORREF FIELD_COLOR_BY_REVERSED_TREND = static_cast<COLORREF>(-3);

// The text colour of a field. At the day's limit, the colour is meant for the background that GetLimitGround returns.
COLORREF GetQuoteFieldColor(const CColorSet& colors, const CStockKey* symbol, int field, int value,
                            UserFieldColors user = UserFieldColors::Heed);
// The background of a price that is at the day's limit; otherwise nullopt.
std::optional<COLORREF> GetLimitGround(const CColorSet& colors, const CStockKey& symbol, int field, int value);

// GetPriceColor returns the colour for a price above, below or at the reference price. Use it where a price at the
// day's limit gets no background of its own.
COLORREF GetPriceColor(const CColorSet& colors, const CStockKey* symbol, int price);
COLORREF GetSignColor(const CColorSet& colors, int value);

// The colour of the symbol's class; grey if the user has no right to the symbol's exchange.
COLORREF GetSymbolNameColor(cstr id, const CColorSet* colors);
