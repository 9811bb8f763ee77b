#pragma once

#include "platform/core/Types.h"

// Items in columns, and how the keys move from one to another. It knows no window.
struct LinkGrid {
    enum class Order { ByRows, ByColumns };

    int GetRowCount() const { return (count + columns - 1) / columns; }
    int RowOf(int item) const { return order == Order::ByRows ? item / columns : item % GetRowCount(); }
    int ColumnOf(int item) const { return order == Order::ByRows ? item % columns : item / GetRowCount(); }
    int ItemAt(int row, int column) const;  // the item in this row and column; -1: none

    // The item that a key leads to from `item`, which may be -1. Returns `item` for a key that does not move.
    int ItemAfterKey(UINT key, int item, int rowsInPage) const;

    Order order = Order::ByRows;
    int count = 0;
    int columns = 4;  // the number of columns, at least 1
};
