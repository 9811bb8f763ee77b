// Measurements for benchmarks that watch the running market in real time.
#pragma once

#include <benchmark/benchmark.h>
#include <chrono>
#include <functional>

using Clock = std::chrono::steady_clock;

double MillisecondsSince(Clock::time_point then);

// Reports the median and the maximum of the samples, as the counters NAME_median_ms and NAME_max_ms.
void Report(benchmark::State& state, const std::string& name, std::vector<double> samplesMs);

// ReportWaits calls `trade` a hundred times a second, and reports how long a key press would have to wait: as long as
// the message loop is busy without a break.
void ReportWaits(benchmark::State& state, const std::function<void()>& trade);

// Runs `work`. Reports how many cores this thread and the whole program used, and how many trades a second the market
// made.
void ReportLoad(benchmark::State& state, const std::function<void()>& work);
