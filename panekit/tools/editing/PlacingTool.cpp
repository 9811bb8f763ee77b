/*
 * Places a new drawing point by point. Start puts the points on one place, MoveTo moves the
 * current point and those after it, and FixPoint goes on to the next point or hands the drawing to
 * Finish. m_drawing has a value only while a placement runs. m_moving is the index of the point
 * that follows the input, and m_place is where it was last put. Mouse and keys go through the same
 * steps.
 */
#include "panekit/tools/editing/PlacingTool.h"

#include "panekit/tools/CrossHair.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/drawings/ShownDrawing.h"

namespace {

bool IsDuplicate(const CToolPaneBase& chart, const ToolData& drawing, const ToolData& other)
{
    if (other.ToolID != drawing.ToolID || other.Period != drawing.Period)
        return false;
    const int area = chart.FindAreaByKey(drawing.AreaKey);
    switch (FindDrawingKind(drawing.ToolID)->unique) {
    case DrawingKind::Unique::No: return false;
    case DrawingKind::Unique::Bar: return other.Points[0].IsOnSameBar(drawing.Points[0]);
    case DrawingKind::Unique::Level:
        // Levels count as equal when they fall on the same pixel row at the current scale: 10.01
        // and 10.02 do if both give y 240.
        return other.AreaKey == drawing.AreaKey
               && chart.ValueToY(area, other.Points[0].Value) == chart.ValueToY(area, drawing.Points[0].Value);
    }
    return false;
}

}  // namespace

CPlacingTool::CPlacingTool(CToolMgr& manager, int id)
    : CTool(manager, id)
    , m_kind(*FindDrawingKind(id))
{
}

Route CPlacingTool::OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point)
{
    const auto place = m_aim.AtMouse(chart, point, GetFixedArea());
    m_manager.ShowStatus(place ? chart.FormatPointText(*place) : CString());
    const bool isPress = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK;

    if (!m_drawing) {
        if (!isPress || !CanStartAt(place))
            return Route::Declined;
        Start(chart, *place);
        return Route::StartTracking;
    }

    if (place)
        MoveTo(chart, *place);
    // Releasing on the starting spot leaves the drawing open, so these tools work with two clicks
    // as well as with one drag.
    if (message == WM_LBUTTONUP && WaitsForSecondClick() && HasCoincidingPoints(chart))
        return Route::Handled;
    // If a press fixed the second point, its release arrives with m_moving at 2 and must not fix
    // the third.
    const bool isThirdPoint = m_moving == 2;
    if (isPress || (message == WM_LBUTTONUP && !isThirdPoint))
        return FixPoint(chart);
    chart.UpdateWindow();
    return Route::Handled;
}

Route CPlacingTool::OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key)
{
    const auto place = m_aim.AtCursor(chart, GetFixedArea());
    if (IsClickKey(message, key)) {
        if (m_drawing)
            return FixPoint(chart);
        if (!CanStartAt(place))
            return Route::Declined;
        Start(chart, *place);
        // One-point kinds are complete at once, because no button release follows a key.
        return m_kind.pointCount == 1 ? FixPoint(chart) : Route::StartTracking;
    }

    // If the mouse is outside the chart, arrow keys start in the middle of it.
    const auto from = place ? place : chart.PointToLogical(CToolPaneBase::MAIN_AREA, chart.GetPlotRect().CenterPoint());
    // Once begun, a drawing stays in the area of its first point.
    const auto areas = m_drawing ? CAim::Areas::Same : CAim::Areas::Any;
    const auto to = from ? m_aim.ByKey(chart, *from, message, key, areas) : std::nullopt;
    if (!to)
        return Route::Declined;
    m_manager.ShowStatus(chart.FormatPointText(*to));
    if (!m_drawing)
        return Route::Handled;

    // As long as the second point lies on the first, keys that change only the value move both.
    if (m_moving == 1 && HasCoincidingPoints(chart) && DirectionOfKey(message, key).cx == 0)
        m_drawing->Points[0] = ToolPoint::From(to->point);
    MoveTo(chart, *to);
    return Route::Handled;
}

