/*
 * Computes the lines and tags of a crosshair once, in the constructor, and then draws or
 * invalidates those stored rectangles. What doesn't apply stays empty: nothing is set for a bar
 * out of view, and no level line or value tag for a point above or below its area. As Invalidate
 * uses the rectangles of the same object, it covers what Draw painted even if the chart has
 * scrolled since.
 */
#include "panekit/tools/CrossHair.h"

#include "panekit/tools/ToolPaneBase.h"
#include "platform/drawing/Scoped.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr int TAG_PADDING = 3;

CRect ShiftedInto(CRect rect, const CRect& room)
{
    // The outer max lets the left and top edges win when the rectangle is larger than the room. In
    // a room from 0 to 1000, one of width 50 at 980 moves to 950.
    rect.MoveToXY(std::max(std::min(rect.left, room.right - rect.Width()), room.left),
                  std::max(std::min(rect.top, room.bottom - rect.Height()), room.top));
    return rect;
}

}  // namespace

CCrossHair::CCrossHair(const CToolPaneBase& chart, const ChartPlace& place)
{
    if (!chart.IsBarInView(place.area, place.point.bar))
        return;
    const CRect plot = chart.GetPlotRect(), area = chart.GetAreaRect(place.area), client = chart.GetClientRect();
    const CPoint point = chart.LogicalToPoint(place);
    const auto sizeOf = [&](cstr text) {
        return chart.GetCrossHairFont().CalcTextSize(text) + CSize(2 * TAG_PADDING, 0);
    };

    m_upright = {point.x, plot.top, point.x + 1, plot.bottom};
    if (const CRect axis = chart.GetTimeAxisRect(); !axis.IsRectEmpty()) {
        m_time.text = chart.FormatBarTime(place);
        const CRect centered = CRect(point.x, axis.top, point.x, axis.bottom).Centered(sizeOf(m_time.text));
        m_time.rect = ShiftedInto(centered, client);
    }
    if (point.y < area.top || point.y > area.bottom)
        return;

    m_level = {plot.left, point.y, plot.right, point.y + 1};
    if (const CRect axis = chart.GetValueAxisRect(place.area); !axis.IsRectEmpty()) {
        m_value.text = chart.FormatValue(place.area, place.point.value);
        CSize size = sizeOf(m_value.text);
        size.cx = std::max(size.cx, axis.Width());
        // On a left axis a wide tag keeps its right edge at the axis: for an axis from 0 to 60 and
        // a tag of 80, left is -20, which ShiftedInto moves to 0.
        const int left = axis.left < area.left ? axis.right - size.cx : axis.left;
        m_value.rect = ShiftedInto({CPoint(left, point.y - size.cy / 2), size}, client);
        m_hiddenLabels = chart.FindValueLabelsUnder(place.area, m_value.rect);
    }
}

void CCrossHair::Draw(const CToolPaneBase& chart, CDC& dc) const
{
    const COLORREF color = chart.GetColors().GetColor(Color::KChartToolValueText);
    dc.FillSolidRect(m_upright, color);
    dc.FillSolidRect(m_level, color);

    // Labels under the value tag are painted out before the tag is drawn, so that no pieces of
    // them show around it.
    for (const CRect& label : m_hiddenLabels)
        dc.FillSolidRect(label, chart.GetColors().GetColor(Color::BG));

    const ScopedFont font(dc, chart.GetCrossHairFont().GetFont());
    const CColorText textColor(dc, color);
    const CBkMode transparent(dc, TRANSPARENT);
    for (const Tag* tag : {&m_time, &m_value}) {
        if (tag->text.IsEmpty())
            continue;
        dc.FillSolidRect(tag->rect, chart.GetColors().GetColor(Color::BG));
        dc.FrameSolidRect(tag->rect, color);
        dc.DrawText(tag->text, tag->rect, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
    }
}

void CCrossHair::Invalidate(CToolPaneBase& chart) const
{
    for (const CRect& rect : {m_upright, m_level, m_value.rect, m_time.rect})
        if (!rect.IsRectEmpty())
            chart.InvalidateRect(rect);
    for (const CRect& label : m_hiddenLabels)
        chart.InvalidateRect(label);
}
