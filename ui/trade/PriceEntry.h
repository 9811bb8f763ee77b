// Prices as they are typed and stepped.
#pragma once

#include "platform/core/String.h"

#include <optional>

struct COrder;

// The next price on the grid of the order's product. None beyond the day's limits; the price of two legs has no limits.
std::optional<double> FindNextPrice(const COrder& order, double price, bool up);

// Digits with at most a sign and a point; no exponents and no words.
std::optional<double> ParsePrice(cstr text);
CString PriceText(double price);
