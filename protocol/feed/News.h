#pragma once

#include "platform/core/String.h"
#include "protocol/feed/Kinds.h"

#include <vector>

struct NewsProviderInfo {
    CString id;
    CString name;
};

struct NewsCategoryInfo {
    CString parent;  // empty for a top category
    CString code;
    CString name;
};

// How many headlines a news provider has for one day.
struct NewsDayInfo {
    CString provider;
    int date = 0;
    int headlineCount = 0;
};

struct NewsHeadline {
    CString provider;
    int date = 0;
    int time = 0;                // hhmmss
    int sequence = 0;            // number within the provider's day, counted from 1
    std::vector<CString> codes;  // a code with a "." is a symbol, any other a category
    CString title;
};

// The price direction that the signals of an alert list point to. Stored as the list's sub-type.
namespace SignalTrend {
enum : int { Up = 0, Down = 1, Neither = 2 };
}

// Returns the lowest volume at which the market signals a single trade. An alert with a lower limit would miss trades.
// In lots; for Hong Kong in units of 10,000 shares.
constexpr int GetLeastSignalledVolume(int exchange)
{
    return exchange == Exchange::HongKong ? 1 : 50;
}

// A symbol that met the condition of an alert list, with its price and volume at that moment.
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
    CString listCode;  // without the exchange's suffix
    int tradingDate = 0;
    int firstSerial = 1;  // serial number of the first of `entries`; each further one has the next number
    std::vector<SignalEntry> entries;
    int stream = FirstStream;
};
