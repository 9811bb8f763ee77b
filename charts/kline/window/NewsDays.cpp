/*
 * Gives a bar the news of the days since the previous bar: Monday after Friday gets 3, the first
 * bar gets 1.
 */
#include "charts/kline/window/NewsDays.h"

#include "charts/kline/bars/KBarSeries.h"

CSymbolNewsWnd::Source NewsSourceOf(cstr symbol, const CKBarSeries& bars, int bar)
{
    if (bars.GetCount() == 0)
        return {};
    bar = std::clamp(bar, 0, bars.GetCount() - 1);
    const int date = bars[bar].date;
    const int days = bar > 0 ? DayNumberOf(date) - DayNumberOf(bars[bar - 1].date) : 1;
    return {symbol, date, std::max(days, 1), bar == bars.GetCount() - 1};
}
