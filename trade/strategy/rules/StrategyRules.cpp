#include "trade/strategy/rules/StrategyRules.h"

#include "protocol/broker/TradeCodes.h"

#include <set>

namespace {

using enum LegRule::Kind;
using enum LegRule::Strike;
constexpr char buy = NyT_BS::Buy, sell = NyT_BS::Sell;

// clang-format off
const StrategyRule rules[] = {
    // Strategies for a rising market
    {"CRule00",  {{buy, Call, Below}}},
    {"CRule01",  {{sell, Put, Below}}},
    {"CRule02",  {{sell, Call, Above}, {buy, Call, Below}}},                              // bull call spread
    {"CRule03",  {{buy, Put, Below}, {sell, Put, Above}}},                                // bull put spread
    {"CRule04",  {{buy, Call, Below}, {sell, Put, Below}}},                               // reversal
    {"CRule05",  {{buy, Call, Above}, {buy, Call, Above}, {sell, Call, Below}}},          // call back-spread
    {"CRule06",  {{buy, FarCall, Below}, {sell, Call, Above}}},                           // diagonal bull call spread
    {"CRule07",  {{buy, FarCall, Above}, {sell, Call, Below}}},                           // diagonal bear call spread
    {"CRule08",  {{buy, FarCall, Above}, {buy, FarCall, Above}, {sell, Call, Below}}},    // diagonal call back-spread
    {"CRule09",  {{buy, FarCall, Above}, {sell, Call, Above}}},                           // bullish calendar spread
    {"CRule010", {{buy, MiniFutures}, {sell, Call, Above}}},                              // covered call
    // Strategies for a falling market
    {"CRule10",  {{buy, Put, Above}}},
    {"CRule11",  {{sell, Call, Above}}},
    {"CRule12",  {{buy, Put, Above}, {sell, Put, Below}}},                                // bear put spread
    {"CRule13",  {{buy, Call, Above}, {sell, Call, Below}}},                              // bear call spread
    {"CRule14",  {{sell, Call, Above}, {buy, Put, Above}}},                               // conversion
    {"CRule15",  {{buy, Put, Below}, {buy, Put, Below}, {sell, Put, Above}}},             // put back-spread
    {"CRule16",  {{buy, FarPut, Above}, {sell, Put, Below}}},                             // diagonal bear put spread
    {"CRule17",  {{buy, FarPut, Below}, {sell, Put, Above}}},                             // diagonal bull put spread
    {"CRule18",  {{buy, FarPut, Below}, {buy, FarPut, Below}, {sell, Put, Above}}},       // diagonal put back-spread
    {"CRule19",  {{buy, FarPut, Below}, {sell, Put, Below}}},                             // bearish calendar spread
    {"CRule110", {{sell, MiniFutures}, {sell, Put, Below}}},                              // covered put
    // Strategies for a market that stays within a range
    {"CRule20",  {{sell, Call, AtTheMoney}, {sell, Put, AtTheMoney}}},                    // short straddle
    {"CRule21",  {{sell, Call, Above}, {sell, Put, Below}}},                              // short strangle
    {"CRule22",  {{sell, Call, Below}, {buy, FarCall, Below}}},                           // call calendar
    {"CRule23",  {{sell, Put, Above}, {buy, FarPut, Above}}},                             // put calendar
    {"CRule24",  {{sell, Call, AtTheMoney}, {buy, Call, LowerWing},                       // butterfly
                  {sell, Put, AtTheMoney}, {buy, Put, UpperWing}}},
    {"CRule25",  {{sell, Call, Below}, {buy, Call, LowerWing},                            // condor
                  {sell, Put, Above}, {buy, Put, UpperWing}}},
    {"CRule26",  {{buy, Call, Below}, {sell, Call, Above}, {sell, Call, Above}}},         // call ratio spread
    {"CRule27",  {{buy, Put, Above}, {sell, Put, Below}, {sell, Put, Below}}},            // put ratio spread
    // Strategies for a market that will move far, up or down
    {"CRule30",  {{buy, Call, AtTheMoney}, {buy, Put, AtTheMoney}}},                      // long straddle
    {"CRule31",  {{buy, Call, Above}, {buy, Put, Below}}},                                // long strangle
    {"CRule32",  {{buy, FarCall, Above}, {sell, Call, Above},                             // calendar strangle
                  {buy, FarPut, Below}, {sell, Put, Below}}},
};
// clang-format on

// Strikes: the strike prices chosen for the legs of a combination. 0: no leg uses this one.
struct Strikes {
    int below = 0, above = 0, atTheMoney = 0;
    int leastWing = 1;  // smallest distance of a wing from the leg before it, in points
};

bool Has(const StrategyRule& rule, LegRule::Strike strike)
{
    return std::ranges::count(rule.legs, strike, &LegRule::strike) > 0;
}

bool IsCall(const LegRule& leg)
{
    return leg.kind == Call || leg.kind == FarCall;
}

const COptSymbolList* MonthOf(const LegRule& leg, const StrategyChain& chain)
{
    return leg.kind == FarCall || leg.kind == FarPut ? chain.farMonth : chain.nearMonth;
}

bool Serves(const StrategyChain& chain, const StrategyRule& rule)
{
    return std::ranges::all_of(rule.legs, [&](const LegRule& leg) {
        return leg.kind == MiniFutures ? chain.miniFutures != nullptr : MonthOf(leg, chain) != nullptr;
    });
}

std::set<int> ListStrikes(const StrategyChain& chain)
{
    std::set<int> strikes;
    for (const COptSymbolList* month : {chain.nearMonth, chain.farMonth}) {
        for (std::size_t i = 0; month && i < month->size(); ++i)
            strikes.insert((*month)[i].strike);
    }
    return strikes;
}

// Returns the strike nearest to `price` for which `fits` is true and all legs of type `which` are listed. Of two
// equally near strikes the lower one; 0 if there is none.
template <class Fits>
int FindNearestStrike(const StrategyRule& rule, LegRule::Strike which, const StrategyChain& chain, double price,
                      Fits fits)
{
    int nearest = 0;
    for (const int strike : ListStrikes(chain)) {
        const bool isListed = std::ranges::all_of(rule.legs, [&](const LegRule& leg) {
            return leg.strike != which || MonthOf(leg, chain)->GetOptSymbolInfo(strike, IsCall(leg));
        });
        if (isListed && fits(strike) && (nearest == 0 || std::abs(strike - price) < std::abs(nearest - price)))
            nearest = strike;
    }
    return nearest;
}

const CSymbolInfoFutOpt* FindWing(const LegRule& leg, const COptSymbolList& month, int body, int leastWing)
{
    const auto distanceOf = [&](const CSymbolInfoFutOpt& c) {
        return (c.strike - body) * (leg.strike == UpperWing ? 1 : -1);
    };
    const CSymbolInfoFutOpt* wing = nullptr;
    for (const CSymbolInfoFutOpt& contract : month) {
        if (contract.isCall == IsCall(leg) && distanceOf(contract) >= leastWing
            && (!wing || distanceOf(contract) < distanceOf(*wing)))
            wing = &contract;
    }
    return wing;
}

std::optional<CStrategyPack> Build(const StrategyRule& rule, const StrategyChain& chain, const Strikes& strikes)
{
    CStrategyPack pack;
    for (const LegRule& leg : rule.legs) {
        const COptSymbolList* month = MonthOf(leg, chain);
        const CSymbolInfoFutOpt* contract = nullptr;
        switch (leg.strike) {
        case Below: contract = month->GetOptSymbolInfo(strikes.below, IsCall(leg)); break;
        case Above: contract = month->GetOptSymbolInfo(strikes.above, IsCall(leg)); break;
        case AtTheMoney: contract = month->GetOptSymbolInfo(strikes.atTheMoney, IsCall(leg)); break;
        case LowerWing:
        case UpperWing: contract = FindWing(leg, *month, pack.legs.back().contract.strike, strikes.leastWing); break;
        case NoStrike: contract = chain.miniFutures; break;
        }
        if (!contract)
            return std::nullopt;
        pack.legs.push_back({*contract, leg.side});
    }
    return pack;
}

}  // namespace

