#pragma once

#include "platform/core/String.h"

#include <map>
#include <set>

// What the login allows a feed to fetch. The lists are joined with ",".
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
    int detectSecs = 30;  // silence after which the server counts as not responding
    CString programVersion;
};

// Options that may change while the real-time channel is open.
struct LineOptions {
    std::set<int> pushedExchanges;  // exchanges that send the quotes of all their symbols, not only of subscribed ones
    CString substitutes;            // "code:number;code:number": exchanges that stand in for others
    std::map<int, int> pullFrequencies;  // how often quotes are fetched in pull mode, by exchange number
    int echo = 1;  // echo, noDelay, echoPeriod and monitorSymbol tune and monitor a network connection
    int noDelay = 0;
    int echoPeriod = 100;
    CString monitorSymbol;
};

// The parts of the symbol directory that can be fetched anew.
namespace RefreshItem {
enum : unsigned {
    NewsCategories = 0x10000,
    Configuration = 0x20000,
    ExchangeCategories = 0x80000,
    Symbols = 0x400000,  // the symbols of one exchange, whose number is added in the low bits
    Groups = 0x800000,
};
}
