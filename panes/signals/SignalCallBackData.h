#pragma once

#include "panes/signals/SignalItem.h"

#include <map>

// The signals of one alert list and stream as far as they have come. Blocks may come twice, with gaps and in any order.
class CSignalCallBackData {
public:
    // Answers what is new in the block. A later day replaces all, an earlier one counts no more.
    SignalItems Apply(const SignalBlock& block, cstr alertKey);
    void Reset() { *this = {}; }

    SignalItems GetItems() const;  // sorted by serial

private:
    int m_tradingDate = 0;
    int m_lastDropped = 0;  // the highest serial that made room for newer ones
    std::map<int, SignalItemPtr> m_items;
};
