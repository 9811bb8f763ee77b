// The user's own prices in a symbol: those of his orders, fills and alerts. All are in the symbol's integer units.
#pragma once

#include <vector>

class CStockKey;

struct ChartOrder {
    bool isBuy = false;
    bool isFilled = false;
    int time = 0;                // second of the day
    std::optional<int> price{};  // none: at the market
};

// Today's fills and the orders that still wait, of all accounts, oldest first.
std::vector<ChartOrder> LoadOrderMarks(const CStockKey& symbol);
std::vector<int> LoadAlertMarks(const CStockKey& symbol);
