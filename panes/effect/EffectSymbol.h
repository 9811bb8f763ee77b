#pragma once

#include "modules/records/StockKey.h"
#include "panes/effect/EffectSeries.h"

// A symbol with its bars up to the last trade, and its returns within a period.
struct EffectSymbol {
    // loads the quote and the bars of the symbol `id`; false: it is unknown
    bool Open(cstr id, int frequency);
    // updates the bars after a quote event; false: it concerned another symbol
    bool OnDataNotify(int event, const NyDNotify* notice);
    void Measure(DateRange period) { series = {bars, period}; }

    std::unique_ptr<CStockKey> symbol;
    CKBarSeries bars;
    CEffectSeries series;

private:
    void LoadHistory(int wantedFrequency);
    void TakeTrades();
};
