/*
 * Turns raw clock readings and samples into counters of a benchmark's state. ReportWaits and
 * ReportLoad each run for a stretch of real time on the calling thread, which should be the one
 * that owns the windows: its messages are pumped and its processor time is read. ReportWaits
 * passes its samples on to Report, while ReportLoad compares totals from before and after the
 * work.
 */
#include "bench/support/Measures.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "platform/windows/MessageLoop.h"

namespace {

double ProcessorSecs(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

double TradeCount()
{
    double count = 0;
    // Entries with a `readId` add nothing to the sum.
    for (const SharedAttr& attr : NyDGetAllBaseAttrs())
        count += attr->readId.empty() ? NyDGetQuote(attr->handle).trades.size() : 0;
    return count;
}

}  // namespace

double MillisecondsSince(Clock::time_point then)
{
    return std::chrono::duration<double, std::milli>(Clock::now() - then).count();
}

void Report(benchmark::State& state, const std::string& name, std::vector<double> samplesMs)
{
    if (samplesMs.empty())
        return state.SkipWithError("nothing was painted");
    std::ranges::sort(samplesMs);
    // With an even number of samples this is the upper of the middle two: of four, the third.
    state.counters[name + "_median_ms"] = samplesMs[samplesMs.size() / 2];
    state.counters[name + "_max_ms"] = samplesMs.back();
}

void ReportWaits(benchmark::State& state, const std::function<void()>& trade)
{
    using namespace std::chrono_literals;
    const std::jthread trader([&](const std::stop_token& stop) {
        for (auto next = Clock::now(); !stop.stop_requested(); std::this_thread::sleep_until(next += 10ms))
            trade();
    });
    std::vector<double> waits;
    // The pause of 1 ms lies outside the measured part, so a wait covers only the pumping.
    for (const auto end = Clock::now() + 3s; Clock::now() < end; std::this_thread::sleep_for(1ms)) {
        const auto start = Clock::now();
        PumpMessages();
        waits.push_back(MillisecondsSince(start));
    }
    Report(state, "input", waits);
}

void ReportLoad(benchmark::State& state, const std::function<void()>& work)
{
    // Trades are counted before the processor clocks are read, and after them at the end, so that
    // the counting does not add to the load.
    const double tradesBefore = TradeCount();
    const double windowBefore = ProcessorSecs(CLOCK_THREAD_CPUTIME_ID);
    const double allBefore = ProcessorSecs(CLOCK_PROCESS_CPUTIME_ID);
    const Clock::time_point start = Clock::now();
    work();
    const double seconds = MillisecondsSince(start) / 1000;
    state.counters["core_window"] = (ProcessorSecs(CLOCK_THREAD_CPUTIME_ID) - windowBefore) / seconds;
    // Covers all threads, so it can exceed 1: 10 processor seconds within 5 seconds make 2 cores.
    state.counters["core_in_all"] = (ProcessorSecs(CLOCK_PROCESS_CPUTIME_ID) - allBefore) / seconds;
    state.counters["trades_a_second"] = (TradeCount() - tradesBefore) / seconds;
}
