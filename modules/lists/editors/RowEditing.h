// Editing the rows of a list box together with the vector behind them.
#pragma once

#include "platform/controls/ListBox.h"

#include <algorithm>

enum class Towards { Top = -1, Bottom = 1 };

inline bool CanMoveRows(const CListBox& box, Towards towards)
{
    const std::vector<int> rows = box.GetSelItems();
    return !rows.empty() && (towards == Towards::Top ? rows.front() > 0 : rows.back() < box.GetCount() - 1);
}

// Moves the selected items by one row. Returns their new rows.
template <class Item>
std::vector<int> MoveRows(std::vector<Item>& items, const CListBox& box, Towards towards)
{
    std::vector<int> rows = box.GetSelItems();
    if (!CanMoveRows(box, towards))
        return rows;
    if (towards == Towards::Bottom)
        std::ranges::reverse(rows);
    for (int& row : rows) {
        const int from = std::exchange(row, row + static_cast<int>(towards));
        std::swap(items[from], items[row]);
    }
    return rows;
}

// Removes the selected items. Returns the row to select next, so that the user can go on removing.
template <class Item>
std::vector<int> RemoveRows(std::vector<Item>& items, const CListBox& box)
{
    const std::vector<int> rows = box.GetSelItems();
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        items.erase(items.begin() + *row);
    if (rows.empty() || items.empty())
        return {};
    return {std::min(rows.front(), static_cast<int>(items.size()) - 1)};
}

// Inserts `added` below the last selected row, or else at the end. Returns the new rows.
template <class Item>
std::vector<int> InsertRows(std::vector<Item>& items, const CListBox& box, const std::vector<Item>& added)
{
    std::vector<int> rows = box.GetSelItems();
    if (added.empty())
        return rows;
    int row = rows.empty() ? static_cast<int>(items.size()) : rows.back() + 1;
    items.insert(items.begin() + row, added.begin(), added.end());
    rows.resize(added.size());
    std::ranges::generate(rows, [&] { return row++; });
    return rows;
}

// Shows the items in the list box. The scroll position stays, unless a row in `chosen` would be out of sight.
template <class Item, class TextOf>
void ShowRows(CListBox& box, const std::vector<Item>& items, TextOf textOf, const std::vector<int>& chosen)
{
    const int top = box.GetTopIndex();
    box.ResetContent();
    for (const Item& item : items)
        box.AddString(std::invoke(textOf, item));
    box.SetTopIndex(top);
    if (!chosen.empty())
        box.SetCurSel(chosen.front());
    for (const int row : chosen)
        box.SetSel(row);
}
