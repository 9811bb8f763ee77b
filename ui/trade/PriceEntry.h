// Prices as they are typed and stepped.
#pragma once

#include "platform/controls/TypedNumber.h"

#include <optional>

struct COrder;

// The next price on the grid of the order's product. None beyond the day's limits; the price of two legs has no limits.
std::optional<double> FindNextPrice(const COrder& order, double price, bool up);

NumberRule PriceRuleOf(const COrder& order);  // numbers that may be typed as the order's price
Result<double, EntryFault> ReadPrice(cstr text, const COrder& order);
CString PriceText(double price);
