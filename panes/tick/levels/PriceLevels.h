#pragma once

#include "platform/core/String.h"

#include <vector>

class CStockKey;

// A price of support or resistance, and what makes it one.
struct PriceLevel {
    int price = 0;
    CString key;
    CString name;
    bool isCurrent = false;  // the price is that of the last trade, or the reference price before the first trade

    bool operator==(const PriceLevel&) const = default;
};

// Prices of support and resistance, and the current price among them, highest first.
std::vector<PriceLevel> ReadPriceLevels(const CStockKey& symbol);