bool StrategyRule::UsesStrikeSpacing() const
{
    return (Has(*this, Below) && Has(*this, Above)) || Has(*this, LowerWing);
}

std::optional<CStrategyPack> StrategyRule::BuildDefault(const StrategyChain& chain, double price) const
{
    if (price <= 0 || !Serves(chain, *this))
        return std::nullopt;
    auto pack = Build(*this, chain,
                      {FindNearestStrike(*this, Below, chain, price, [&](int strike) { return strike <= price; }),
                       FindNearestStrike(*this, Above, chain, price, [&](int strike) { return strike > price; }),
                       FindNearestStrike(*this, AtTheMoney, chain, price, [](int) { return true; })});
    if (pack)
        pack->isRecommended = true;
    return pack;
}

std::optional<CStrategyPackVector> StrategyRule::BuildCandidates(const StrategyChain& chain, double price,
                                                                 int spacing) const
{
    if (!Serves(chain, *this))
        return std::nullopt;
    const auto recommended = BuildDefault(chain, price);
    const int gap = Has(*this, Below) && Has(*this, Above) ? spacing : 0;
    const int leastWing = Has(*this, AtTheMoney) ? std::max(spacing, 1) : 1;
    CStrategyPackVector candidates;
    for (const int strike : ListStrikes(chain)) {
        if (auto pack = Build(*this, chain, {strike, strike + gap, strike, leastWing})) {
            pack->isRecommended = pack == recommended;
            candidates.push_back(std::move(*pack));
        }
    }
    return candidates;
}

const StrategyRule* FindStrategyRule(cstr name)
{
    const auto found = std::ranges::find_if(rules, [&](const StrategyRule& rule) { return name == rule.name; });
    return found != std::end(rules) ? &*found : nullptr;
}
