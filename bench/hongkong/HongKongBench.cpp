// The time until all views of the Hong Kong page are painted. The aim for each benchmark: below 100 ms.

#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "panekit/framework/PaneMessages.h"
#include "panes/hongkong/HKPageWnd.h"
#include "platform/testing/WindowTesting.h"

namespace {

constexpr CSize PAGE{1900, 1000};
constexpr const char* LATE_IN_THE_DAY = "Clock = 20240612-130000\n";
constexpr const char* STOCKS[] = {"0005.HK", "0016.HK", "0388.HK", "00700.HK", "1810.HK"};

// Opens the page, then shows each of the stocks. The argument is the number of the chart tab in front.
void OpenAndSwitch(benchmark::State& state)
{
    CTestMarket market(LATE_IN_THE_DAY);
    CTestWindow window(PAGE);
    std::vector<double> openings, switches;
    for (auto _ : state) {
        const Clock::time_point start = Clock::now();
        CHKPageWnd page;
        page.Create(&window, 1);
        page.MoveWindow(window.GetClientRect());
        page.ShowStock(STOCKS[0]);
        page.ApplyTabState("1;8," + std::to_string(state.range(0)) + "#");
        page.UpdateWindow();
        openings.push_back(MillisecondsSince(start));
        for (const char* stock : STOCKS) {
            const Clock::time_point before = Clock::now();
            SendSymbol(page, stock);
            page.UpdateWindow();
            switches.push_back(MillisecondsSince(before));
        }
    }
    Report(state, "open", openings);
    Report(state, "switch", switches);
}

BENCHMARK(OpenAndSwitch)->DenseRange(0, 3)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