void CPlacingTool::DrawFeedback(CToolPaneBase& chart, CDC& dc)
{
    if (!m_drawing || m_place.area >= chart.GetAreaCount())
        return;
    const ToolPoint& moving = m_drawing->Points[m_moving];
    const bool isArrow = GetToolID() == Tool::ArrowUp || GetToolID() == Tool::ArrowDown;
    // New data can shift bar indexes: if the point's date was bar 40 and is now 41, m_place is out
    // of date and the cross hair is left out.
    if (!isArrow && chart.FindBar(m_place.area, moving.Date, moving.Time) == m_place.point.bar)
        CCrossHair(chart, m_place).Draw(chart, dc);
    if (const auto shown = CShownDrawing::Find(chart, m_place.area, *m_drawing))
        shown->DrawRubberBand(dc);
}

void CPlacingTool::OnCancelMode(CToolPaneBase& chart)
{
    m_drawing.reset();
    chart.Invalidate();
}

void CPlacingTool::Reset()
{
    m_drawing.reset();
    m_aim.Reset();
}

bool CPlacingTool::IsWorthFinishing(const CToolPaneBase& chart, const ToolData& drawing) const
{
    return std::ranges::any_of(CShownDrawing::FindAll(chart, drawing),
                               [](const CShownDrawing& shown) { return !shown.GetFigure().IsEmpty(); });
}

void CPlacingTool::Finish(CToolPaneBase& chart, const ToolData& drawing)
{
    CDrawingList& drawings = chart.GetDrawings();
    if (std::ranges::any_of(drawings.GetAll(),
                            [&](const ToolData& other) { return IsDuplicate(chart, drawing, other); }))
        return;
    drawings.Add(drawing);
    chart.SaveDrawings();
}

std::optional<int> CPlacingTool::GetFixedArea() const
{
    return m_drawing ? std::optional(m_place.area) : std::nullopt;
}

bool CPlacingTool::CanStartAt(const std::optional<ChartPlace>& place) const
{
    return place && (!m_kind.needsPrices || place->area == CToolPaneBase::MAIN_AREA);
}

void CPlacingTool::Start(CToolPaneBase& chart, const ChartPlace& place)
{
    m_drawing = ToolData();
    m_drawing->ToolID = GetToolID();
    m_drawing->AreaKey = chart.GetAreaKey(place.area);
    m_drawing->Period = chart.GetPeriod();
    m_drawing->AllAreas = m_kind.spansAllAreas;
    // From index 0, MoveTo sets the points up to pointCount. Then the second point moves, or still
    // the first for a one-point kind: min(1, 1 - 1) = 0.
    m_moving = 0;
    MoveTo(chart, place);
    m_moving = std::min(1, m_kind.pointCount - 1);
}

void CPlacingTool::MoveTo(CToolPaneBase& chart, const ChartPlace& place)
{
    m_place = place;
    // Later points follow the moving one, so a three-point kind has a defined third point while
    // the second is dragged.
    for (int i = m_moving; i < m_kind.pointCount; ++i)
        m_drawing->Points[i] = ToolPoint::From(place.point);
    chart.Invalidate();
}

Route CPlacingTool::FixPoint(CToolPaneBase& chart)
{
    const bool isAbandoned = m_moving == 1 && HasCoincidingPoints(chart);
    // An abandoned drawing skips the increment. With two points, m_moving goes from 1 to 2, which
    // is not below 2, so the drawing is complete.
    if (!isAbandoned && ++m_moving < m_kind.pointCount)
        return Route::Handled;

    // Copied first, because OnCancelMode clears m_drawing. That happens before Finish, so the tool
    // is already idle while a dialog handles messages.
    const ToolData drawing = *m_drawing;
    chart.SendMessage(WM_CANCELMODE);  // releases the mouse, because Finish may open a dialog
    OnCancelMode(chart);
    if (!isAbandoned && IsWorthFinishing(chart, drawing))
        Finish(chart, drawing);
    return Route::StopTracking;
}

bool CPlacingTool::HasCoincidingPoints(const CToolPaneBase& chart) const
{
    // Values that differ but give the same y count as coinciding, since the user sees one point.
    const ToolPoint &first = m_drawing->Points[0], &second = m_drawing->Points[1];
    return first.IsOnSameBar(second)
           && chart.ValueToY(m_place.area, first.Value) == chart.ValueToY(m_place.area, second.Value);
}
