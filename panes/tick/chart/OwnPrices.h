// The prices of the user's own orders, fills and alerts in a symbol, in the symbol's integer units.
#pragma once

#include <vector>

class CStockKey;

struct ChartOrder {
    bool isBuy = false;
    bool isFilled = false;
    int time = 0;                // seconds since midnight
    std::optional<int> price{};  // the order's price; nothing: a market order
};

// Today's fills and waiting orders of all the user's accounts, oldest first.
std::vector<ChartOrder> LoadOrderMarks(const CStockKey& symbol);
std::vector<int> LoadAlertMarks(const CStockKey& symbol);
