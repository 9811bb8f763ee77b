/*
 * Marks a bar with the cross-hair and reports it to the inspector, the status bar and the chart.
 * Mouse, keys and new data end in MoveMarker or Show: MoveMarker stores the place and decides
 * whether to follow new bars, and Show brings the display in line with it. The marker is kept as
 * area, date and time and looked up again by FindMarker whenever it is used, since bar indexes can
 * change. m_crossHair and m_told hold what was last drawn and last reported, so only differences
 * cause work.
 */
#include "panekit/tools/inspector/InspectorTool.h"

#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/inspector/Inspector.h"
#include "platform/drawing/DC.h"

namespace {

const ChartPlace NO_BAR{CToolPaneBase::MAIN_AREA, {.bar = -1}};  // in a chart of a day without trades

bool FollowsBareMouse(const CToolPaneBase& chart)
{
    const CPaneWnd* pane = chart.GetHostPane();
    return IsKeyDown(VK_SHIFT) || (chart.HasInfoBar() && (pane ? pane->GetPageState() : PageState()).showsCrossLine);
}

bool HasBars(const CToolPaneBase& chart, int area)
{
    // The range check comes first because the later calls need a valid area.
    return area >= 0 && area < chart.GetAreaCount() && !chart.GetAreaRect(area).IsRectEmpty()
           && chart.GetBarCount(area) > 0;
}

// Whether the chart has begun another day since `place` was marked. A K-line chart goes on over all days.
bool IsDayOver(const CToolPaneBase& chart, const ChartPlace& place)
{
    // Without bars there is nothing to compare, so the day does not count as over.
    return chart.GetPaneKind() == PaneKind::Ticks && HasBars(chart, place.area)
           && !chart.FindBar(place.area, place.point.date, place.point.time);
}

}  // namespace

void CInspectorTool::InspectBar(CToolPaneBase& chart, int area, int bar)
{
    // Clamping needs at least one bar. Of 240 bars, index -1 means bar 0 and index 500 means bar
    // 239.
    if (HasBars(chart, area))
        MoveMarker(chart, {area, chart.GetBar(area, std::clamp(bar, 0, chart.GetBarCount(area) - 1))});
    else
        FollowLastBar();
}

std::optional<ChartPlace> CInspectorTool::FindMarker(const CToolPaneBase& chart) const
{
    // A marker set in another period is not looked up, as its date and time may name no bar here.
    if (!m_marker || m_period != chart.GetPeriod() || !HasBars(chart, m_marker->area))
        return std::nullopt;
    const auto& [area, point] = *m_marker;
    const auto bar = chart.FindBar(area, point.date, point.time);
    // A marker scrolled out of view is only hidden: m_marker stays and shows again when its bar
    // comes back.
    if (!bar || !chart.IsBarInView(area, *bar))
        return std::nullopt;
    ChartPlace place{area, chart.GetBar(area, *bar)};
    // The bar's data is fetched anew, but the height chosen by the user is kept.
    place.point.value = point.value;
    return place;
}

Route CInspectorTool::OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point)
{
    if (message == WM_MOUSEMOVE && m_aim.IsEchoOfKeys(point))
        return Route::Declined;

    // During a drag, the mouse may leave the areas sideways: its height alone decides which area is meant.
    std::optional<int> area;
    if (chart.GetTracking() && m_marker) {
        const int byHeight = chart.HitTestArea({chart.GetPlotRect().CenterPoint().x, point.y});
        // Above or below all areas, the marker stays in the area it was in.
        area = byHeight != CToolPaneBase::NO_AREA ? byHeight : m_marker->area;
    }
    const auto place = m_aim.AtMouse(chart, point, area);
    m_manager.ShowStatus(place ? chart.FormatPointText(*place) : CString());

    const bool isPress = message == WM_LBUTTONDOWN;
    if (place && (isPress || chart.GetTracking() || (message == WM_MOUSEMOVE && FollowsBareMouse(chart)))) {
        m_manager.ActivatePane(chart);
        MoveMarker(chart, *place);
        // Windows delivers WM_PAINT after waiting input, so the cross-hair would lag behind a fast
        // mouse without this.
        chart.UpdateWindow();
    }
    if (chart.GetTracking())
        return message == WM_LBUTTONUP ? Route::StopTracking : Route::Handled;
    // A bare move is declined even if it moved the marker. Only a press on a valid place starts a
    // drag.
    return isPress && place ? Route::StartTracking : Route::Declined;
}

