// Which prices the chart spans. All are in the symbol's integer units.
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
    PriceRange shown;  // the range of all that is to be seen, with the reference
};

// The range holds the reference and is never flat. `percent` counts for PriceRangeMode::FixedPercent.
PriceRange ComputePriceRange(const CStockAttr& symbol, const DayPrices& day, PriceRangeMode mode, int percent);

// The levels of indices, at home and abroad, are labelled with four digits; the unit is the worth of the last.
bool HasIndexLabels(const CStockAttr& symbol);
int GetLabelUnit(int level);
