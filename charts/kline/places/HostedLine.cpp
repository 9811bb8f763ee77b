/*
 * Lays the closes of a second symbol over the bars of a host chart. The constructor pairs the bars
 * of both once, and all other methods work on the resulting points. Pixels are computed anew on
 * each call from the scale passed in, so drawing, hit testing and marks agree only if they get the
 * same scale.
 */
#include "charts/kline/places/HostedLine.h"

#include "charts/kline/bars/KBarSeries.h"
#include "modules/utility/Frequency.h"
#include "platform/drawing/Scoped.h"

CHostedLine::CHostedLine(const CKBarSeries& bars, const CKBarSeries& host, int first, int last)
    : m_first(first)
    , m_last(last)
{
    // `last` may lie beyond the host's newest bar. Only the loop is cut short; m_last keeps the
    // full value, so the x positions still allow for the empty slots.
    for (int hostSlot = first; hostSlot <= std::min(last, host.GetCount() - 1); ++hostSlot)
        if (const std::optional<int> slot = bars.FindAlongside(host.GetStamp(hostSlot)); slot && bars[*slot].close > 0)
            m_points.push_back({*slot, hostSlot, bars[*slot].close});

    // In charts of weeks or months, the newest point always joins the line without a gap.
    const int frequency = bars.GetFrequency();
    // With points at the host slots 0, 1 and 3, the last one moves to 2.
    if (m_points.size() > 1 && (CFrequencyUtility::IsWAdjustW(frequency) || CFrequencyUtility::IsMAdjustM(frequency)))
        m_points.back().hostSlot = m_points[m_points.size() - 2].hostSlot + 1;
}

TARange CHostedLine::GetCloseRange() const
{
    TARange range;
    for (const Point& point : m_points)
        range = range.With(point.close);
    return range;
}

// max_element and min_element return the first of equal elements, so the reversed order yields the
// latest. Without points, this would dereference the end.
std::pair<CHostedLine::Point, CHostedLine::Point> CHostedLine::FindHighLowBars() const
{
    const auto newestFirst = m_points | std::views::reverse;
    return {*std::ranges::max_element(newestFirst, {}, &Point::close),
            *std::ranges::min_element(newestFirst, {}, &Point::close)};
}

std::optional<CPoint> CHostedLine::GetAnchor(int slot, const TAScale& scale) const
{
    const auto found = std::ranges::lower_bound(m_points, slot, {}, &Point::slot);
    return found != m_points.end() && found->slot == slot ? std::optional(ToPixel(*found, scale)) : std::nullopt;
}

bool CHostedLine::IsNear(CPoint point, const TAScale& scale) const
{
    constexpr double REACH = 2;

    // `next` is the first point to the right of `point`, so the two x below differ and the
    // division is valid. Between (5, 50) and (15, 70), the line is at y 60 for x 10, and y from 58
    // to 62 counts as near.
    const auto next =
        std::ranges::upper_bound(m_points, point.x, {}, [&](const Point& at) { return ToPixel(at, scale).x; });
    if (next == m_points.begin() || next == m_points.end())
        return false;
    const CPoint from = ToPixel(*std::prev(next), scale), to = ToPixel(*next, scale);
    return std::abs(std::lerp(1.0 * from.y, 1.0 * to.y, 1.0 * (point.x - from.x) / (to.x - from.x)) - point.y) <= REACH;
}

void CHostedLine::DrawLineOnHost(CDC& dc, const TAScale& scale, COLORREF color, int width) const
{
    constexpr int SMALLEST_DOT = 4;

    // A single point has no segment to draw, so it becomes a dot, at least 4 pixels wide.
    if (m_points.size() == 1) {
        const int size = std::max(width, SMALLEST_DOT);
        return dc.FillSolidRect({ToPixel(m_points[0], scale) - CSize(size / 2, size / 2), CSize(size, size)}, color);
    }
    const ScopedPen pen(dc, {PS_SOLID, width, color});
    const ScopedSmoothing smoothing(dc, true);
    for (auto point = m_points.begin(); point != m_points.end();) {
        // Each run collects points at consecutive host slots. A point with a gap on both sides is
        // a run of one and is not drawn.
        std::vector run{ToPixel(*point, scale)};
        while (++point != m_points.end() && point->hostSlot == std::prev(point)->hostSlot + 1)
            run.push_back(ToPixel(*point, scale));
        if (run.size() > 1)
            dc.Polyline(run);
    }
}

CPoint CHostedLine::ToPixel(const Point& point, const TAScale& scale) const
{
    return {BarToX(scale.rect, point.hostSlot, m_first, m_last), scale.ValueToY(point.close)};
}
