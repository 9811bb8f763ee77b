// Computes the returns that a performance chart shows.
#pragma once

#include "charts/kline/bars/KBarSeries.h"
#include "panes/effect/EffectModeData.h"

// CEffectSeries: a symbol's bars within a period, and its returns since the close of the first bar. That bar usually
// comes before the period.
class CEffectSeries {
public:
    CEffectSeries() = default;
    CEffectSeries(const CKBarSeries& bars, DateRange period);

    const std::vector<VELHistData>& GetBars() const { return m_bars; }
    const VELHistData* FindBarByKey(int date) const;  // the bar of the day, week or month that contains `date`
    std::optional<double> GetPercent(int price) const;
    // GetPercentAt returns the return up to `date`, in percent. If there was no trade on that date, the bar before
    // counts. nullopt: `date` is before the first bar or after the last.
    std::optional<double> GetPercentAt(int date) const;

private:
    std::vector<VELHistData>::const_iterator FindAfter(int date) const;

    std::vector<VELHistData> m_bars;
    int m_frequency = 0;
};

// A date for each day, week or month in which any of the series has a bar.
std::vector<int> BuildDateAxis(const std::vector<const CEffectSeries*>& all, int frequency);
