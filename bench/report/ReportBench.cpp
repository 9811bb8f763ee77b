#include "platform/testing/WindowTesting.h"
#include "tests/gallery/TradesReport.h"

#include <benchmark/benchmark.h>

// A page down in 100,000 virtual rows that fill a screen, painted. The aim: below 10 ms.
static void ScrollReportByPage(benchmark::State& state)
{
    CTestWindow host({1920, 1000});
    CTradesReport report;
    report.Create(WS_VISIBLE, host.GetClientRect(), &host, 1);
    PumpMessages();
    for (auto _ : state) {
        const bool atEnd = report.GetTopIndex() + report.GetCountPerPage() >= report.GetRowCount();
        report.SendMessage(WM_VSCROLL, PackScroll(atEnd ? SB_TOP : SB_PAGEDOWN, 0));
        report.UpdateWindow();
    }
    state.counters["rows"] = report.GetCountPerPage();
}
BENCHMARK(ScrollReportByPage)->Unit(benchmark::kMillisecond);
