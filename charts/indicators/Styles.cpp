/*
 * Turns a TAStyle into an axis range and into drawing calls. CalcStyleRange comes first:
 * CTASubBase builds the value axis of a sub-chart from its result, and the painter handed to
 * DrawStyle later scales by that axis. DrawStyle makes a short-lived CStyleDrawing, which fetches
 * the points of the series and passes them to the painter. Styles that need a second scale derive
 * it while drawing, from the data of the view. A change to what a style draws may therefore need a
 * matching change to its range here.
 */
#include "charts/indicators/Styles.h"

#include "charts/indicators/TASubBase.h"
#include "ui/style/Colors.h"

namespace {

// Enlarges the scales that are made while drawing, so that the highest value stays clear of the
// edge: a maximum of 50 gives a scale up to 55.
constexpr double HEADROOM = 1.1;

// Draws one indicator in one view, with a function for each TAStyle.
class CStyleDrawing {
public:
    // Keeps references to its arguments, so it must not outlive the DrawStyle call that creates
    // it.
    CStyleDrawing(const CTASubBase& indicator, const TADraw& draw, const CSeriesPainter& painter)
        : m_indicator(indicator)
        , m_draw(draw)
        , m_painter(painter)
        , m_lastSeries(indicator.GetSeriesCount() - 1)
    {
    }

    void Lines() const { DrawLines(m_painter, 0, m_lastSeries); }

    void GappedLine() const
    {
        // Bars without a value are missing from the points, so a gap shows as a jump in the bar
        // numbers.
        const std::vector<TAPoint> points = Points(0);
        const auto isGap = [](TAPoint a, TAPoint b) { return b.bar != a.bar + 1; };
        for (auto start = points.begin(); start != points.end();) {
            // adjacent_find stops at the last point before a gap, and one step further is the end
            // of the run. Without a gap it returns end(), where the bound of next() holds it. Bars
            // 3, 4, 7, 8 give the runs 3-4 and 7-8.
            const auto end = std::ranges::next(std::adjacent_find(start, points.end(), isGap), 1, points.end());
            m_painter.DrawPolyline({start, end}, m_indicator.GetSeriesColor(0));
            start = end;
        }
    }

    void Crosses() const
    {
        for (TAPoint point : Points(0))
            m_painter.DrawCross(point, m_indicator.GetSeriesColor(0));
    }

    void TwoScales() const
    {
        // Both series share this scale, and a hidden one still counts, so switching one line off
        // does not move the other.
        const TARange own = Range(0).With(Range(1));
        DrawLines(m_painter.WithRange({own.max * HEADROOM, own.min}), 0, 1);
        DrawLines(m_painter, 2, 2);
    }

    void Histogram(int up, int down) const
    {
        // The bars go first so that the lines stay visible over them. With a single series, the
        // line loop runs from 0 to -1 and draws nothing.
        DrawSignedBars(m_painter, m_lastSeries, up, down);
        DrawLines(m_painter, 0, m_lastSeries - 1);
    }

    void OwnHistogram() const
    {
        // If the bars are all 0, their scale would reach from 0 to 0 and have no height, so they
        // are left out. The lines use the axis and are drawn regardless.
        if (Range(m_lastSeries) != TARange{0, 0})
            DrawSignedBars(AroundZero(Range(m_lastSeries)), m_lastSeries, Color::PriceUp, Color::PriceDown);
        DrawLines(m_painter, 0, m_lastSeries - 1);
    }

    void UpAndDown() const
    {
        DrawSignedBars(m_painter, 0, Color::KChartBarPriceUp, Color::KChartBarPriceUp);
        // Series 1 holds its amounts as positive numbers when they should hang below 0, so the
        // sign is turned for drawing: 30 is drawn as -30.
        for (TAPoint point : Points(1))
            m_painter.DrawZeroBar({point.bar, -point.value}, Color::KChartBarPriceDown);
        DrawLines(m_painter, 2, 2);
    }

    void TwoBars() const
    {
        DrawSignedBars(m_painter, 0, Color::KChartBarPriceUp, Color::KChartBarPriceUp);
        DrawSignedBars(m_painter, 1, Color::KChartBarPriceDown, Color::KChartBarPriceDown);
    }

    // Piles the positive values of a bar on top of each other, in the order of the series. Values
    // 3, -1 and 2 give boxes from 0 to 3 and from 3 to 5. CalcStackedRange must add up by the same
    // rule, or the pile would not fit the axis.
    void Stacked() const
    {
        for (TAPoint point : Points(0)) {
            double base = 0;
            for (int series = 0; series <= m_lastSeries; ++series)
                if (const double value = m_indicator.GetValue(series, point.bar); value > 0) {
                    m_painter.DrawBox(point.bar, base, base + value, m_indicator.GetSeriesColor(series));
                    base += value;
                }
        }
    }