Route CInspectorTool::OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key)
{
    const auto from = FindMarker(chart);
    // With no marker in view there is nothing to step from, so a direction key begins at the last
    // bar.
    if (!from && DirectionOfKey(message, key) != CSize()) {
        chart.InspectLastBar();
        return Route::Handled;
    }
    const auto to = from ? m_aim.ByKey(chart, *from, message, key, CAim::Areas::Any) : std::nullopt;
    if (!to)
        return Route::Declined;
    MoveMarker(chart, *to);
    m_manager.ShowStatus(chart.FormatPointText(*to));
    return Route::Handled;
}

void CInspectorTool::DrawFeedback(CToolPaneBase& chart, CDC& dc)
{
    const auto place = FindMarker(chart);
    const CCrossHair crossHair = place ? CCrossHair(chart, *place) : CCrossHair();
    crossHair.Draw(chart, dc);
    // m_crossHair must describe the screen, because Show uses it to erase the old lines. A
    // printout must not overwrite it.
    if (!dc.IsPrinting())
        m_crossHair = crossHair;
}

void CInspectorTool::OnBarsChanged(CToolPaneBase& chart)
{
    if (m_marker && (m_period != chart.GetPeriod() || IsDayOver(chart, *m_marker)))
        FollowLastBar();
    if (m_told && !FindMarker(chart))
        m_manager.ShowStatus({});  // clears the status bar, which may still describe a bar that is gone
    // If the marked area has lost its bars, following goes on in the main area.
    const int area = m_marker && HasBars(chart, m_marker->area) ? m_marker->area : CToolPaneBase::MAIN_AREA;
    if (m_follows == Follows::Nothing || chart.GetTracking() || !HasBars(chart, area))
        return Show(chart);

    ChartPlace last{area, chart.GetBar(area, chart.GetBarCount(area) - 1)};
    // The kept height makes sense only in its own area. With Follows::LastClose, the new bar's own
    // value is used.
    if (m_follows == Follows::LastBar && area == m_marker->area)
        last.point.value = m_marker->point.value;
    MoveMarker(chart, last);
}

void CInspectorTool::OnLeave(CToolPaneBase& chart)
{
    m_marker.reset();
    m_follows = Follows::Nothing;
    Show(chart);
    m_manager.ShowStatus({});
}

void CInspectorTool::Reset()
{
    m_aim.Reset();
    m_marker = m_told = std::nullopt;
    m_follows = Follows::Nothing;
    // No chart is passed in, so nothing is repainted or reported here.
    m_crossHair = {};
    m_manager.GetInspector().Hide();
}

void CInspectorTool::MoveMarker(CToolPaneBase& chart, const ChartPlace& place)
{
    m_marker = place;
    m_period = chart.GetPeriod();
    // Marking the last bar means following. If the point equals the chart's own point for that
    // bar, the value follows too; at any other height only the bar does. Marking an earlier bar
    // ends the following.
    if (place.point.bar != chart.GetBarCount(place.area) - 1)
        m_follows = Follows::Nothing;
    else
        m_follows = place.point == chart.GetBar(place.area, place.point.bar) ? Follows::LastClose : Follows::LastBar;
    Show(chart);
}

void CInspectorTool::Show(CToolPaneBase& chart)
{
    const auto place = FindMarker(chart);
    if (const CCrossHair crossHair = place ? CCrossHair(chart, *place) : CCrossHair(); crossHair != m_crossHair) {
        // Both the old and the new lines need repainting: the old to vanish, the new to appear.
        std::exchange(m_crossHair, crossHair).Invalidate(chart);
        crossHair.Invalidate(chart);
    }

    CInspector& inspector = m_manager.GetInspector();
    if (!chart.CanShowInspector() || !chart.IsWindowVisible())
        inspector.Hide();
    else if (place)
        inspector.ShowValues(chart, chart.LogicalToPoint(*place).x, chart.BuildToolTexts(*place));
    else if (chart.GetPaneKind() == PaneKind::Ticks && !HasBars(chart, CToolPaneBase::MAIN_AREA))
        inspector.ShowValues(chart, chart.GetPlotRect().left, chart.BuildToolTexts(NO_BAR));

    // m_told is updated before the call, so a nested Show with the same place does not report it
    // twice.
    if (std::exchange(m_told, place) != place)
        chart.OnInspectPoint(place);
}
