// Futures and options by product, month and strike, and combinations of them.
#pragma once

#include "platform/core/String.h"

struct CSymbolInfoFutOpt {
    CString id, name;
    int kind = 0;  // a SymbolType
    int year = 0, month = 0;
    int lastTradingDate = 0;
    bool isCall = false;
    int strike = 0;
    int moneyPerPoint = 0;
    CString subSeries;  // the week of a weekly contract

    bool operator==(const CSymbolInfoFutOpt& other) const { return id == other.id; }
};

// The options of one month, sorted by strike, each call before its put. For futures, the only contract of the month.
struct COptSymbolList : std::vector<CSymbolInfoFutOpt> {
    const CSymbolInfoFutOpt* GetOptSymbolInfo(int strike, bool isCall) const;
};

// CStrikeMonth: a product with its months.
struct CStrikeMonth {
    CString code;                        // "TXO"
    CString targetId;                    // the underlying, such as "TXO00.TF"
    std::vector<COptSymbolList> months;  // nearest first; none is empty
    CString underlyingCode;              // such as "TX"; the same for all products on one index

    // The call and put of the nearest month whose strike is nearest to `price`
    COptSymbolList GetNearestStrikeList(double price) const;
};

struct CFutOptSymbolArray : std::vector<CStrikeMonth> {
    // Reads all products of the quote module; `symbolType` is SymbolType::Option or SymbolType::Futures.
    static CFutOptSymbolArray Load(int symbolType);

    // Finds a product by its underlying. Futures are also found by any of their contracts, such as "FIMTX00.TF".
    const CStrikeMonth* LookupFromTargetID(cstr targetId) const;
    const CStrikeMonth* GetStrikeMonth(cstr symbol) const;
    const CSymbolInfoFutOpt* GetFutOptSymbolInfo(cstr symbol) const;
};

// CStrategyPack: a combination of futures and options. A contract that counts twice has two legs.
struct CStrategyPack {
    struct Leg {
        CSymbolInfoFutOpt contract;
        char side = 0;  // bought or sold, as an NyT_BS
        bool operator==(const Leg&) const = default;
    };

    std::vector<Leg> legs;
    bool isRecommended = false;

    const Leg* FindSymbol(cstr id) const;
    bool operator==(const CStrategyPack& other) const { return legs == other.legs; }
};

using CStrategyPackVector = std::vector<CStrategyPack>;
