/*
 * Checks the key movement of LinkGrid as plain arithmetic, without a window.
 */
#include "panes/navigation/LinkGrid.h"
#include "platform/windows/Keys.h"

#include <doctest/doctest.h>

// By rows the links lie as 0-3, 4-7 and 8-9; by columns as 0-2, 3-5, 6-8 and 9.
TEST_CASE("keys move among ten links in four columns")
{
    using enum LinkGrid::Order;
    // clang-format off
    const struct { LinkGrid::Order order; UINT key; int from, to; } cases[] = {
        {ByRows, VK_RIGHT, 9, 0}, {ByRows, VK_SPACE, -1, 0}, {ByRows, VK_LEFT, 0, 9}, {ByRows, VK_DOWN, 6, 2},
        {ByRows, VK_UP, 1, 9}, {ByRows, VK_UP, 3, 7}, {ByRows, VK_NEXT, 3, 7}, {ByRows, VK_PRIOR, 5, 1}, {ByRows, VK_UP, -1, -1},
        {ByColumns, VK_DOWN, 2, 3}, {ByColumns, VK_RIGHT, 7, 1}, {ByColumns, VK_LEFT, 0, 9}, {ByColumns, VK_LEFT, 2, 8},
        {ByColumns, VK_NEXT, 4, 5}, {ByColumns, VK_NEXT, 9, 9}, {ByColumns, VK_PRIOR, 4, 3},
    };
    // clang-format on
    for (const auto& c : cases) {
        INFO(c.key, " from ", c.from);
        // A page is 2 rows. VK_NEXT from 3 aims at row 2, which has no fourth link, and so ends at
        // 7.
        CHECK(LinkGrid{c.order, 10, 4}.ItemAfterKey(c.key, c.from, 2) == c.to);
    }
}
