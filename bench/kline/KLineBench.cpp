// A minute chart of more than 15,000 bars with two averages, volume and RSI in a window of 1920 x 1000. The argument is
// the index of the bar width in the settings: 21 stands for one pixel, 0 for three, and 3, the default, for eight.
#include "charts/kline/testing/TestKChart.h"

#include "charts/kline/kinds/ChartKinds.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int RSI = 1001;

struct Bench {
    explicit Bench(benchmark::State& state)
    {
        chart.m_settings.m_statusIdx = static_cast<int>(state.range(0));
        chart.GetLayout().main.bMA = {true, true};
        chart.ShowOnly({IndicatorId::Volume, RSI});
        chart.UpdateWindow();
        state.counters["bars"] = chart.GetBars().GetCount();
        state.counters["in view"] = chart.m_scrollBar.visible;
    }

    CTestMarket market;
    CTestKChart chart{"2330.TW", FREQ_1_MIN, {1920, 1000}};
};

void FullRepaint(benchmark::State& state, int mainType)
{
    Bench bench(state);
    bench.chart.m_settings.SetMainChartTypeAll(mainType);
    bench.chart.m_chart.OnSettingsChanged();
    for (auto _ : state) {
        bench.chart.m_chart.Invalidate();
        bench.chart.m_chart.UpdateWindow();
    }
}

// Measures the time from a trade in the market to its painted frame. Making and announcing the trade is included.
void TickToFrame(benchmark::State& state)
{
    Bench bench(state);
    int turn = 0;
    for (auto _ : state) {
        bench.market.Do(++turn % 2 ? "price 2330.TW 940 1" : "price 2330.TW 941 1");
        bench.chart.m_chart.UpdateWindow();
    }
}

void Scroll(benchmark::State& state)
{
    Bench bench(state);
    int turn = 0;
    for (auto _ : state) {
        bench.chart.m_chart.ScrollBars(turn++ / 100 % 2 ? 7 : -7);
        bench.chart.m_chart.UpdateWindow();
    }
}

void CrossLine(benchmark::State& state)
{
    Bench bench(state);
    bench.chart.m_chart.m_tools.ChooseTool(Tool::Inspector, bench.chart.m_chart);
    int turn = 0;
    for (auto _ : state) {
        ++turn;
        MoveMouse(bench.chart.m_chart, {500 + turn * 9 % 1000, 150 + turn % 200});
        bench.chart.m_chart.UpdateWindow();
    }
}

// KindBench: the chart of Bench, drawn as `mainType` instead of candles.
struct KindBench : Bench {
    KindBench(benchmark::State& state, int mainType)
        : Bench(state)
        , window(MakeChartWnd(mainType, chart))
    {
        chart.m_settings.SetMainChartTypeAll(mainType);
        chart.m_settings.SetInAllMainSettings(&CKChartMainSetting::OX, {1, 10, 3});
        chart.m_settings.SetCompareSymbol("2317.TW");
        chart.m_chart.ShowWindow(SW_HIDE);
        chart.m_notified = window.get();
        window->Create(&chart, 2);
        window->MoveWindow(chart.GetClientRect());
        window->Initialize();
    }
    ~KindBench()
    {
        chart.m_notified = &chart.m_chart;
        window->DestroyWindow();
    }

    std::unique_ptr<CTABaseWnd> window;
};

void KindRepaint(benchmark::State& state, int mainType)
{
    KindBench bench(state, mainType);
    for (auto _ : state) {
        bench.window->Invalidate();
        bench.window->UpdateWindow();
    }
}

void KindTick(benchmark::State& state, int mainType)
{
    KindBench bench(state, mainType);
    int turn = 0;
    for (auto _ : state) {
        bench.market.Do(++turn % 2 ? "price 2330.TW 940 1" : "price 2330.TW 941 1");
        bench.window->UpdateWindow();
    }
}

void ChangeFrequency(benchmark::State& state)
{
    Bench bench(state);
    bench.chart.ShowFrequency(FREQ_DAY);
    bench.chart.ShowSymbol("2317.TW");
    size_t turn = 0;
    std::chrono::duration<double, std::milli> slowest{};
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        bench.chart.ShowFrequency(CFrequencyUtility::ALL[turn++ % CFrequencyUtility::ALL.size()].code);
        bench.chart.m_chart.UpdateWindow();
        slowest = std::max<decltype(slowest)>(slowest, std::chrono::steady_clock::now() - start);
    }
    state.counters["slowest ms"] = slowest.count();
}

}  // namespace

BENCHMARK_CAPTURE(FullRepaint, candles, MainChart::Candles)->Arg(21)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FullRepaint, line, MainChart::CloseLine)->Arg(21)->Arg(0)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(KindRepaint, line_break, MainChart::LineBreak)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(KindRepaint, point_and_figure, MainChart::PointAndFigure)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(KindRepaint, dual_axis, MainChart::DualAxis)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(KindTick, line_break, MainChart::LineBreak)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(KindTick, point_and_figure, MainChart::PointAndFigure)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(KindTick, dual_axis, MainChart::DualAxis)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(TickToFrame)->Arg(21)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll)->Arg(21)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(CrossLine)->Arg(21)->Arg(3)->Unit(benchmark::kMillisecond);
// Runs once for each frequency: at a second run the market would have the bars at hand, and the time would be too
// short.
BENCHMARK(ChangeFrequency)->Arg(3)->Iterations(CFrequencyUtility::ALL.size())->Unit(benchmark::kMillisecond);
