// CTASubBase: calculation and values. What the user sees of them is in TASubBaseView.cpp.

#include "charts/indicators/TASubBase.h"

#include "modules/records/StockKey.h"

#include <cmath>

CTASubBase::CTASubBase(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
    : m_spec(spec)
    , m_argument(argument)
    , m_owner(owner)
    , m_series(spec.data.type != 0 ? CTASeries::Input::Records : CTASeries::Input::Prices)
{
}

int CTASubBase::GetLookBackBars() const
{
    return m_spec.lookBack ? std::max(m_spec.lookBack(m_argument.Param), 0) : 1;
}

void CTASubBase::Calculate(const CStockKey& symbol, const TABars& bars, int lastSlot)
{
    m_series.Clear();
    m_origin = 0;
    m_series.Prepare(bars, 0, std::min(GetLoadedBars(), static_cast<int>(bars.size())));
    m_origin = FindOrigin(lastSlot);
    RunPass(symbol, 0);
}

void CTASubBase::CalculateLast(const CStockKey& symbol, const TABars& bars, int lastSlot, int newBars)
{
    const int start = GetLoadedBars() - newBars - 1;
    if (m_series.Prepare(bars, start, GetLoadedBars()) && FindOrigin(lastSlot) == m_origin)
        RunPass(symbol, start);
    else
        Calculate(symbol, bars, lastSlot);
}

void CTASubBase::RunPass(const CStockKey& symbol, int start)
{
    RunFormula(symbol, {start, m_series.GetBarCount(), m_origin, std::pow(10, std::max(symbol.GetDecimalPt(), 0))});
}

void CTASubBase::RunFormula(const CStockKey&, const TAPass& pass)
{
    const TAColumns columns = m_series.GetColumns();
    if (m_spec.formula)
        return m_spec.formula(columns, m_series.GetLines(), m_argument.Param, pass);
    for (int line = 0; const TASeriesSpec& series : m_spec.series)
        CalcExpression(columns, m_series.GetLines()[line++], series.value, pass);
}

int CTASubBase::GetLoadedBars() const
{
    const TAWindow window = m_owner.GetWindow();
    return window.before + window.shown + window.after;
}

int CTASubBase::FindOrigin(int lastSlot) const
{
    // The origin, from which running totals are counted, is a multiple of `period` in the whole history. So it stays
    // the same while the chart scrolls a little.
    const auto lastMultipleOf = [&](int period) {
        const TAWindow window = m_owner.GetWindow();
        return std::max(window.before + window.view - 1 - lastSlot % period, 0);
    };
    switch (m_spec.origin) {
    case TAOrigin::YearStart: return GetYearStartBar(lastSlot - m_owner.GetWindow().view + 1);
    case TAOrigin::Every300Bars: return lastMultipleOf(300);
    case TAOrigin::Every420Bars: return lastMultipleOf(420);
    default: return 0;
    }
}

// GetYearStartBar returns the first bar of the year in which the view starts. If the bars are not loaded that far back,
// as for minutes, it returns a bar before the view that stays the same while the chart scrolls a little.
int CTASubBase::GetYearStartBar(int firstSlot) const
{
    const TABars& bars = m_owner.GetKBars();
    const int firstShown = m_owner.GetWindow().before;
    if (firstShown >= std::ssize(bars))
        return 0;
    const int newYear = bars[firstShown].Date / 10000 * 10000;
    if (m_origin > 0 && m_origin <= firstShown && bars[m_origin].Date > newYear)
        return m_origin;
    const auto start =
        std::find_if(bars.begin(), bars.begin() + firstShown, [&](const KBar& bar) { return bar.Date > newYear; });
    const bool isYearStartLoaded = start != bars.begin() || firstSlot <= firstShown;
    return isYearStartLoaded ? static_cast<int>(start - bars.begin())
                             : std::max(firstShown - firstSlot % std::max(GetLookBackBars(), 1), 0);
}

bool CTASubBase::CountsFromLastBar() const
{
    return m_spec.origin != TAOrigin::FirstBar && m_origin >= GetSeriesSize() - 1;
}

bool CTASubBase::IsSeriesShown(int series) const
{
    const int lineSwitch = series < std::ssize(m_spec.series) ? m_spec.series[series].lineSwitch : TASeriesSpec::ALWAYS;
    return lineSwitch == TASeriesSpec::ALWAYS || m_argument.ShowLine[lineSwitch];
}

double CTASubBase::GetValue(int series, int bar) const
{
    const double value = m_series.GetValue(series, bar);
    const bool isValid =
        m_spec.validity == TAValidity::Any || value > 0 || (value == 0 && m_spec.validity == TAValidity::NotNegative);
    return isValid ? value : TA_EMPTY;
}

TARange CTASubBase::GetDataRange(int series, int first, int last) const
{
    TARange range;
    for (int bar = first; bar <= last; ++bar)
        if (const double value = GetValue(series, bar); value != TA_EMPTY)
            range = range.With(value);
    return range;
}

TARange CTASubBase::GetValueRange(int first, int last) const
{
    return CalcStyleRange(GetDrawStyle(), *this, first, last);
}

std::vector<TAPoint> CTASubBase::GetShownPoints(const TADraw& draw, int series) const
{
    // Only a futures spread can really have a price of 0 or less.
    const double tooLow = draw.symbol.IsSpread() ? TA_EMPTY : 0;
    const TABars& bars = m_owner.GetKBars();
    const auto isTraded = [&](const KBar& bar) { return std::min({bar.Open, bar.High, bar.Low, bar.Close}) > tooLow; };
    const auto isShown = [&](int bar) {
        return GetValue(series, bar) != TA_EMPTY && (bar >= GetSeriesSize() || isTraded(bars[bar]));
    };

    // Lines cross the edges of the painted strip, so the nearest points outside it are needed, too.
    const int first = std::max(draw.first, 0), last = std::min<int>(draw.last, bars.size() - 1);
    int from = std::max(first, std::min(draw.firstPainted, last)), to = std::min(last, draw.lastPainted);
    while (from > first && !isShown(from))
        --from;
    while (to < last && !isShown(to))
        ++to;

    std::vector<TAPoint> points;
    for (int bar = from; bar <= to; ++bar)
        if (isShown(bar))
            points.push_back({bar, GetValue(series, bar)});
    return points;
}
