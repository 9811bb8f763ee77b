#pragma once

#include "protocol/feed/News.h"

#include <memory>

// A symbol has met the condition of an alert list. Shared by all who show it.
struct CSignalItem : SignalEntry {
    CString alertKey;  // the list: "AL000001.TW"
    int exchange = 0;
    int tradingDate = 0;
    int stream = SignalBlock::FirstStream;
    int serial = 0;
};

using SignalItemPtr = std::shared_ptr<const CSignalItem>;
using SignalItems = std::vector<SignalItemPtr>;

// Days' worth of signals are too many to show; these are enough to scroll through.
constexpr std::size_t SIGNALS_KEPT = 1000;
constexpr std::size_t MOST_SIGNALS = 1100;  // above this number the oldest signals are dropped