    void Volume() const
    {
        // Without a positive volume in the view, the lines are left out as well.
        if (Range(0).max <= 0)
            return;
        for (TAPoint point : Points(0))
            if (point.value > 0)
                m_painter.DrawColumn(point, GetPriceMoveColor(point.bar));
        DrawLines(m_painter, 1, m_lastSeries);
    }

    void TrendColumns() const
    {
        // An unchanged value keeps the colour of its last move, which may lie before the view.
        const std::vector<TAPoint> points = Points(0);
        if (points.empty())
            return;
        double before = TA_EMPTY;
        // Walks back over empty and equal values to the last different one. With 5, 7, 7 and a
        // first point of 7, it stops at 5 and the column is coloured as a rise. If it finds none,
        // the colour is PriceUp.
        for (int bar = points[0].bar - 1; bar >= 0 && (before == TA_EMPTY || before == points[0].value); --bar)
            before = m_indicator.GetValue(0, bar);
        int color = Color::PriceUp;
        for (TAPoint point : points) {
            if (point.value != before)
                color = point.value > before ? Color::PriceUp : Color::PriceDown;
            m_painter.DrawColumn(point, color);
            before = point.value;
        }
    }

    void ColumnsAndRatio() const
    {
        for (TAPoint point : Points(0))
            m_painter.DrawColumn(point, m_indicator.GetSeriesColor(0));
        if (!m_indicator.IsSeriesShown(1))
            return;
        // The ratios are stretched onto the range of the columns, so one painter serves both. With
        // columns from 100 to 300 and ratios from 0.2 to 0.6, a ratio of 0.3 is drawn at 150.
        // Equal ratios have no span to divide by and lie at the columns' minimum.
        const TARange columns = Range(0), ratios = Range(1);
        std::vector<TAPoint> line = Points(1);
        for (TAPoint& point : line)
            point.value =
                columns.min + (ratios.Span() > 0 ? (point.value - ratios.min) / ratios.Span() * columns.Span() : 0);
        m_painter.DrawPolyline(line, m_indicator.GetSeriesColor(1));
    }

    // Draws series 0 as a line over the bars of series 1 and 2. With a `sign` of -1, the bars of series 2 point
    // downwards.
    void LineOverBars(double sign, int secondColor, int firstColor) const
    {
        // The scale is symmetric, so series 2 has room whichever way `sign` turns it. Series 1 is
        // painted after it and lies on top where both point the same way. Skipping zeros also
        // means that nothing is placed on a scale without height.
        const CSeriesPainter bars = AroundZero(Range(1).With(Range(2)));
        for (TAPoint point : Points(2))
            if (point.value != 0)
                bars.DrawZeroBar({point.bar, sign * point.value}, secondColor);
        for (TAPoint point : Points(1))
            if (point.value != 0)
                bars.DrawZeroBar(point, firstColor);
        DrawLines(m_painter, 0, 0);
    }

    void Candles() const
    {
        for (TAPoint close : Points(0)) {
            const auto value = [&](int series) { return m_indicator.GetValue(series, close.bar); };
            // TA_EMPTY is lower than real values, so the minimum equals it as soon as open, high
            // or low is missing. Such a bar gets no candle.
            if (std::min({value(1), value(2), value(3)}) != TA_EMPTY)
                m_painter.DrawCandle(close.bar, value(1), value(2), value(3), close.value);
        }
    }

private:
    std::vector<TAPoint> Points(int series) const { return m_indicator.GetShownPoints(m_draw, series); }
    // Measures the whole view and not just the painted strip, so a partial repaint uses the same
    // scales as a full one.
    TARange Range(int series) const { return m_indicator.GetDataRange(series, m_draw.first, m_draw.last); }

    CSeriesPainter AroundZero(TARange range) const
    {
        const double reach = range.AroundZero().max * HEADROOM;
        return m_painter.WithRange({reach, -reach});
    }

    void DrawLines(const CSeriesPainter& painter, int firstSeries, int lastSeries) const
    {
        for (int series = firstSeries; series <= lastSeries; ++series)
            if (m_indicator.IsSeriesShown(series))
                painter.DrawPolyline(Points(series), m_indicator.GetSeriesColor(series));
    }

    void DrawSignedBars(const CSeriesPainter& painter, int series, int up, int down) const
    {
        for (TAPoint point : Points(series))
            painter.DrawZeroBar(point, point.value > 0 ? up : down);
    }

