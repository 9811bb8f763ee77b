/*
 * Cuts a symbol's bars to a period and expresses prices as percentages relative to the first bar
 * kept. Lookups go through FindAfter, a binary search that needs the bars in order of date. Dates
 * are compared by the day, week or month they belong to, so a weekly bar answers for each date in
 * its week.
 */
#include "panes/effect/EffectSeries.h"

#include "market/HistData.h"
#include "modules/utility/Frequency.h"

CEffectSeries::CEffectSeries(const CKBarSeries& bars, DateRange period)
    : m_frequency(bars.GetFrequency())
{
    // `first` is the bar whose close counts as 0 %. This is the last bar before the period. In a daily chart it is the
    // bar of the period's first day, if there is one.
    int first = bars.FindFrom({period.start, 0});
    if (first == bars.GetCount())
        return;
    if (first > 0 && !(CFrequencyUtility::IsDAdjustD(m_frequency) && bars[first].date == period.start))
        --first;

    const int lastPeriod = PeriodOf(period.end, m_frequency);
    // Bars without a positive close are left out, so GetPercent never divides by 0. If the chosen
    // first bar has none, the next bar that has one becomes the 0 % bar.
    for (int bar = first; bar < bars.GetCount() && PeriodOf(bars[bar].date, m_frequency) <= lastPeriod; ++bar)
        if (bars[bar].close > 0)
            m_bars.push_back(bars[bar]);
}

const VELHistData* CEffectSeries::FindBarByKey(int date) const
{
    const auto after = FindAfter(date);
    const bool hasIt =
        after != m_bars.begin() && PeriodOf(std::prev(after)->date, m_frequency) == PeriodOf(date, m_frequency);
    return hasIt ? &*std::prev(after) : nullptr;
}

std::optional<double> CEffectSeries::GetPercent(int price) const
{
    if (m_bars.empty() || price <= 0)
        return std::nullopt;
    // The factor 1.0 forces floating-point arithmetic. From 300 to 301 is 0.33 %, which integers
    // would cut to 0.
    return (1.0 * price - m_bars.front().close) * 100 / m_bars.front().close;
}

std::optional<double> CEffectSeries::GetPercentAt(int date) const
{
    const auto after = FindAfter(date);
    // A date past the last bar is still accepted if it lies in that bar's own week or month.
    if (after == m_bars.begin() || (after == m_bars.end() && !FindBarByKey(date)))
        return std::nullopt;
    return GetPercent(std::prev(after)->close);
}

std::vector<VELHistData>::const_iterator CEffectSeries::FindAfter(int date) const
{
    if (m_bars.empty())
        return m_bars.end();
    return std::ranges::upper_bound(m_bars, PeriodOf(date, m_frequency), {},
                                    [this](const VELHistData& bar) { return PeriodOf(bar.date, m_frequency); });
}

std::vector<int> BuildDateAxis(const std::vector<const CEffectSeries*>& all, int frequency)
{
    std::vector<int> dates;
    for (const CEffectSeries* series : all)
        std::ranges::transform(series->GetBars(), std::back_inserter(dates), &VELHistData::date);
    // Sorting must come first, because unique only merges neighbours. The earliest date of each
    // week or month remains.
    std::ranges::sort(dates);
    const auto repeated = std::ranges::unique(dates, {}, [=](int date) { return PeriodOf(date, frequency); });
    dates.erase(repeated.begin(), repeated.end());
    return dates;
}
