// The order of a table's rows: for each row, its position in the symbol list.
#pragma once

#include <vector>

class CStockList;

using RowOrder = std::vector<int>;

struct SortKey {
    int field = 0;
    bool ascending = true;
    bool operator==(const SortKey&) const = default;
};

RowOrder ListOrder(int count);

// Sorts by the values shown. Rows without a value come last in both directions; equal ones keep the order of the list.
RowOrder SortedOrder(const CStockList& list, SortKey key);

// The positions given, then the rest. Those outside the list, and repeats, are dropped.
RowOrder CompletedOrder(const std::vector<int>& given, int count);

// Brings a position to a row; the others close up.
void PinToRow(RowOrder& order, int position, int row);
