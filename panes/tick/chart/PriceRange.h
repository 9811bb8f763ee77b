// The price range of the tick chart. All prices are in the symbol's integer units.
#pragma once

#include "modules/records/StockAttr.h"
#include "panes/tick/TickModeData.h"

struct PriceRange {
    int low = 0;
    int high = 0;

    void Include(int price) { *this = {std::min(low, price), std::max(high, price)}; }
    bool Contains(double price) const { return low <= price && price <= high; }
    bool operator==(const PriceRange&) const = default;
};

struct DayPrices {
    int reference = 0;
    std::optional<PriceRange> limits;
    PriceRange shown;  // the range of all prices that the chart must show, including the reference
};

// Returns the range of prices that the chart spans. It includes the reference price and is never empty. `percent` is
// for PriceRangeMode::FixedPercent.
PriceRange ComputePriceRange(const CStockAttr& symbol, const DayPrices& day, PriceRangeMode mode, int percent);

// True for an index, at home or abroad: its labels have four significant digits. GetLabelUnit returns the value of 1 in
// the last of these digits.
bool HasIndexLabels(const CStockAttr& symbol);
int GetLabelUnit(int level);
