#include "panes/navigation/LinkGrid.h"

#include "platform/windows/Keys.h"

int LinkGrid::ItemAt(int row, int column) const
{
    const int item = order == Order::ByRows ? row * columns + column : column * GetRowCount() + row;
    return row >= 0 && row < GetRowCount() && column >= 0 && column < columns && item < count ? item : -1;
}

// Returns the item that `key` leads to. The arrow keys along `order` go through all items, the other two stay in their
// column or row. All four continue at the other end.
int LinkGrid::ItemAfterKey(UINT key, int item, int rowsInPage) const
{
    const bool byRows = order == Order::ByRows;
    const int across = byRows ? columns : GetRowCount();
    if (count == 0)
        return item;
    if (key == VK_SPACE || key == (byRows ? VK_RIGHT : VK_DOWN))
        return (item + 1) % count;
    if (item < 0)
        return key == VK_DOWN || key == VK_RIGHT ? 0 : item;
    if (key == (byRows ? VK_LEFT : VK_UP))
        return (item + count - 1) % count;
    if (key == (byRows ? VK_DOWN : VK_RIGHT))
        return item + across < count ? item + across : item % across;
    if (key == (byRows ? VK_UP : VK_LEFT))
        return item >= across ? item - across : item + (count - 1 - item) / across * across;
    if (key != VK_PRIOR && key != VK_NEXT)
        return item;

    int row = std::clamp(RowOf(item) + (key == VK_NEXT ? rowsInPage : -rowsInPage), 0, GetRowCount() - 1);
    while (ItemAt(row, ColumnOf(item)) < 0)
        --row;
    return ItemAt(row, ColumnOf(item));
}
