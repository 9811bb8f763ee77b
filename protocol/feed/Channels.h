#pragma once

#include "platform/core/String.h"

#include <map>
#include <set>

// Settings of a feed: rights from the login, and the way to its servers. The lists are joined with ",".

// From the login. The lists are joined with ",".
struct FeedRights {
    CString key;
    CString exchanges;
    CString newsProviders;
    CString applications;
};

enum class DataMode { Auto, HttpStreaming, HttpPulling, HttpAuto };

struct ConnectionInfo {
    CString pushServer;
    CString pullServer;
    int port = 0;
    DataMode dataMode = DataMode::Auto;
    int realTimeVersion = 0;
    int detectSecs = 30;  // of silence, before the server counts as not responding
    CString programVersion;
};

// May change while the real-time channel is open.
struct LineOptions {
    std::set<int> pushedExchanges;       // sent whole, not symbol by symbol
    CString substitutes;                 // "code:number;code:number": exchanges that stand in for others
    std::map<int, int> pullFrequencies;  // by exchange; count in pull mode only
    int echo = 1;                        // echo and the next three tune a network line and its watch
    int noDelay = 0;
    int echoPeriod = 100;
    CString monitorSymbol;
};

// The parts of the directory that can be fetched anew.
namespace RefreshItem {
enum : unsigned {
    NewsCategories = 0x10000,
    Configuration = 0x20000,
    ExchangeCategories = 0x80000,
    Symbols = 0x400000,  // with an exchange's number in the low bits
    Groups = 0x800000,
};
}
