// What the quote panel shows for each kind of symbol.
#pragma once

#include "platform/core/String.h"

#include <map>
#include <set>
#include <vector>

class CStockAttr;

constexpr int ORDER_RATIO_FIELD = 1000;  // buy orders by sell orders; no record has it
constexpr int NO_FIELD = 0;              // an empty place

// Fields stand in two columns, or one: the first half of a list at the left, the second at the right.
struct PanelLayout {
    std::vector<int> upper;
    bool hasInOutBar = false;
    int bookLevels = 0;
    std::vector<int> lower = {};
    bool hasMarketButtons = false;
    bool hasBrokers = false;
    int columns = 2;
    bool isSpread = false;               // over the whole window, in its middle; else from the top left on
    std::map<int, CString> labels = {};  // labels by field, in place of the usual ones
    std::set<int> sectionTitles = {};    // fields without a value, whose label stands in a frame

    CString GetLabel(int field, int symbolType) const;
    bool IsEmpty() const { return upper.empty() && !hasInOutBar; }
    int CountUpperRows() const;
    int CountLowerRows() const;  // counts the rows from the bar on
    int CountRows() const { return CountUpperRows() + CountLowerRows(); }
    bool operator==(const PanelLayout&) const = default;
};

bool HasBreadth(const CStockAttr& symbol);             // an index that comes with the figures of its stocks
PanelLayout GetPanelLayout(const CStockAttr& symbol);  // a layout without fields for kinds that have no panel
