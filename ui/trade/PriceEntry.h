// Checks and steps the price of an order.
#pragma once

#include "platform/controls/TypedNumber.h"

#include <optional>

struct COrder;

// FindNextPrice returns the valid price one tick above or below `price`. nullopt: that is beyond the day's limits, or
// the product is unknown. An order with two legs has no limits.
std::optional<double> FindNextPrice(const COrder& order, double price, bool up);

NumberRule PriceRuleOf(const COrder& order);  // the range and decimals that are valid for a price of this order
Result<double, EntryFault> ReadPrice(cstr text, const COrder& order);
CString PriceText(double price);
