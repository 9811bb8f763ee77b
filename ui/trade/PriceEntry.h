// Checks and steps the price of an order.
#pragma once

#include "platform/controls/TypedNumber.h"

#include <optional>

struct COrder;

// The next valid price, one tick up or down. nullopt: beyond the day's limits. Combinations have no limits.
std::optional<double> FindNextPrice(const COrder& order, double price, bool up);

NumberRule PriceRuleOf(const COrder& order);  // the range and decimals that are valid for a price of this order
Result<double, EntryFault> ReadPrice(cstr text, const COrder& order);
CString PriceText(double price);
