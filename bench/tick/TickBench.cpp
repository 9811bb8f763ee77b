// Four tick panes beside three quote tables, at 20,000 trades a second.

#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "panes/quotes/testing/TestQuoteTable.h"
#include "panes/tick/chart/TickChartWnd.h"
#include "panes/tick/testing/TestTickPane.h"

namespace {

using namespace std::chrono_literals;

constexpr CSize TABLE{640, 500};
constexpr CSize PANE{960, 700};
constexpr int TOTAL_VOLUME_COLUMN = 6;
constexpr const char* LATE_IN_THE_DAY = "Clock = 20240612-130000\n";

std::vector<CString> BusiestSymbols(int count)
{
    std::vector<SharedAttr> symbols = NyDGetAllBaseAttrs();
    std::ranges::partial_sort(symbols, symbols.begin() + count, std::greater(),
                              [](const SharedAttr& attr) { return NyDGetQuote(attr->handle).trades.size(); });
    std::vector<CString> ids;
    for (const SharedAttr& attr : symbols | std::views::take(count))
        ids.push_back(attr->id);
    return ids;
}

// Measures the load, and the gaps between two paints. The aims: below one core in all, and no gap above 50 ms. To
// measure the gaps, one chart is repainted at every frame, because the market reports only in bursts.
void Watch(benchmark::State& state)
{
    CTestMarket market("Symbols = 2000\nTradesPerSecond = 20000");
    CTestWindow host({3 * TABLE.cx, TABLE.cy});
    std::vector<std::unique_ptr<CWnd>> windows;
    for (int index = 0; index < 3; ++index) {
        CQuoteModeData settings = CTestQuoteTable::Showing(ListType::AllSymbols, "");
        settings.m_sortColumn = index == 0 ? TOTAL_VOLUME_COLUMN : CQuoteModeData::NO_SORT;
        settings.m_ascending = false;
        windows.push_back(std::make_unique<CTestQuoteTable>(host, settings, CRect(CPoint(index * TABLE.cx, 0), TABLE)));
    }
    for (cstr id : BusiestSymbols(4))
        windows.push_back(std::make_unique<CTestTickPane>(id, CTestTickPane::Setup(), PANE));
    CWnd& chart = *static_cast<CTestTickPane&>(*windows.back()).GetShownView(TickKind::Chart);
    PumpMessages();

    std::optional<Clock::time_point> lastPaint;
    std::vector<double> gaps;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& message) {
        if (message.hwnd != chart.m_hWnd)
            return;
        if (const auto before = std::exchange(lastPaint, Clock::now()))
            gaps.push_back(MillisecondsSince(*before));
        chart.InvalidateRect(CRect(0, 0, 1, 1));
    });
    ReportLoad(state, [&] {
        for (auto _ : state) {
            market.Do("run");
            RunLoopUntil([] { return false; }, 10s);
            market.Do("pause");
        }
    });
    Report(state, "paint_gap", gaps);
}

// Measures the time until a new symbol is painted. The aim: below 50 ms. The argument is the chart's style.
void SwitchSymbol(benchmark::State& state)
{
    CTestMarket market(LATE_IN_THE_DAY);
    const std::vector<CString> symbols = BusiestSymbols(20);
    const auto style = static_cast<TickChartStyle>(state.range(0));
    CTestTickPane pane(
        symbols.back(), [&](CTickModeData& settings) { settings.m_chart = style; }, PANE);
    std::vector<double> times;
    for (auto _ : state) {
        const Clock::time_point start = Clock::now();
        SendSymbol(pane, symbols[times.size() % symbols.size()]);
        pane.UpdateWindow();
        times.push_back(MillisecondsSince(start));
    }
    Report(state, "switch", times);
}

// Measures the time from a trade in the market to the pixels of the chart, and the share of pixels that is painted
// anew.
void OneTrade(benchmark::State& state)
{
    CTestMarket market(LATE_IN_THE_DAY);
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Chart), PANE);
    auto& chart = static_cast<CTickChartWnd&>(*pane.GetShownView(TickKind::Chart));
    const CString trade = "price 2330.TW " + pane.GetStockKey()->GetFieldText(Field::Last) + " 1";
    for (auto _ : state) {
        market.Do(trade);
        chart.UpdateWindow();
    }

    const ChartPicture before = chart.GetPicture();
    market.Do(trade);
    for (const CRect& rect : FindChangedRects(before, chart.GetPicture(), chart.GetClientRect()))
        state.counters["repainted_percent"] += 100.0 * rect.Width() * rect.Height() / (PANE.cx * PANE.cy);
}

// Measures the time until another view is painted. The aim: below 50 ms. The argument is the kind of view.
void SwitchView(benchmark::State& state)
{
    CTestMarket market(LATE_IN_THE_DAY);
    const int kind = static_cast<int>(state.range(0));
    const char* symbol = kind == TickKind::OpeningOrders                    ? "TSE.TW"
                         : DoesTickViewSupport(kind, CStaticKey("2330.TW")) ? "2330.TW"
                                                                            : "FITXN*1.TF";
    CTestTickPane pane(symbol, OnlyKind(TickKind::Quote), PANE);
    std::vector<double> times;
    for (auto _ : state) {
        const Clock::time_point start = Clock::now();
        pane.ShowContentKind(kind);
        pane.UpdateWindow();
        times.push_back(MillisecondsSince(start));
        pane.ShowContentKind(TickKind::Quote);
    }
    Report(state, "switch", times);
}

// Measures how long a chart takes to handle one trade at the time of day in the argument. The aim: late in the day it
// takes no longer than early.
void TradeAtTime(benchmark::State& state)
{
    CTestMarket market(fmt::format("Clock = 20240612-{:06}", state.range(0)));
    CTestTickPane pane(
        "2330.TW", [](CTickModeData& settings) { settings.m_chart = TickChartStyle::Microscope; }, PANE);
    const CString trade = "price 2330.TW " + pane.GetStockKey()->GetFieldText(Field::Last) + " 1";
    for (auto _ : state)
        market.Do(trade);
}

BENCHMARK(SwitchView)
    ->ArgsProduct({{TickKind::Market, TickKind::DerivedOrders, TickKind::OddQuote, TickKind::PastDay,
                    TickKind::BlockSingles, TickKind::PreMarket, TickKind::TrialMatches, TickKind::OddChart,
                    TickKind::OddTrades, TickKind::BuyingPower, TickKind::OpeningOrders,
                    TickKind::PriceVolumeAnalysis}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20);
BENCHMARK(TradeAtTime)->Arg(90500)->Arg(132400)->Unit(benchmark::kMicrosecond)->Iterations(500);
BENCHMARK(Watch)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(SwitchSymbol)
    ->Arg(int(TickChartStyle::Minutes))
    ->Arg(int(TickChartStyle::Microscope))
    ->Unit(benchmark::kMillisecond);
BENCHMARK(OneTrade)->Unit(benchmark::kMicrosecond)->Iterations(500);

}  // namespace
