#pragma once

#include "protocol/feed/News.h"

#include <memory>

// A signal: a symbol has met the condition of an alert list. All panes share the same object.
struct CSignalItem : SignalEntry {
    CString alertKey;  // the alert list, such as "AL000001.TW"
    int exchange = 0;
    int tradingDate = 0;
    int stream = SignalBlock::FirstStream;
    int serial = 0;
};

using SignalItemPtr = std::shared_ptr<const CSignalItem>;
using SignalItems = std::vector<SignalItemPtr>;

// SIGNALS_KEPT: how many of the newest signals stay when the oldest are dropped. A day has more signals than anyone can
// read.
constexpr std::size_t SIGNALS_KEPT = 1000;
constexpr std::size_t MOST_SIGNALS = 1100;  // with more signals than this, the oldest are dropped
