// The fields of the quote panel for each type of symbol.
#pragma once

#include "platform/core/String.h"

#include <map>
#include <set>
#include <vector>

class CStockAttr;

constexpr int ORDER_RATIO_FIELD = 1000;  // buy orders divided by sell orders; no record has this field
constexpr int NO_FIELD = 0;              // leaves a cell of the panel empty

// Lists of fields are shown in `columns` columns: with two, the first half of a list is at the left, the second at the
// right.
struct PanelLayout {
    std::vector<int> upper;
    bool hasInOutBar = false;
    int bookLevels = 0;
    std::vector<int> lower = {};
    bool hasMarketButtons = false;
    bool hasBrokers = false;
    int columns = 2;
    bool isSpread = false;               // true: the fields fill the whole window; false: they begin at the top left
    std::map<int, CString> labels = {};  // labels by field, for fields that don't have the usual one
    std::set<int> sectionTitles = {};    // fields without a value: their label is a title in a frame

    CString GetLabel(int field, int symbolType) const;
    bool IsEmpty() const { return upper.empty() && !hasInOutBar; }
    int CountUpperRows() const;
    int CountLowerRows() const;  // the rows of the lower part: the in-out bar and everything below it
    int CountRows() const { return CountUpperRows() + CountLowerRows(); }
    bool operator==(const PanelLayout&) const = default;
};

// True for an index that comes with figures of its members, such as how many rise and fall.
bool HasBreadth(const CStockAttr& symbol);
// Returns the fields that the panel shows for a type of symbol; none for types that have no panel.
PanelLayout GetPanelLayout(const CStockAttr& symbol);
