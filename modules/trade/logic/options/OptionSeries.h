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

// The contracts of one month by rising strike, a call before its put. Of futures: the month's one contract.
struct COptSymbolList : std::vector<CSymbolInfoFutOpt> {
    const CSymbolInfoFutOpt* GetOptSymbolInfo(int strike, bool isCall) const;
};

// CStrikeMonth: a product with its months.
struct CStrikeMonth {
    CString code;                        // "TXO"
    CString targetId;                    // underlying of the product: "TXO00.TF"
    std::vector<COptSymbolList> months;  // nearest first; none is empty
    CString underlyingCode;              // "TX": shared by the products on one index
    int seriesValue = 1;                 // the weight of a contract's delta

    COptSymbolList GetNearestStrikeList(double price) const;  // call and put of the nearest month
};

struct CFutOptSymbolArray : std::vector<CStrikeMonth> {
    // Reads all products of SymbolType::Option or Futures from the quote module.
    static CFutOptSymbolArray Load(int symbolType);

    // Futures are also found by any of their contracts, such as "FIMTX00.TF".
    const CStrikeMonth* LookupFromTargetID(cstr targetId) const;
    const CStrikeMonth* GetStrikeMonth(cstr symbol) const;
    const CSymbolInfoFutOpt* GetFutOptSymbolInfo(cstr symbol) const;
};

// A ratio is written by repeating a leg.
struct CStrategyPack {
    struct Leg {
        CSymbolInfoFutOpt contract;
        char side = 0;  // NyT_BS
        bool operator==(const Leg&) const = default;
    };

    std::vector<Leg> legs;
    bool isRecommended = false;

    const Leg* FindSymbol(cstr id) const;
    bool operator==(const CStrategyPack& other) const { return legs == other.legs; }
};

using CStrategyPackVector = std::vector<CStrategyPack>;
