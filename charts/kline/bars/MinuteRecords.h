#pragma once

#include "charts/indicators/Bars.h"

class CStockKey;

// Where today's minutes of a data series come from: the fields of a tick series.
struct MinuteRecordSource {
    int dataType = 0;
    int series = 0;  // a TickSeries
    std::vector<int> fields;
    bool countsTotals = false;  // true: the fields are totals of the day, and a bar has what was added in its time
    double divisor = 1;
};

// Finds the fields from which a data series gets today's minutes. Nothing if it has no minutes for this kind of symbol.
std::optional<MinuteRecordSource> FindMinuteSource(int dataType, int symbolType);

// Fills `records` for today's bars from place `from` on.
void GetNewTAMinTickData(const CStockKey& symbol, const MinuteRecordSource& source, const TABars& bars, int from,
                         TABars& records);
