// A pane of 25 small charts with volumes and a benchmark, at 20,000 trades a second.

#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/multichart/MultiChartPaneWnd.h"

namespace {

using namespace std::chrono_literals;

// Measures how busy the thread of the windows is. The aim: less than half a core.
void Watch(benchmark::State& state)
{
    CTestMarket market{"Clock = 20240612-130000\nTradesPerSecond = 20000"};
    CTestPage page{{1920, 1000}};
    auto& pane = dynamic_cast<CMultiChartPaneWnd&>(*page.AddPane({PaneMode::MultiChart}).GetActivePaneWnd());
    CMultiChartModeData settings;
    settings.m_listID.FromString("5,2330.TW,2317.TW,2454.TW,2308.TW,2382.TW,2412.TW,2881.TW,2882.TW,2303.TW,2603.TW,"
                                 "1301.TW,1303.TW,2002.TW,2886.TW,2891.TW,3711.TW,1216.TW,2357.TW,3008.TW,2884.TW,"
                                 "2885.TW,2892.TW,2609.TW,1101.TW,3231.TW");
    settings.m_col = settings.m_row = 5;
    settings.m_volChart = settings.m_mark = true;
    settings.m_markID = "TSE.TW";
    pane.ApplyModeData(&settings);
    state.counters["charts"] = static_cast<double>(pane.GetView().GetCharts().size());
    ReportLoad(state, [&] {
        for (auto _ : state) {
            market.Do("run");
            RunLoopUntil([] { return false; }, 5s);
            market.Do("pause");
        }
    });
}

BENCHMARK(Watch)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
