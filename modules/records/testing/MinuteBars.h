#pragma once

#include "modules/records/StockKey.h"
#include "modules/records/TradeSessions.h"
#include "modules/utility/Frequency.h"

// For tests: the day's bars of a minute frequency, made from the minutes that the market itself has added up.
inline std::vector<VELMinTick> AddUpMinutes(const CStockKey& symbol, int frequency)
{
    std::vector<VELMinTick> bars;
    const TradeSessions sessions = GetTradeSessions(&symbol);
    const MinuteSeries& minutes = symbol.GetMinutes();
    for (int index = 0; index < minutes.size(); ++index) {
        const Minute& minute = minutes[index];
        const int start = StartOfBar(minute.time, CFrequencyUtility::GetMinutes(frequency) * 60, sessions);
        if (bars.empty() || bars.back().seconds != start)
            bars.push_back({symbol.GetTradingDate(), start, minute.open, minute.high, minute.low});
        VELMinTick& bar = bars.back();
        bar.high = std::max(bar.high, minute.high);
        bar.low = std::min(bar.low, minute.low);
        bar.close = minute.close;
        bar.volume += minute.volume;
    }
    return bars;
}
