#pragma once

#include "modules/records/StockKey.h"
#include "panes/effect/EffectSeries.h"

// A symbol with its bars up to the last trade, and its returns within a period.
struct EffectSymbol {
    bool Open(cstr id, int frequency);                      // false: the symbol is unknown
    bool OnDataNotify(int event, const NyDNotify* notice);  // true: the event concerned the symbol
    void Measure(DateRange period) { series = {bars, period}; }

    std::unique_ptr<CStockKey> symbol;
    CKBarSeries bars;
    CEffectSeries series;

private:
    void LoadHistory(int wantedFrequency);
    void TakeTrades();
};
