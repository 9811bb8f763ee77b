#pragma once

#include "simulator/catalog/Listing.h"

// The tenors of the benchmark bill rates, in months.
constexpr int BILL_RATE_MONTHS[] = {1, 3, 6, 9, 12};

// Adds all symbols that are not traded on Taiwan's stock and futures exchanges: emerging stocks, bills, currencies and
// foreign markets.
void AddOtherMarkets(std::vector<Listing>& listings, int date);
