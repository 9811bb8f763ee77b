// What the quote panel shows for each kind of symbol.
#pragma once

#include "platform/core/String.h"

#include <vector>

class CStockAttr;

constexpr int ORDER_RATIO_FIELD = 1000;  // buy orders by sell orders; no record has it

// Fields stand in two columns: the first half of a list at the left, the second at the right.
struct PanelLayout {
    std::vector<int> upper;
    bool hasInOutBar = false;
    int bookLevels = 0;
    std::vector<int> lower = {};
    bool hasMarketButtons = false;
    bool hasBrokers = false;

    int CountUpperRows() const;
    int CountLowerRows() const;  // from the bar on
    int CountRows() const { return CountUpperRows() + CountLowerRows(); }
    bool operator==(const PanelLayout&) const = default;
};

PanelLayout GetPanelLayout(const CStockAttr& symbol);  // without fields for kinds that have no panel
CString GetFieldLabel(int field, int symbolType);
