// The orders that wait for a symbol, price by price.
#pragma once

#include "protocol/feed/Quote.h"

class CStockKey;

using CTickData = BookLevel;
using CTickDataArray = std::vector<CTickData>;  // best first

struct OrderLevels {
    std::array<CTickDataArray, 2> sides;  // bids, asks

    int RowCount() const { return static_cast<int>(std::max(sides[0].size(), sides[1].size())); }
    int LargestVolume() const;
    double Total(int side) const;
};

OrderLevels ReadBestLevels(const CStockKey& symbol);    // as many levels as the symbol publishes, also the empty ones
OrderLevels BuildOrderDetail(const CStockKey& symbol);  // reads TickSeries::BookEntries
