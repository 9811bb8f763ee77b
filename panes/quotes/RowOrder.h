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

// CompletedOrder returns an order that begins with the positions `given`, followed by all others. It drops repeated
// positions and those outside the list.
RowOrder CompletedOrder(const std::vector<int>& given, int count);

// Moves a list position to `row`. The others keep their order.
void PinToRow(RowOrder& order, int position, int row);
