#pragma once

#include <algorithm>
#include <optional>
#include <vector>

// Removes all but the first `kept` items, and calls `makeAgain` to append new ones. Returns the first index at which
// the list has changed.
template <class Item, class Make>
std::optional<int> RemakeTail(std::vector<Item>& items, std::ptrdiff_t kept, Make makeAgain)
{
    const std::vector<Item> tail(items.begin() + kept, items.end());
    items.resize(kept);
    makeAgain();
    const auto [was, is] = std::mismatch(tail.begin(), tail.end(), items.begin() + kept, items.end());
    return was == tail.end() && is == items.end() ? std::nullopt : std::optional(static_cast<int>(is - items.begin()));
}
