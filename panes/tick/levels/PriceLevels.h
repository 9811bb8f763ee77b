#pragma once

#include "platform/core/String.h"

#include <vector>

class CStockKey;

// A price worth watching, and why.
struct PriceLevel {
    int price = 0;
    CString key;
    CString name;
    bool isCurrent = false;  // the price is the last trade's; before there is a trade, the reference

    bool operator==(const PriceLevel&) const = default;
};

// Support and resistance around the current price, highest first.
std::vector<PriceLevel> ReadPriceLevels(const CStockKey& symbol);
