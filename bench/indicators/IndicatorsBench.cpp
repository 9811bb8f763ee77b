// The formulas of indicators over a million bars, and a live tick on a chart full of indicators.

#include "charts/formulas/Averages.h"
#include "charts/formulas/Momentum.h"
#include "charts/indicators/Catalog.h"
#include "charts/indicators/TASubBase.h"
#include "modules/records/StockKey.h"

#include <benchmark/benchmark.h>
#include <random>

namespace {

// Makes a random walk in which each bar after the first opens at the close of the one before. The
// fixed seed gives the same bars in each run, so that results can be compared.
TABars RandomBars(int count)
{
    std::mt19937 random(1);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    TABars bars(count);
    int close = 500000;
    for (int minute = 0; KBar & bar : bars) {
        const int open = close;
        // The close moves by -50 to 50. From an open of 500000 and a draw of 80 it becomes 500030,
        // with a high of 500030 to 500049 and a low of 499981 to 500000.
        close += below(101) - 50;
        bar = {20250314, minute++,         open, std::max(open, close) + below(20), std::min(open, close) - below(20),
               close,    1.0 * below(5000)};
    }
    return bars;
}

void Formula(benchmark::State& state, TAFormula formula, TAParams p)
{
    constexpr int COUNT = 1'000'000;
    CTASeries series(CTASeries::Input::Prices);
    // The bars are made before the loop, so their cost is not measured.
    series.Prepare(RandomBars(COUNT), 0, COUNT);
    for (auto _ : state) {
        formula(series.GetColumns(), series.GetLines(), p, {.end = COUNT});
        // Makes the compiler treat the results as read, or it could drop work that nobody uses.
        benchmark::ClobberMemory();
    }
    // Inverting the rate gives the time for one bar: 5 ms for a pass over the million bars shows
    // as 5 ns.
    state.counters["per bar"] = {COUNT, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert};
}

BENCHMARK_CAPTURE(Formula, SMA, CalcMA, {20, 0});
BENCHMARK_CAPTURE(Formula, EMA, CalcMA, {20, 1});
BENCHMARK_CAPTURE(Formula, WMA, CalcMA, {20, 2});
BENCHMARK_CAPTURE(Formula, RSI, CalcRSI, {14});
BENCHMARK_CAPTURE(Formula, KD, CalcKD, {9, 3, 3});
BENCHMARK_CAPTURE(Formula, MACD, CalcMACD, {12, 26, 9});
BENCHMARK_CAPTURE(Formula, Bands, CalcBBands, {20, 200, 200, 1});

// CFullChart: 20 indicators over 15,000 bars, of which the last 200 are in view.
class CFullChart final : public ITAChart {
public:
    static constexpr int COUNT = 15000, VIEW = 200;

    CFullChart()
    {
        for (int id : {3001, 3002, 3003, 3004, 3005, 3006, 3009, 3011, 3012, 3014,
                       3016, 1001, 1002, 1004, 1013, 1016, 1031, 1034, 2001, 2004}) {
            const TAParams p = FindTASpec(id)->defaults.value_or(TAParams{12, 26, 9, 60});
            m_indicators.push_back(CreateIndicator({.Id = id, .Text = {}, .Param = p}, *this));
        }
        // Calculates all bars once, so that Tick has a full calculation to continue from.
        CalculateAll();
    }

    void CalculateAll()
    {
        for (const auto& indicator : m_indicators)
            indicator->Calculate(m_symbol, m_bars, COUNT - 1);
    }

    void Tick()
    {
        // Flips the lowest bit, so that the price differs at each tick but never drifts: 500000,
        // 500001, 500000.
        m_bars.back().Close ^= 1;
        for (const auto& indicator : m_indicators)
            indicator->CalculateLast(m_symbol, m_bars, COUNT - 1, 0);
    }

    TAWindow GetWindow() const override { return {.view = VIEW, .shown = VIEW, .before = COUNT - VIEW}; }
    const TABars& GetKBars() const override { return m_bars; }
    COLORREF GetChartColor(int) const override { return 0; }
    bool IsLogScale() const override { return false; }
    int GetLotSize() const override { return 1; }
    bool HasVolume() const override { return true; }

private:
    CStockKey m_symbol;
    TABars m_bars = RandomBars(COUNT);
    std::vector<std::shared_ptr<CTASubBase>> m_indicators;
};

// Runs one method of CFullChart in the loop. Building the chart, with its first full calculation,
// is not timed.
void Chart(benchmark::State& state, void (CFullChart::*work)())
{
    CFullChart chart;
    for (auto _ : state)
        (chart.*work)();
}

BENCHMARK_CAPTURE(Chart, LiveTick, &CFullChart::Tick)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Chart, AllBars, &CFullChart::CalculateAll)->Unit(benchmark::kMicrosecond);

}  // namespace
