/*
 * Keeps the view and the painted chart in step with slots that a derived class makes from the
 * bars. New trades cause a full recalculation if the number of slots changes, and otherwise a
 * repaint as small as possible.
 */
#include "charts/kline/kinds/PatternChartWnd.h"

#include "platform/resources/Resources.h"

void CPatternChartWnd::PrepareSlots()
{
    BuildSlots(GetStockKey());
    m_view.SetBarCount(GetBarCount(MAIN_AREA));
}

void CPatternChartWnd::OnLiveBars(const CStockKey& symbol, CTAObj::Change change, int countBefore)
{
    const int slotsBefore = GetBarCount(MAIN_AREA);
    // Bars from the last old one on may differ: with 200 bars before, that is bar 199. Other
    // changes start again from bar 0.
    const std::optional<int> changed = UpdateSlots(change == CTAObj::Change::LastBar ? countBefore - 1 : 0);
    if (GetBarCount(MAIN_AREA) != slotsBefore || slotsBefore == 0) {
        m_view.SetBarCount(GetBarCount(MAIN_AREA));
        return CalcKChartInfo();
    }
    if (!changed || *changed > m_view.GetLast())
        return;

    const ChartPlaces before = std::exchange(m_places, Place(symbol));
    if (m_places.IsEmpty() || m_places.prices.range != before.prices.range
        || m_places.timeLabels != before.timeLabels) {
        Invalidate();
    } else {
        const CRect& chart = m_frame.chart;
        // With the same scale and time labels, nothing left of the changed slot moves.
        InvalidateRect({SlotToX(m_places, *changed) - m_places.placeWidth - 1, chart.top, chart.right, chart.bottom});
        InvalidateRect(m_places.areas[MAIN_AREA].title);
    }
    ReportBars();
}

bool CPatternChartWnd::CanDescribe(const ChartPlace& place) const
{
    return GetStockKey() && place.point.bar >= 0 && place.point.bar < GetBarCount(MAIN_AREA);
}

InspectorRow CPatternChartWnd::MakeRow(UINT label, cstr value) const
{
    return {LoadString(label), value, m_model.GetChartColor(Color::Text), {}};
}
