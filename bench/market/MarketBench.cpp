// The embedded market under load, from its trades to the symbol records of a window.

#include "modules/alerts/AlertData.h"
#include "modules/alerts/VelAlertMgr.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/History.h"
#include "modules/quotes/Quotes.h"
#include "modules/quotes/testing/Visitor.h"
#include "modules/records/StockKey.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Files.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Wnd.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/host/EmbeddedServices.h"

#include <benchmark/benchmark.h>
#include <fstream>
#include <ranges>
#include <unistd.h>

namespace {

// Measures what the market inside this process costs: starting it, catching up after days off,
// reading bars and quotes, and serving a window that follows many symbols. A CServices object
// starts the services and the quote module, and must exist before a CRecordsWnd, whose constructor
// reads the symbols and connects to the shared services. Quote events then reach the window as
// messages, and it passes them to the symbol's record and to the alerts.
constexpr int SUBSCRIBED_SYMBOLS = 2000;

// The process id keeps two runs at the same time apart. Within a process the path stays the same,
// so that Restart can start twice on the same data.
Path BenchFolder()
{
    return std::filesystem::temp_directory_path() / fmt::format("market-bench-{}", getpid());
}

// The embedded services behind the quote module, in a folder that is deleted with them.
class CServices {
public:
    explicit CServices(const std::string& settings)
        : m_services(CEmbeddedServices::Start({BenchFolder(), settings}))
    {
        NyDInitData();
    }

    ~CServices()
    {
        // The quote module is closed while the services still exist.
        NyDSFini();
        NyDFiniData();
        // Reset by hand, because a member is destroyed only after this body, when the folder would
        // already be gone.
        m_services.reset();
        std::filesystem::remove_all(BenchFolder());
    }

    void Do(std::string_view command) { m_services->Do(command); }

private:
    std::shared_ptr<CEmbeddedServices> m_services;
};

// CRecordsWnd: a window with records of SUBSCRIBED_SYMBOLS symbols. Each record handles the events about its symbol.
class CRecordsWnd : public CWnd {
public:
    CRecordsWnd()
    {
        CreateMessageWindow();
        NyDSInit(GetSafeHwnd());
        const std::vector<SharedAttr> all = NyDGetAllBaseAttrs();
        for (std::size_t i = 0; i < SUBSCRIBED_SYMBOLS; ++i) {
            // Picks entries spread evenly over the whole list: of 30000, every 15th, from 0 up to
            // 29985. With fewer entries than SUBSCRIBED_SYMBOLS some are picked twice and share a
            // record.
            const SharedAttr& attr = all[i * all.size() / SUBSCRIBED_SYMBOLS];
            CStockKey& symbol = m_records[attr->handle];
            symbol.Setup(attr);
            symbol.UpdateQuote();
        }
        ConnectAsVisitor(*CEmbeddedServices::Shared());
    }

    // The alert data was given a reference to m_alerts, so it is closed here, before the members
    // are destroyed.
    ~CRecordsWnd() override { FinitKeloSymbolAlertData(); }

    // Sets alerts on the first `count` records. All are triggered in the first seconds, and still tested at each event
    // after that.
    void SetAlerts(int count)
    {
        std::vector<AlertDefinition> alerts;
        // The map is ordered by handle, so these are the lowest handles. With a count of 0 the
        // alert data is still set up, only without alerts.
        for (const auto& [handle, record] : m_records | std::views::take(count))
            alerts.push_back(
                {.symbol = record.GetID(), .test = AlertTest::VolumeAbove, .value = 1, .repeat = AlertRepeat::Always});
        m_alerts.Init(BenchFolder(), {});
        InitKeloSymbolAlertData(m_alerts);
        GetIKeloSymbolAlertData()->SetLogin([](cstr) { return true; });
        GetIKeloSymbolAlertData()->SetOnline(true);
        m_alerts.SetAlerts(alerts);
        m_alerts.GetNewStockKey();
    }

    int m_eventCount = 0;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != WM_QUOTE_EVENT)
            return CWnd::WindowProc(message, wParam, lParam);
        const NyDNotify notice = NyDGetNotify(lParam);
        // A lookup with find adds no record for a symbol that the window doesn't follow. The
        // alerts get such an event too, and it is counted.
        if (const auto record = m_records.find(notice.handle); record != m_records.end())
            record->second.OnNyDSDataNotify(notice.event, &notice);
        m_alerts.OnNyDSDataNotify(notice.event, &notice);
        ++m_eventCount;
        return 0;
    }

private:
    std::map<SymbolHandle, CStockKey> m_records;
    CVelAlertMgr m_alerts;
};

double TradeCount()
{
    double count = 0;
    for (const SharedAttr& attr : NyDGetAllBaseAttrs()) {
        const QuoteSnapshot snapshot = NyDGetQuote(attr->handle);
        count += attr->readId.empty() ? snapshot.trades.size() + snapshot.oddTrades.size() : 0;
    }
    return count;
}

