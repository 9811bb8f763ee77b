#pragma once

#include "panes/signals/SignalItem.h"

#include <map>

// The signals of one alert list and stream that have arrived so far. Blocks may come twice, with gaps and in any
// order.
class CSignalCallBackData {
public:
    // Returns the new signals of the block. A block of a later day replaces all signals; one of an earlier day is
    // ignored.
    SignalItems Apply(const SignalBlock& block, cstr alertKey);
    void Reset() { *this = {}; }

    SignalItems GetItems() const;  // sorted by serial

private:
    int m_tradingDate = 0;
    int m_lastDropped = 0;  // the highest serial that was dropped to make room for newer signals
    std::map<int, SignalItemPtr> m_items;
};
