// Touch orders, from the trade that triggers them to the broker's journal, and ten ladders on a very fast market.
#include "bench/support/Measures.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/testing/WindowTesting.h"
#include "simulator/host/BrokerHost.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "trade/quickorder/testing/QuickTradeDesk.h"

using namespace std::chrono_literals;

namespace {

// The folder is the first base, so it is constructed before the desk and destroyed after it.
struct Desk : CFreshDataFolder, CQuickTradeDesk {};

// Runs the program's own message loop, which sleeps when there is nothing to do.
void RunFor(std::chrono::milliseconds time)
{
    CWnd loop;
    loop.CreateMessageWindow();
    // The thread hands the call over with `PostCall` instead of ending the loop itself. It is
    // declared after `loop`, so it is joined before the window is destroyed.
    const std::jthread alarm([&] {
        std::this_thread::sleep_for(time);
        PostCall([&] { loop.EndModalLoop(0); });
    });
    loop.RunModalLoop();
}

struct JournalWatch : Broker::IBrokerListener {
    void OnAccountNews(const Broker::AccountNews&) override
    {
        // Taking the time out leaves nothing behind, so only the first news after a touch gives a
        // sample.
        if (const auto since = touchedAt.Exchange({}))
            delaysMs.push_back(MillisecondsSince(*since));
    }

    Guarded<std::optional<Clock::time_point>> touchedAt;
    std::vector<double> delaysMs;
};

void TouchToJournal(benchmark::State& state)
{
    constexpr int waiting = 1000, touches = 200;
    Desk desk;
    desk.Open(Desk::future);
    const CString symbol = COrderDraft::FindSymbol(Desk::future)->id;
    // Ten orders wait at each of the steps 100 to 199, away from the steps 5 and -5 that the
    // touches use.
    for (int count = 0; count < waiting; ++count)
        desk.Body().DoTradeMIT(NyT_BS::Buy, desk.Price(100 + count % 100));

    JournalWatch watch;
    Broker::CBroker& broker = CEmbeddedServices::Shared()->Trading().Core();
    broker.AddListener(watch);
    for (auto _ : state) {
        for (int count = 0; count < touches; ++count) {
            const int ticks = count % 2 == 0 ? 5 : -5;
            desk.Body().DoTradeMIT(ticks > 0 ? NyT_BS::Buy : NyT_BS::Sell, desk.Price(ticks));
            // The command is formatted before the thread starts, and the thread owns it. The sleep
            // gives the loop below time to start.
            const std::jthread market([&, command = fmt::format("price {} {}", symbol, desk.Price(ticks))] {
                std::this_thread::sleep_for(10ms);
                // The time must be set before the trade. Otherwise the news could arrive first and
                // find nothing to measure from.
                watch.touchedAt.Exchange(Clock::now());
                desk.Do(command);
            });
            // This leaves about 50 ms for the news. A time that is not taken before the next touch
            // is overwritten and gives no sample.
            RunFor(60ms);
        }
    }
    broker.RemoveListener(watch);
    std::ranges::sort(watch.delaysMs);
    state.counters["orders"] = static_cast<double>(broker.OrdersOf(Desk::futures).size());
    // With 200 samples the index is 200 * 99 / 100 - 1 = 197, so two samples lie above it.
    state.counters["touch_p99_ms"] = watch.delaysMs[watch.delaysMs.size() * 99 / 100 - 1];
    Report(state, "touch", watch.delaysMs);
}

// Measures the gaps between paints, with ten ladders whose symbols trade a thousand times a second. For this a tiny
// window is painted whenever the ladders are.
void TenLadders(benchmark::State& state)
{
    const char* symbols[] = {"2330", "2317", "2454", "2303", "2412", "2881", "2882", "1301", "2002", "2308"};
    Desk desk;
    std::vector<std::array<CString, 2>> trades;
    for (const char* symbol : symbols) {
        desk.Open(symbol);
        trades.push_back({fmt::format("price {}.TW {}", symbol, desk.Price(0)),
                          fmt::format("price {}.TW {}", symbol, desk.Price(1))});
    }
    // The deadlines are absolute, so a late round is made up for by the next ones. Rounds 0 to 6
    // send the first price, 7 to 13 the second, and so on. On return the thread is stopped and
    // joined before `trades` and `desk` are destroyed.
    const std::jthread market([&](std::stop_token stop) {
        auto next = Clock::now();
        for (int count = 0; !stop.stop_requested(); ++count) {
            for (const auto& pair : trades)
                desk.Do(pair[count / 7 % 2]);
            std::this_thread::sleep_until(next += 1ms);
        }
    });

    struct PaintWatch : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
        {
            if (message == WM_PAINT)
                gapsMs.push_back(MillisecondsSince(std::exchange(painted, Clock::now())));
            else if (message == WM_QUOTE_EVENT)
                Invalidate(FALSE);
            return CWnd::WindowProc(message, wParam, lParam);
        }

        Clock::time_point painted = Clock::now();
        std::vector<double> gapsMs;
    } watch;
    watch.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {0, 0, 1, 1}, &desk.Grid(), 1);
    TradeHub()->AddNotifyWnd(watch.m_hWnd);
    RunFor(1s);
    // Drops the gaps of the first second. `painted` is kept, so the next gap counts from the last
    // paint before this.
    watch.gapsMs.clear();
    for (auto _ : state)
        ReportLoad(state, [] { RunFor(5s); });
    Report(state, "paint_gap", watch.gapsMs);
}

}  // namespace

BENCHMARK(TouchToJournal)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(TenLadders)->Unit(benchmark::kMillisecond)->Iterations(1);
