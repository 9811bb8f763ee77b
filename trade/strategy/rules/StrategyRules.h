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

    // Legs that are both Below, Above or AtTheMoney share their strike. Among the candidates, Above is a spacing higher
    // than Below. A wing lies beyond the leg before it.
    enum Strike { Below, Above, AtTheMoney, LowerWing, UpperWing, NoStrike };

    char side;
    Kind kind;
    Strike strike = NoStrike;
};

struct StrategyRule {
    bool UsesStrikeSpacing() const;

    // The legs around `price`, that of the index. nullopt without a price, or where the chain ends.
    std::optional<CStrategyPack> BuildDefault(const StrategyChain& chain, double price) const;
    // All choices by rising strike; the default is marked. nullopt when the chain lacks a month or the futures.
    std::optional<CStrategyPackVector> BuildCandidates(const StrategyChain& chain, double price, int spacing) const;

    const char* name;  // "ClassRule" in the broker's layout
    std::vector<LegRule> legs;
};

const StrategyRule* FindStrategyRule(cstr name);  // null: none
