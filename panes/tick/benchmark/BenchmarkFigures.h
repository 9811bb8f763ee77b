// The figures above the chart of a benchmark.
#pragma once

#include "panes/tick/board/Tables.h"

constexpr int BENCHMARK_QUOTE_COLUMNS = 3;
constexpr int BENCHMARK_QUOTE_ROWS = 2;
constexpr int MARKET_STATISTICS_ROWS = 5;  // the number of rows, including the column heads

std::vector<LabelledCell> MakeBenchmarkQuote(const CStockKey& benchmark, const CColorSet& colors);
// The statistics of a whole market: orders to buy, orders to sell, trades, and the buyers' surplus.
HeadedTable MakeMarketStatistics(const CStockKey& market, const CColorSet& colors);
