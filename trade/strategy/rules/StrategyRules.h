// Defines which contracts each strategy consists of. Uses neither quotes nor windows.
#pragma once

#include "modules/trade/logic/options/OptionSeries.h"

// StrategyChain: contracts from which a rule chooses.
struct StrategyChain {
    const COptSymbolList* nearMonth = nullptr;
    const COptSymbolList* farMonth = nullptr;  // contracts of the later month, for calendar and diagonal spreads
    const CSymbolInfoFutOpt* miniFutures = nullptr;
};

struct LegRule {
    enum Kind { Call, Put, FarCall, FarPut, MiniFutures };

    // Strike: where a leg's strike lies, seen from the current price. Legs with the same value have the same strike.
    // Only a wing has its own, below or above that of the leg before it. BuildCandidates tries all strikes for Below,
    // with Above `spacing` points higher.
    enum Strike { Below, Above, AtTheMoney, LowerWing, UpperWing, NoStrike };

    char side;
    Kind kind;
    Strike strike = NoStrike;
};

struct StrategyRule {
    bool UsesStrikeSpacing() const;

    // Chooses the strikes around `price`, the price of the index. nullopt if there is no price, or if a strike is
    // missing.
    std::optional<CStrategyPack> BuildDefault(const StrategyChain& chain, double price) const;
    // Returns all possible combinations, sorted by strike, with the default one marked. nullopt if a month or the
    // future is missing.
    std::optional<CStrategyPackVector> BuildCandidates(const StrategyChain& chain, double price, int spacing) const;

    const char* name;  // name used for "ClassRule" in the broker's layout
    std::vector<LegRule> legs;
};

const StrategyRule* FindStrategyRule(cstr name);  // null if there is no such rule
