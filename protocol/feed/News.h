#pragma once

#include "platform/core/String.h"
#include "protocol/feed/Kinds.h"

#include <vector>

struct NewsProviderInfo {
    CString id;
    CString name;
};

struct NewsCategoryInfo {
    CString parent;  // empty at the top
    CString code;
    CString name;
};

// NewsDayInfo: a day of a provider.
struct NewsDayInfo {
    CString provider;
    int date = 0;
    int headlineCount = 0;
};

struct NewsHeadline {
    CString provider;
    int date = 0;
    int time = 0;                // hhmmss
    int sequence = 0;            // from 1 within the provider's day
    std::vector<CString> codes;  // with a "." a symbol, else a category
    CString title;
};

// The sub-type of an alert list: where its signals point.
namespace SignalTrend {
enum : int { Up = 0, Down = 1, Neither = 2 };
}

// The volume from which on the market signals single trades: a limit below it would miss trades that meet it. In lots,
// for Hong Kong in 10,000 shares.
constexpr int GetLeastSignalledVolume(int exchange)
{
    return exchange == Exchange::HongKong ? 1 : 50;
}

// A symbol met the condition of an alert list.
struct SignalEntry {
    CString symbol;
    int time = 0;  // seconds of the day
    int price = 0;
    int volume = 0;
    int totalVolume = 0;
    int reference = 0;
    int previousVolume = 0;
    char side = '0';
};

struct SignalBlock {
    enum Type { NewDay, Data };
    enum Stream { FirstStream = 24, SecondStream = 25 };
    Type type = Data;
    int exchange = 0;
    CString listCode;  // without suffix
    int tradingDate = 0;
    int firstSerial = 1;  // serials rise by 1 within a day, list and stream
    std::vector<SignalEntry> entries;
    int stream = FirstStream;
};
