// Checks and steps the price of an order.
#pragma once

#include "platform/controls/TypedNumber.h"

#include <optional>

struct COrder;

// FindNextPrice returns the valid price one tick above or below `price`. nullopt: that is beyond the day's limits, or
// the product is unknown. An order with two legs has no limits.
std::optional<double> FindNextPrice(const COrder& order, double price, bool up);
// StepPrice returns the price that is `stepsUp` ticks above `price`, or below it if negative. It stops at the day's
// limits. If there is no price yet, it returns that of the market.
double StepPrice(const COrder& order, double price, int stepsUp);

NumberRule PriceRuleOf(const COrder& order);  // the range and decimals that are valid for a price of this order
Result<double, EntryFault> ReadPrice(cstr text, const COrder& order);
CString PriceText(double price);
