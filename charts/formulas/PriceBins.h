#pragma once

#include "charts/formulas/Formula.h"

// The volume of the bars that closed in one band of prices.
struct PriceBin {
    double Low, High, Volume;
};

// Cuts the range of the bars [from, end) into `count` equal bins, lowest first. None when the bars have no range.
std::vector<PriceBin> CalcPriceBins(const TAColumns& bars, int from, int end, int count);

// Returns the index of the bin that contains `price`, or -1. A price on a boundary belongs to the upper bin, the
// highest price to the last one.
int FindPriceBin(std::span<const PriceBin> bins, double price);
