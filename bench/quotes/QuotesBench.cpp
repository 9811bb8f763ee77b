// Three quote tables that fill the screen, in real time. 2,000 rows are subscribed, with 20,000 trades a second in all.

#include "app/settings/SysParam.h"
#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "modules/quotes/Connection.h"
#include "panes/quotes/testing/TestQuoteTable.h"
#include "platform/testing/WindowTesting.h"
#include "ui/style/ColorSet.h"

#include <benchmark/benchmark.h>

namespace {

using namespace std::chrono_literals;

constexpr int SECONDS = 10;
constexpr int TOTAL_VOLUME_COLUMN = 6;
constexpr CSize SCREEN{1920, 1000};

// Desk: the market and its quote tables. The first table is sorted by volume, so it subscribes all rows and shows the
// busiest.
struct Desk {
    CTestMarket market{"Clock = 20240612-100000\nSymbols = 2000\nTradesPerSecond = 20000"};
    CTestWindow host{SCREEN};
    std::vector<std::unique_ptr<CTestQuoteTable>> tables;

    Desk()
    {
        LoadColorSets();
        GetSysParam().FieldAutoSort = true;
        GetSysParam().FieldAutoSortSecs = 1;
        for (int index = 0; index < 3; ++index) {
            CQuoteModeData settings = CTestQuoteTable::Showing(ListType::AllSymbols, "");
            settings.m_sortColumn = index == 0 ? TOTAL_VOLUME_COLUMN : CQuoteModeData::NO_SORT;
            settings.m_ascending = false;
            settings.m_screenStart = index * 300;
            const CRect place(SCREEN.cx * index / 3, 0, SCREEN.cx * (index + 1) / 3, SCREEN.cy);
            tables.push_back(std::make_unique<CTestQuoteTable>(host, settings, place));
        }
    }

    void Run(
        benchmark::State& state, const std::function<void()>& meanwhile = [] {})
    {
        ReportLoad(state, [&] {
            for (auto _ : state) {
                market.Do("run");
                for (const auto end = Clock::now() + SECONDS * 1s; Clock::now() < end; meanwhile())
                    RunLoopUntil([] { return false; }, 50ms);
                market.Do("pause");
            }
        });
        state.counters["rows"] = tables[0]->GetRows().GetCount();
    }
};

// Measures the load, the gaps between two paints, and the time until an event is painted. The aims: less than one core
// in all, and 50 ms for both times. To measure the gaps, the table is repainted at every frame, because the market
// reports only five times a second. The delay of a paint counts from the oldest event that it shows.
void Watch(benchmark::State& state)
{
    Desk desk;
    CTestQuoteTable& table = *desk.tables[0];
    std::optional<Clock::time_point> lastPaint, oldestEvent;
    std::vector<double> gaps, delays;
    const CMessageObserver events(WM_QUOTE_EVENT, [&](const MSG& message) {
        if (message.hwnd == table.m_hWnd && !oldestEvent && !FromParam<const NyDNotify>(message.lParam)->symbol.empty())
            oldestEvent = Clock::now();
    });
    const CMessageObserver paints(WM_PAINT, [&](const MSG& message) {
        if (message.hwnd != table.GetGrid(0).m_hWnd)
            return;
        if (const auto before = std::exchange(lastPaint, Clock::now()))
            gaps.push_back(MillisecondsSince(*before));
        if (const auto event = std::exchange(oldestEvent, std::nullopt))
            delays.push_back(MillisecondsSince(*event));
        table.GetGrid(0).InvalidateRect(CRect(0, 0, 1, 1));
    });
    desk.Run(state);
    Report(state, "paint_gap", gaps);
    Report(state, "event_to_paint", delays);
}

// Turns the mouse wheel by twenty notches a second, down the list and up again. The aim: each is painted before the
// next comes.
void TurnTheWheel(benchmark::State& state)
{
    Desk desk;
    CTestQuoteTable& table = *desk.tables[1];
    std::optional<Clock::time_point> notch;
    std::vector<double> delays;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& message) {
        if (message.hwnd == table.GetGrid(0).m_hWnd && notch)
            delays.push_back(MillisecondsSince(*std::exchange(notch, std::nullopt)));
    });
    int direction = -1;
    desk.Run(state, [&] {
        if (table.GetRows().IsOnLastPage() || table.GetRows().GetTopRow() == 0)
            direction = table.GetRows().IsOnLastPage() ? 1 : -1;
        notch = notch.value_or(Clock::now());
        table.SendMessage(WM_MOUSEWHEEL, MAKELONG(0, direction * WHEEL_DELTA));
    });
    Report(state, "notch_to_paint", delays);
}

BENCHMARK(Watch)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(TurnTheWheel)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