double ProcessorSecs(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

double PeakMegabytes()
{
    std::ifstream status("/proc/self/status");
    // The kernel gives the value in kB: 204800 becomes 200. It is the peak since the process
    // began, so benchmarks that ran earlier count too. Without such a line the result is 0.
    for (CString line; std::getline(status, line);) {
        if (line.starts_with("VmHWM:"))
            return ToDouble(Trimmed(line.Mid(line.Find(':') + 1))) / 1024;
    }
    return 0;
}

void Start(benchmark::State& state, const char* settings)
{
    for (auto _ : state) {
        // Only the constructor is timed. The optional lets the services end while the timing is
        // paused, and as this deletes the folder, each round starts from nothing.
        std::optional<CServices> services(std::string("Speed = 0\n") + settings);
        state.PauseTiming();
        services.reset();
        state.ResumeTiming();
    }
}

// Measures how long the market takes to start. It first ran `days` days ago, last stopped `pause` days ago, and must
// make up for the time until `time` today.
void Restart(benchmark::State& state, int days, int pause, int time)
{
    const int today = LatestTradingDay(CTime::GetCurrentTime().GetDate());
    const auto jump = [&](int daysAgo, int to) {
        return fmt::format("Do = time {}-{:06}\n", LatestTradingDay(AddDays(today, -daysAgo)), to);
    };
    for (auto _ : state) {
        state.PauseTiming();
        // This temporary object ends with its statement, so the market has stopped before the
        // measured start. Unlike CServices it leaves the folder, in which the next start finds the
        // data.
        CEmbeddedServices({BenchFolder(), "Speed = 0\n" + jump(days, 100000) + jump(pause, 100000)});
        state.ResumeTiming();
        std::optional<CServices> services("Speed = 0\n" + (time > 100000 ? jump(0, time) : ""));
        state.PauseTiming();
        services.reset();
        state.ResumeTiming();
    }
}

void FirstReadOfBars(benchmark::State& state, int frequency)
{
    CServices services("Speed = 0");
    // Each round takes the next handle, beginning with 1, so that no symbol is read twice.
    SymbolHandle symbol = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(NyDGetHistData(++symbol, frequency));
}

void ReadQuoteWithTrades(benchmark::State& state)
{
    CServices services("Speed = 0\nClock = 20250303-133000");
    const SymbolHandle symbol = NyDGetSymbol("FITXN*1.TF");
    for (auto _ : state)
        benchmark::DoNotOptimize(NyDGetQuote(symbol));
    state.counters["trades"] = NyDGetQuote(symbol).trades.size();
}

// Measures in real time how much of a processor core the window's thread uses, and how much the market.
void Load(benchmark::State& state, int alertCount)
{
    constexpr int SECONDS = 10;
    CServices services("Speed = 0\nClock = 20250303-093500\nSymbols = 30000\nTradesPerSecond = 100000");
    // Made after the services, so it is destroyed before them.
    CRecordsWnd window;
    window.SetAlerts(alertCount);
    const double tradesBefore = TradeCount();
    for (auto _ : state) {
        const double windowBefore = ProcessorSecs(CLOCK_THREAD_CPUTIME_ID);
        const double allBefore = ProcessorSecs(CLOCK_PROCESS_CPUTIME_ID);
        services.Do("run");
        RunLoopUntil([] { return false; }, std::chrono::seconds(SECONDS));
        services.Do("pause");
        // What the process used, less the window's part, is the time of all other threads. With 14
        // s in all and 4 s for the window, the two counters are 0.4 and 1.0 cores.
        const double windowSecs = ProcessorSecs(CLOCK_THREAD_CPUTIME_ID) - windowBefore;
        state.counters["window_core"] = windowSecs / SECONDS;
        state.counters["market_core"] = (ProcessorSecs(CLOCK_PROCESS_CPUTIME_ID) - allBefore - windowSecs) / SECONDS;
    }
    state.counters["trades_a_second"] = (TradeCount() - tradesBefore) / SECONDS;
    state.counters["events_a_second"] = 1.0 * window.m_eventCount / SECONDS;
    state.counters["triggered"] = GetIKeloSymbolAlertData()->GetHistory().size();
}

void WholeDay(benchmark::State& state)
{
    CServices services("Speed = 0\nClock = 20250303-084500\nSymbols = 30000\nTradesPerSecond = 620");
    // The services outlive the rounds, so a second round would go on where the first one ended.
    for (auto _ : state)
        services.Do("step 18000");
    state.counters["trades"] = TradeCount();
    state.counters["peak_MB"] = PeakMegabytes();
}

BENCHMARK_CAPTURE(Start, by_default, "")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(Start, at_the_close, "Clock = 20250303-133000")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(Start, under_load, "Symbols = 30000")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(Start, under_load_at_the_close, "Symbols = 30000\nTradesPerSecond = 100000\nClock = 20250303-133000")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
BENCHMARK_CAPTURE(Restart, next_morning, 1, 1, 100000)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(Restart, next_close, 1, 1, 133000)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(Restart, after_a_pause, 18, 18, 100000)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(Restart, after_months, 115, 1, 100000)->Unit(benchmark::kMillisecond)->Iterations(5);
// The 100 days from the first run to the last stop are made up before the timing resumes. Measured
// are the 18 days since then and the time until 133000.
BENCHMARK_CAPTURE(Restart, at_worst, 118, 18, 133000)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(FirstReadOfBars, days, FREQ_DAY)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK_CAPTURE(FirstReadOfBars, minutes, FREQ_1_MIN)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK(ReadQuoteWithTrades)->Iterations(1'000'000);
// One round only, because Load divides its totals by the length of a single round.
BENCHMARK_CAPTURE(Load, plain, 0)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(Load, with_alerts, 500)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(WholeDay)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
