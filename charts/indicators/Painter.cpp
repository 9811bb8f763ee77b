/*
 * Turns bars and values into pixels and paints them in the chart's colours. ToPixel finds the
 * place of a point; GetBox makes the rectangle of a bar between two values, and FillBox paints
 * nearly all rectangles, with or without a paler inside. Shapes painted later cover earlier ones,
 * so the order of calls within a method matters. The painter keeps references to the TADraw and
 * the chart, which must both outlive it.
 */
#include "charts/indicators/Painter.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "ui/style/Colors.h"

namespace {

// Percent of the colour that is used inside a box; its edge always has the full colour.
constexpr int SOLID = 100, COLUMN_INSIDE = 60, BOX_INSIDE = 50;
constexpr int MOST_SMOOTHED_BARS = 1000;

}  // namespace

CPoint CSeriesPainter::ToPixel(TAPoint point) const
{
    return {BarToX(m_draw.plot, point.bar, m_draw.first, m_draw.last), m_scale.ValueToY(point.value)};
}

void CSeriesPainter::DrawPolyline(std::span<const TAPoint> points, int color) const
{
    std::vector<CPoint> pixels;
    pixels.reserve(points.size());
    for (const TAPoint& point : points)
        pixels.push_back(ToPixel(point));

    // A polyline needs two points to show anything, so a lone point becomes a square of 2 * pen +
    // 1 pixels a side, which is 3 for a pen of 1.
    if (pixels.size() == 1)
        return m_draw.dc.FillSolidRect(CRect(pixels[0], CSize(1, 1)).Inflated(m_draw.pen, m_draw.pen),
                                       m_chart.GetChartColor(color));
    const ScopedPen pen(m_draw.dc, {PS_SOLID, m_draw.pen, m_chart.GetChartColor(color)});
    // Smoothing depends on the number of bars in view, not on the number of points: a strip that is repainted alone
    // must look like the rest.
    const ScopedSmoothing smoothing(m_draw.dc, m_draw.last - m_draw.first < MOST_SMOOTHED_BARS);
    m_draw.dc.Polyline(pixels);
}

void CSeriesPainter::DrawCross(TAPoint point, int color) const
{
    const CRect middle(ToPixel(point), CSize(1, 1));
    m_draw.dc.FillSolidRect(middle.Inflated(1, 0), m_chart.GetChartColor(color));
    m_draw.dc.FillSolidRect(middle.Inflated(0, 1), m_chart.GetChartColor(color));
}

void CSeriesPainter::DrawUpright(int bar, double from, double to, int color) const
{
    const CRect box = GetBox(bar, from, to);
    // Only the rows of the box are used; the columns are replaced by a strip of the pen's width
    // around the bar's middle.
    const int left = ToPixel({bar, from}).x - m_draw.pen / 2;
    FillBox({left, box.top, left + m_draw.pen, box.bottom}, color, SOLID);
}

void CSeriesPainter::DrawBox(int bar, double from, double to, int color) const
{
    FillBox(GetBox(bar, from, to), color, BOX_INSIDE);
}

void CSeriesPainter::DrawColumn(TAPoint point, int color) const
{
    FillBox(GetBox(point.bar, m_scale.range.min, point.value), color, COLUMN_INSIDE);
}

// The base is 0, or the lower end of the range when that is above 0: in a range of 20 to 50, a
// value of 30 rises from 20.
void CSeriesPainter::DrawZeroBar(TAPoint point, int color) const
{
    // Bars below 0 begin one row lower, so that the zero line stays free.
    CRect box = GetBox(point.bar, std::max(m_scale.range.min, 0.0), point.value);
    if (point.value < 0)
        box.MoveToXY(box.left, m_scale.ValueToY(0) + 1);
    FillBox(box, color, BOX_INSIDE);
}

void CSeriesPainter::DrawCandle(int bar, double open, double high, double low, double close) const
{
    const int color = close > open ? Color::KChartBarPriceUp : Color::KChartBar3;
    // The wick goes first, so that the body covers its middle part.
    DrawWick(bar, high, low, color);

    CRect body = GetBox(bar, open, close);
    // Matters when open and close share a row: for row 40, GetBox returns the row above it, 39,
    // and the move brings the body back to 40.
    body.MoveToXY(body.left, m_scale.ValueToY(std::max(open, close)));
    FillBox(body, color, close > open ? BOX_INSIDE : SOLID);
}

void CSeriesPainter::DrawCloseTickBar(int bar, double high, double low, double close) const
{
    DrawWick(bar, high, low, Color::KChartBar1);
    // The tick runs from the bar's middle to the right and is at least 2 pixels long; a bar width
    // of 10 gives 6.
    FillBox({ToPixel({bar, close}), CSize(std::max(m_draw.barWidth / 2, 1) + 1, 1)}, Color::KChartBar1, SOLID);
}

void CSeriesPainter::DrawWick(int bar, double high, double low, int color) const
{
    constexpr int WIDTH_PER_WICK_PIXEL = 11;  // pixels of bar width for each pixel of the wick
    const CPoint top = ToPixel({bar, high});
    // Counts the extra pixels on each side of the middle one, so the wick is always an odd number
    // wide: 1 pixel for bar widths below 22, 3 from 22 on. The + 1 at the bottom includes the row
    // of `low`, as a rectangle's bottom edge is not painted.
    const int wick = m_draw.barWidth / (2 * WIDTH_PER_WICK_PIXEL);
    FillBox({top.x - wick, top.y, top.x + wick + 1, m_scale.ValueToY(low) + 1}, color, SOLID);
}

CRect CSeriesPainter::GetBox(int bar, double from, double to) const
{
    const CPoint start = ToPixel({bar, from});
    const int left = start.x - m_draw.barWidth / 2;
    CRect box(left, start.y, left + m_draw.barWidth, m_scale.ValueToY(to));
    // `from` and `to` may come in either order. If both fall on one row, the next line extends the
    // box upwards by a pixel.
    box.NormalizeRect();
    box.top = std::min(box.top, box.bottom - 1);
    return box;
}

void CSeriesPainter::FillBox(const CRect& box, int color, int insidePercent) const
{
    const COLORREF rim = m_chart.GetChartColor(color);
    m_draw.dc.FillSolidRect(box, rim);
    // A box too thin to have an inside keeps the full colour throughout.
    if (const CRect inside = box.Deflated(1, 1); insidePercent != SOLID && !inside.IsRectEmpty())
        m_draw.dc.FillSolidRect(inside, MixColors(m_chart.GetChartColor(Color::Background), rim, insidePercent));
}