    // Compares closes of the owner's price bars, not values of the indicator. Bar 0 is tested
    // first because it has no predecessor to read. No predecessor, an empty one or an unchanged
    // close gives the neutral text colour.
    int GetPriceMoveColor(int bar) const
    {
        const TABars& bars = m_indicator.GetOwner().GetKBars();
        if (bar == 0 || bars[bar - 1].Close == TA_EMPTY || bars[bar].Close == bars[bar - 1].Close)
            return Color::Text;
        return bars[bar].Close > bars[bar - 1].Close ? Color::PriceUp : Color::PriceDown;
    }

    const CTASubBase& m_indicator;
    const TADraw& m_draw;
    const CSeriesPainter& m_painter;
    int m_lastSeries;
};

// Counts a bar only if series 0 has a value there, as Stacked does. Sums of 5 and 8 give a range
// from 0 to 8; with no such bar the range stays empty.
TARange CalcStackedRange(const CTASubBase& indicator, int first, int last)
{
    TARange range;
    for (int bar = first; bar <= last; ++bar) {
        double sum = 0;
        for (int series = 0; series < indicator.GetSeriesCount(); ++series)
            sum += std::max(indicator.GetValue(series, bar), 0.0);
        if (indicator.GetValue(0, bar) != TA_EMPTY)
            range = range.With(0).With(sum);
    }
    return range;
}

}  // namespace

TARange CalcStyleRange(TAStyle style, const CTASubBase& indicator, int first, int last)
{
    const int lastSeries = indicator.GetSeriesCount() - 1;
    const auto rangeOf = [&](int from, int to) {
        TARange range;
        for (int series = from; series <= to; ++series)
            if (indicator.IsSeriesShown(series))
                range = range.With(indicator.GetDataRange(series, first, last));
        return range;
    };
    // An empty range must stay empty, since adding 0 would make it look like data.
    const auto withZero = [](TARange range) { return range.IsEmpty() ? range : range.With(0); };

    switch (style) {
    case TAStyle::TwoScales: return rangeOf(lastSeries, lastSeries);
    case TAStyle::Histogram: return withZero(rangeOf(0, lastSeries));
    case TAStyle::OwnHistogram: return rangeOf(0, lastSeries - 1);
    // Series 1 from -30 to 50 asks for -50 to 50; the other series can widen this further.
    case TAStyle::Parties: return rangeOf(0, lastSeries).With(rangeOf(1, 1).AroundZero());
    case TAStyle::Stacked: return CalcStackedRange(indicator, first, last);
    case TAStyle::TrendColumns: return rangeOf(0, 0);
    case TAStyle::ColumnsAndRatio: return withZero(rangeOf(0, 0));
    default: return rangeOf(0, lastSeries);
    }
}

bool HasOwnScale(TAStyle style, int series, int seriesCount)
{
    using enum TAStyle;
    return style == OwnHistogram
               ? series == seriesCount - 1
               : style == TwoScales || style == ColumnsAndRatio || style == Lending || style == LendingSales;
}

// The bars of OwnHistogram and of the lending styles have their 0 in the middle of the plot,
// whatever the axis shows, so a line there marks their base.
TACentreLine GetStyleCentreLine(TAStyle style)
{
    using enum TAStyle;
    return style == OwnHistogram || style == Parties || style == Lending || style == LendingSales ? TACentreLine::Wanted
                                                                                                  : TACentreLine::Any;
}

void DrawStyle(TAStyle style, const CTASubBase& indicator, const TADraw& draw, const CSeriesPainter& painter)
{
    const CStyleDrawing drawing(indicator, draw, painter);
    switch (style) {
    case TAStyle::Lines: return drawing.Lines();
    case TAStyle::GappedLine: return drawing.GappedLine();
    case TAStyle::Crosses: return drawing.Crosses();
    case TAStyle::TwoScales: return drawing.TwoScales();
    case TAStyle::Histogram: return drawing.Histogram(Color::KChartBarPriceUp, Color::KChartBarPriceDown);
    case TAStyle::OwnHistogram: return drawing.OwnHistogram();
    // Parties is drawn like Histogram in other colours; what sets it apart is the axis range from
    // CalcStyleRange.
    case TAStyle::Parties: return drawing.Histogram(Color::PriceUp, Color::PriceDown);
    case TAStyle::UpAndDown: return drawing.UpAndDown();
    case TAStyle::TwoBars: return drawing.TwoBars();
    case TAStyle::Stacked: return drawing.Stacked();
    case TAStyle::Volume: return drawing.Volume();
    case TAStyle::TrendColumns: return drawing.TrendColumns();
    case TAStyle::ColumnsAndRatio: return drawing.ColumnsAndRatio();
    case TAStyle::Lending: return drawing.LineOverBars(-1, Color::PriceDown, Color::KChartBarPriceUp);
    case TAStyle::LendingSales: return drawing.LineOverBars(1, Color::KChartLine3, Color::PriceUp);
    case TAStyle::Candles: return drawing.Candles();
    }
}
