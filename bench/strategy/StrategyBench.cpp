// Option strategies that are worked out over all options of the embedded market. The aim for each: below 200 ms.

#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/strategy/rules/RuleBase.h"

namespace {

struct Market {
    ~Market() { TradeHub()->Fini(); }

    CTestMarket market{"Clock = 20240612-100000"};
};

double Evaluate(const CStrategyPack& pack)
{
    std::vector<COrder> legs;
    for (const auto& [contract, side] : pack.legs)
        legs.push_back(MakeLegOrder(contract, side, 1));
    return AnalyseLegs(legs, 2, GetSmallestRemainingDays(legs)).value().stat.expectedReturn;
}

void SuggestAndAnalyse(benchmark::State& state)
{
    const Market market;
    const CRuleBase rules;
    for (auto _ : state)
        benchmark::DoNotOptimize(
            Evaluate(rules.Suggest(OptionMonth::Next, MarketCategory::RangeBound, VolatilityView::Falling).pack));
}

// Compares condors, which have four legs, at every strike price.
void CompareCondors(benchmark::State& state)
{
    const Market market;
    const CRuleBase rules;
    for (auto _ : state) {
        const auto condors = FindStrategyRule("CRule25")->BuildCandidates(rules.GetChain(OptionMonth::Near),
                                                                          rules.GetReferencePrice(), 100);
        for (const CStrategyPack& pack : condors.value())
            benchmark::DoNotOptimize(Evaluate(pack));
    }
}

}  // namespace

BENCHMARK(SuggestAndAnalyse)->Unit(benchmark::kMillisecond);
BENCHMARK(CompareCondors)->Unit(benchmark::kMillisecond);
