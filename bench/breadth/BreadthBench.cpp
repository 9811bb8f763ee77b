// A page with four panes about the whole market, at 20,000 trades a second.

#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "modules/quotes/Connection.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/breadth/BarPaneWnd.h"
#include "panes/sectors/SectorPaneWnd.h"

namespace {

using namespace std::chrono_literals;

constexpr auto RUN_TIME = 10s;

// Measures how busy the windows' thread is, and the gaps between two paints. The aims: below a quarter of a core, and
// no gap above 50 ms. To measure the gaps, one pane is repainted at every frame, because the market reports only in
// bursts.
void Watch(benchmark::State& state)
{
    CTestMarket market("Clock = 20240612-100000\nTradesPerSecond = 20000");
    CTestPage page({3600, 1000});
    CPaneWnd& lights = *page.AddPane({PaneMode::Bar}).GetActivePaneWnd();
    CBarModeData allLights;
    allLights.m_barIDs = allLights.m_select = GetAllBarIDs();
    lights.ApplyModeData(&allLights);
    page.AddPane({PaneMode::Adv});
    page.AddPane({PaneMode::BidAsk});
    CSectorModeData allParts;
    allParts.m_showIdxInfo = allParts.m_showScatter = true;
    page.AddPane({PaneMode::Sector}).GetActivePaneWnd()->ApplyModeData(&allParts);
    PumpMessages();

    std::optional<Clock::time_point> lastPaint;
    std::vector<double> gaps;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& message) {
        if (message.hwnd != lights.m_hWnd)
            return;
        if (const auto before = std::exchange(lastPaint, Clock::now()))
            gaps.push_back(MillisecondsSince(*before));
        lights.InvalidateRect(CRect(0, 0, 1, 1));
    });
    ReportLoad(state, [&] {
        for (auto _ : state) {
            market.Do("run");
            RunLoopUntil([] { return false; }, RUN_TIME);
            market.Do("pause");
        }
    });
    Report(state, "paint_gap", gaps);
}

BENCHMARK(Watch)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
