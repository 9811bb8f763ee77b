#pragma once

#include "platform/core/String.h"
#include "protocol/feed/Fields.h"
#include "protocol/feed/Kinds.h"
#include "protocol/feed/SpreadRule.h"

#include <array>
#include <map>
#include <memory>
#include <vector>

// Names a symbol for as long as the program runs; 0: unknown.
using SymbolHandle = int;

struct SymbolInfo {
    int exchange = 0;
    CString id;      // "2330.TW"
    CString readId;  // for a continuous contract the contract month that it stands for now; otherwise empty
    CString name;
    int type = 0;
};

// BaseAttr: attributes of a symbol that stay the same for a trading day.
struct BaseAttr : SymbolInfo {
    // start and end of each trading session, such as 8451345 for 08:45 to 13:45; -1 ends the list
    using Sessions = std::array<int, 4>;

    SymbolHandle handle = 0;
    int subType = SubType::Common;
    int decimals = 2;
    const SpreadRule* spreadRule = nullptr;  // never null; lives as long as the program
    int tradingUnit = 1;                     // shares in a lot
    int averageVolume = 0;
    Sessions sessions{-1, -1, -1, -1};
    Sessions oddSessions{-1, -1, -1, -1};
    CString subExchange;  // "T" listed, "O" over the counter
    CString currency;
    CString tradeCode;  // the code in orders; empty: not tradable
    bool hasAdjustedBars = false;

    // For futures, options and warrants only
    CString spotId;
    CString productCode;
    int multiplier = 0;       // dollars per point
    int lastTradingDate = 0;  // yyyymmdd
    int strike = 0;           // whole points or dollars
    bool isCall = false;

    std::map<int, double> numbers;    // values of further fields, such as company data; the key is the Field
    std::map<int, CString> extended;  // keys are ExtAttr values
};

using SharedAttr = std::shared_ptr<const BaseAttr>;

struct ExchangeInfo {
    int number = 0;
    CString suffix;  // for example "TW"
    CString name;
};

// A category with groups in it, or a group with symbols.
struct SymbolGroup {
    CString id;
    CString name;
    std::vector<SymbolGroup> groups;
    std::vector<CString> symbols;
};
