#pragma once

#include "charts/indicators/Bars.h"

class CStockKey;

// Where today's minutes of a data series come from: the fields of a tick series.
struct MinuteRecordSource {
    int dataType = 0;
    int series = 0;  // a TickSeries
    std::vector<int> fields;
    bool countsTotals = false;  // the fields rise all day, and a bar has what came in it
    double divisor = 1;
};

// Nothing for a series that has no minutes for this kind of symbol.
std::optional<MinuteRecordSource> FindMinuteSource(int dataType, int symbolType);

// Gives the places of today from `from` on the record of their bar.
void GetNewTAMinTickData(const CStockKey& symbol, const MinuteRecordSource& source, const TABars& bars, int from,
                         TABars& records);
