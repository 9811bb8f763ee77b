// The orders that are waiting for a symbol, by price.
#pragma once

#include "protocol/feed/Quote.h"

class CStockKey;

using CTickData = BookLevel;
using CTickDataArray = std::vector<CTickData>;  // the levels of one side, best price first

struct OrderLevels {
    std::array<CTickDataArray, 2> sides;  // the levels of the bids, then those of the asks

    int RowCount() const { return static_cast<int>(std::max(sides[0].size(), sides[1].size())); }
    int LargestVolume() const;
    double Total(int side) const;
};

OrderLevels ReadBestLevels(const CStockKey& symbol);    // all levels that the symbol publishes, including empty ones
OrderLevels BuildOrderDetail(const CStockKey& symbol);  // all waiting orders, from TickSeries::BookEntries
