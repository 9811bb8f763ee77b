/*
 * Plots returns either as one line per symbol over time or as one bar per symbol around zero.
 * SetData has to come before Draw, because it works out the value range that Draw maps to pixels
 * and that GetValueRange gives to the axis. The two plots round that range differently, lines to
 * fives and bars to tens. GetBarRects relies on the layout that the last Draw of the bars made.
 */
#include "panes/effect/warrants/WarrantChart.h"

#include "panes/effect/warrants/LabelOBJ.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Scoped.h"

void CWarrantLine::SetData(const std::vector<WarrantDataItem>& items)
{
    constexpr double ROOM_WHEN_FLAT = 0.05;
    constexpr int STEP = 5;
    m_items = items;
    m_times = m_values = {};
    for (const WarrantDataItem& item : items)
        for (const auto& [x, y] : item.points) {
            m_times = m_times.With(x);
            m_values = m_values.With(y);
        }
    if (m_values.IsEmpty())
        return;
    // Equal values would leave a range without height. Values that are all 10 get 10.5 and 9.5
    // here, which the rounding below widens to 15 and 5.
    if (m_values.Span() == 0)
        m_values = {m_values.max + std::abs(m_values.max) * ROOM_WHEN_FLAT,
                    m_values.min - std::abs(m_values.min) * ROOM_WHEN_FLAT};
    m_values = {RoundToStep(m_values.max, STEP, RoundTo::Upper), RoundToStep(m_values.min, STEP, RoundTo::Lower)};
}

void CWarrantLine::Draw(CDC& dc, const CRect& plot)
{
    constexpr int MARK_REACH = 3;
    const TAScale scale{plot, m_values};
    for (const WarrantDataItem& item : m_items) {
        std::vector<CPoint> line;
        for (const auto& [x, y] : item.points) {
            // Points that all have the same time would divide by zero here, so they go to the left
            // edge.
            const double place = m_times.Span() > 0 ? (x - m_times.min) / m_times.Span() : 0;
            line.emplace_back(plot.left + static_cast<int>(place * plot.Width()), scale.ValueToY(y));
        }
        const ScopedPen pen(dc, {PS_SOLID, item.isEmphasized ? 2 : 1, item.color});
        dc.DrawCurve(line);
        if (item.isEmphasized)
            for (const CPoint point : line)
                dc.FillSolidRect(CRect(point, point).Inflated(MARK_REACH, MARK_REACH), item.color);
    }
}

void CWarrantBar::SetData(const std::vector<WarrantDataItem>& items)
{
    constexpr double ROOM = 1.1;
    constexpr int STEP = 10;
    m_bars.Clear();
    m_values = {};
    m_bars.AddNextBar({});  // empty bars make the gaps before, between and after the items
    for (const WarrantDataItem& item : items) {
        m_bars.AddNextBar({.value = item.value, .fill = item.color});
        m_bars.AddNextBar({});
        // An item without a value still gets its bar above, so that the bars keep step with the
        // items, but it does not count for the range.
        if (item.value)
            m_values = m_values.With(*item.value);
    }
    if (m_values.IsEmpty())
        return;
    // Values of -3 and 12 reach 12 from zero. With the room this is 13.2, which rounds up to 20,
    // so the axis runs from -20 to 20.
    const double reach = RoundToStep(m_values.AroundZero().max * ROOM, STEP, RoundTo::Upper);
    m_values = {reach, -reach};
}

void CWarrantBar::Draw(CDC& dc, const CRect& plot)
{
    if (m_values.IsEmpty())
        return;
    m_chart.SetValueRange(m_values.min, m_values.max);
    m_chart.CalcLayout(dc, plot, m_bars);
    m_chart.Draw(dc, m_bars, BarLabels::Hidden);
}

std::vector<CRect> CWarrantBar::GetBarRects() const
{
    std::vector<CRect> rects;
    // SetData puts a gap first and another after each item, so item i is bar 2 * i + 1. Three
    // items make seven bars, and theirs are 1, 3 and 5.
    for (int bar = 1; bar < m_bars.GetCount(); bar += 2)
        rects.push_back(m_chart.GetBarRect(m_bars, m_bars.GetBars()[bar]));
    return rects;
}
