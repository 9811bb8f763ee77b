#include "platform/testing/WindowTesting.h"
#include "tests/gallery/TradesReport.h"

#include <benchmark/benchmark.h>

// Scrolls by a page in a table of 100,000 rows that fills the screen, and paints it. The aim: below 10 ms.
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
