// The contracts of each strategy. No quotes, no windows.
#pragma once

#include "modules/trade/logic/options/OptionSeries.h"

// StrategyChain: contracts from which a rule chooses.
struct StrategyChain {
    const COptSymbolList* nearMonth = nullptr;
    const COptSymbolList* farMonth = nullptr;  // for calendar and diagonal spreads
    const CSymbolInfoFutOpt* miniFutures = nullptr;
};

struct LegRule {
    enum Kind { Call, Put, FarCall, FarPut, MiniFutures };

    // Legs with the same one of the first three share their strike. Among the candidates, Above is a spacing higher
    // than Below. A wing lies beyond the leg before it.
    enum Strike { Below, Above, AtTheMoney, LowerWing, UpperWing, NoStrike };

    char side;
    Kind kind;
    Strike strike = NoStrike;
};

struct StrategyRule {
    bool UsesStrikeSpacing() const;

    // Around the price of the index. Nothing without one, or where the chain ends.
    std::optional<CStrategyPack> BuildDefault(const StrategyChain& chain, double price) const;
    // By rising strike; the default is marked. Nothing when the chain lacks a month or the futures.
    std::optional<CStrategyPackVector> BuildCandidates(const StrategyChain& chain, double price, int spacing) const;

    const char* name;  // "ClassRule" in the broker's layout
    std::vector<LegRule> legs;
};

const StrategyRule* FindStrategyRule(cstr name);  // null: none
