#pragma once

// Short names and functions with which the tables of indicators are written.

#include "charts/formulas/Averages.h"
#include "charts/formulas/Momentum.h"
#include "charts/formulas/Ranges.h"
#include "charts/formulas/Trends.h"
#include "charts/formulas/Volumes.h"
#include "charts/formulas/ZigZag.h"
#include "charts/indicators/kinds/Kinds.h"
#include "charts/indicators/rows/Rows.h"
#include "modules/quotes/QuoteTypes.h"
#include "ui/style/Colors.h"

#include <cmath>

namespace rows {

constexpr UINT NAME = 0;  // the series has the indicator's name

inline TASeriesSpec Line(UINT text, const char* title = "{text}")
{
    return {.text = text, .title = title};
}

inline TASeriesSpec Line(UINT text, TAExpression value)
{
    return {.text = text, .value = value};
}

inline TASeriesSpec Colored(int color, TASeriesSpec series)
{
    series.color = color;
    return series;
}

inline TASeriesSpec Switched(int lineSwitch, TASeriesSpec series)
{
    series.lineSwitch = lineSwitch;
    return series;
}

// Functions for TASeriesSpec::value, which compute a series from a bar's record.
template <int k>
double Value(const TARecord& record)
{
    return record[k];
}

template <int k>
double NonZero(const TARecord& record)
{
    return record[k] != 0 ? record[k] : NAN;
}

template <int k>
double InPercent(const TARecord& record)
{
    return 100 * record[k];
}

template <int k, int less>
double Difference(const TARecord& record)
{
    return record[k] - record[less];
}

template <int k>
double Change(const TARecord& record)
{
    return record[k] - record.Before()[k];
}

// Functions that tell how many bars an indicator reads before the view.
template <int count>
int Bars(const TAParams&)
{
    return count;
}

inline int FirstPeriod(const TAParams& p)
{
    return p[0];
}

inline int LongestPeriod(const TAParams& p)
{
    return std::ranges::max(p);
}

// Returns how many bars a value smoothed over `period` needs before its start no longer matters. With fewer bars,
// values would change while the chart scrolls. The smoothing may begin only after `window` bars.
inline int BarsToSettle(int window, int period)
{
    return std::max(420, window + 16 * period);
}

inline int UntilSettled(const TAParams& p)
{
    return BarsToSettle(0, LongestPeriod(p));
}

inline int UntilStochasticSettled(const TAParams& p)
{
    return BarsToSettle(p[0], std::max(p[1], p[2]));
}

}  // namespace rows
