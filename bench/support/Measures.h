// For benchmarks that watch the running market in real time.
#pragma once

#include <benchmark/benchmark.h>
#include <chrono>
#include <functional>

using Clock = std::chrono::steady_clock;

double MillisecondsSince(Clock::time_point then);

// Reports the samples as the counters NAME_median_ms and NAME_max_ms.
void Report(benchmark::State& state, const std::string& name, std::vector<double> samplesMs);

// How long the message loop is busy at a stretch, which is how long a key would wait, with a hundred trades a second.
void ReportWaits(benchmark::State& state, const std::function<void()>& trade);

// Runs `work` and reports the cores that this thread and the whole program took, and the market's trades a second.
void ReportLoad(benchmark::State& state, const std::function<void()>& work);
