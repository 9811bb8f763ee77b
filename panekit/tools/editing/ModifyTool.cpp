/*
 * Turns mouse and key input into selection, drags, deletion and dialogs for existing drawings. A
 * press selects a drawing and starts a drag, moves write a preview into the drawing list, and the
 * next mouse message of another kind keeps and saves it. The stored drawing stays unchanged until
 * then, so OnLeave can still drop the drag. m_drag holds the drag in progress, while the selection
 * and the preview belong to the chart's list.
 */
#include "panekit/tools/editing/ModifyTool.h"

#include "panekit/tools/CrossHair.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/editing/DrawingEditors.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDM_SELECTED_DRAWING = 25152;
constexpr UINT ID_DRAWING_COLORS = 25153, ID_DRAWING_LINE = 25154;

// Returns the selected drawing as it is shown now, even in the middle of a drag.
std::vector<CShownDrawing> FindSelected(CToolPaneBase& chart)
{
    const CDrawingList& drawings = chart.GetDrawings();
    const auto index = drawings.GetSelection();
    return index ? CShownDrawing::FindAll(chart, drawings.GetShown(*index)) : std::vector<CShownDrawing>();
}

// Moves all points of a drawing, but none of them beyond the first or the last bar.
ToolData MovedWhole(const CShownDrawing& shown, CPoint from, CPoint to)
{
    const auto& [chart, drawing, area, bars, points] = shown.GetAnchors();
    const auto start = chart.PointToLogical(area, from), end = chart.PointToLogical(area, to);
    if (!start || !end)
        return drawing;
    const int count = shown.GetKind().pointCount;
    const auto [first, last] = std::ranges::minmax(std::span(bars).first(count));
    // Bars 3 and 8 of 10 allow shifts from -3 to 9 - 8 = 1, so the points keep their distance at
    // either end.
    const int barShift = std::clamp(end->point.bar - start->point.bar, -first, chart.GetBarCount(area) - 1 - last);
    // The target y is held inside the figure's bounds: with bounds from 50 to 250, a drag from 100
    // to 400 shifts by 249 - 100 = 149.
    const int yShift = std::clamp(to.y, shown.GetFigure().bounds.top, shown.GetFigure().bounds.bottom - 1) - from.y;

    ToolData moved = drawing;
    for (int i = 0; i < count; ++i) {
        CToolLogicPoint point = chart.GetBar(area, bars[i] + barShift);
        // The way through pixels and back can round a value, so a purely horizontal move keeps the
        // stored one.
        const bool keepsValue = yShift == 0 || shown.GetKind().spansAllAreas;
        point.value = keepsValue ? drawing.Points[i].Value : chart.YToValue(area, points[i].y + yShift);
        moved.Points[i] = ToolPoint::From(point);
    }
    return moved;
}

ToolData MovedByGrip(ToolData drawing, Grip grip, CToolLogicPoint point)
{
    if (grip.valueOf)
        drawing.Points[*grip.valueOf].Value = point.value;
    if (grip.barOf) {
        // ToolPoint::From supplies the value too, so the current one is put into the point first.
        // If both parts of the grip name this point, that is the value set just above.
        point.value = drawing.Points[*grip.barOf].Value;
        drawing.Points[*grip.barOf] = ToolPoint::From(point);
    }
    return drawing;
}

}  // namespace

Route CModifyTool::OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point)
{
    // During a drag, a message other than a move ends it, whichever button it comes from.
    if (m_drag)
        return message == WM_MOUSEMOVE ? ApplyDrag(chart, point) : EndDrag(chart);

    switch (message) {
    case WM_LBUTTONDOWN: return StartDrag(chart, point);
    case WM_LBUTTONDBLCLK: return OpenNote(chart, point);
    case WM_RBUTTONUP: return OpenMenu(chart, point);
    case WM_MOUSEMOVE: Describe(chart, point);
    }
    return Route::Declined;
}

Route CModifyTool::OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key)
{
    const auto selection = chart.GetDrawings().GetSelection();
    if (message != WM_KEYDOWN || key != VK_DELETE || !selection)
        return Route::Declined;
    chart.GetDrawings().Remove(*selection);
    chart.SaveDrawings();
    return Route::StopTracking;
}

UINT CModifyTool::GetCursorID(CToolPaneBase& chart, CPoint point) const
{
    for (const CShownDrawing& shown : FindSelected(chart))
        if (const auto handle = FindHandleAt(shown, point))
            return handle->cursor;
    return 0;
}

void CModifyTool::DrawFeedback(CToolPaneBase& chart, CDC& dc)
{
    if (m_drag && m_drag->place && chart.IsBarInView(m_drag->place->area, m_drag->place->point.bar))
        CCrossHair(chart, *m_drag->place).Draw(chart, dc);
    if (!dc.IsPrinting())
        for (const CShownDrawing& shown : FindSelected(chart))
            DrawHandles(dc, shown);
}

// Updates the text about the bar under the mouse, since new data may have moved or changed the bar. Any other text in
// the status bar stays.
void CModifyTool::OnBarsChanged(CToolPaneBase& chart)
{
    if (m_described.chart == chart.m_hWnd && !m_described.text.empty() && m_described.text == m_manager.GetStatus())
        Describe(chart, m_described.point);
}

void CModifyTool::OnLeave(CToolPaneBase& chart)
{
    CDrawingList& drawings = chart.GetDrawings();
    if (drawings.GetSelection())
        chart.Invalidate();
    drawings.Select({});
    // A drag cut off here is undone; EndDrag is the path that keeps it.
    if (std::exchange(m_drag, std::nullopt))
        drawings.DropPreview();
}

void CModifyTool::Describe(CToolPaneBase& chart, CPoint point)
{
    const auto place = chart.PointToLogical(chart.HitTestArea(point), point);
    m_described = {chart.m_hWnd, point, place ? chart.FormatPointText(*place) : CString()};
    m_manager.ShowStatus(m_described.text);
}

// Finds the newest drawing at a point. If the point is on one of its handles, the result contains the handle.
std::optional<CModifyTool::Hit> CModifyTool::FindDrawingAt(CToolPaneBase& chart, CPoint point) const
{
    const CDrawingList& drawings = chart.GetDrawings();
    // Starts with the newest. The body of a newer drawing wins over a handle of an older one, and
    // handles count even if their drawing is not selected.
    for (int i = drawings.GetCount() - 1; i >= 0; --i) {
        for (const CShownDrawing& shown : CShownDrawing::FindAll(chart, drawings.GetAll()[i])) {
            // Looked up before the figure is tested, because a handle can lie on the figure. A hit
            // on the figure alone gets an empty grip, which moves the whole drawing.
            const auto handle = FindHandleAt(shown, point);
            if (handle || shown.GetFigure().HitTest(point))
                return Hit{i, shown.GetAnchors().area, handle.value_or(Handle{{}, {}, IDC_SIZEALL})};
        }
    }
    return std::nullopt;
}

std::optional<CModifyTool::Hit> CModifyTool::SelectAt(CToolPaneBase& chart, CPoint point)
{
    const auto hit = FindDrawingAt(chart, point);
    const auto index = hit ? std::optional(hit->index) : std::nullopt;
    if (index != chart.GetDrawings().GetSelection())
        chart.Invalidate();
    chart.GetDrawings().Select(index);
    return hit;
}

Route CModifyTool::StartDrag(CToolPaneBase& chart, CPoint point)
{
    const auto hit = SelectAt(chart, point);
    if (!hit)
        return Route::Declined;
    m_drag = Drag{*hit, point};
    SetCursor(LoadCursor(hit->handle.cursor));
    return Route::StartTracking;
}

Route CModifyTool::ApplyDrag(CToolPaneBase& chart, CPoint point)
{
    CDrawingList& drawings = chart.GetDrawings();
    const auto [index, area, handle] = m_drag->hit;
    // Checked on each move, because the selection or the areas can change during the drag, and the
    // remembered index and area would then no longer fit.
    if (drawings.GetSelection() != index || area >= chart.GetAreaCount())
        return EndDrag(chart);
    // Stays true once set, so the user can drag back to the start and get the old position again,
    // while a plain click changes nothing.
    m_drag->hasMoved |= point != m_drag->start;
    // Starts from the stored drawing, not the preview, so a move applies the full distance from
    // the start: 10 pixels and then 30 give 30, not 40.
    const auto stored = CShownDrawing::Find(chart, area, drawings.GetAll()[index]);
    const auto place = m_aim.AtMouse(chart, point, area);
    if (!m_drag->hasMoved || !stored || !place || stored->GetKind().handles == DrawingKind::Handles::None)
        return Route::Handled;

    const ToolData moved = handle.grip.IsWhole() ? MovedWhole(*stored, m_drag->start, point)
                                                 : MovedByGrip(drawings.GetAll()[index], handle.grip, place->point);
    // A drawing that has shrunk to nothing is not accepted: the user could never select it again.
    const auto shown = CShownDrawing::Find(chart, area, moved);
    if (shown && !shown->GetFigure().IsEmpty())
        drawings.SetPreview(index, moved);
    if (!handle.grip.IsWhole())
        m_drag->place = place;
    m_manager.ShowStatus(chart.FormatPointText(*place));
    chart.RedrawWindow();
    return Route::Handled;
}

Route CModifyTool::EndDrag(CToolPaneBase& chart)
{
    m_drag.reset();
    chart.GetDrawings().KeepPreview();
    chart.SaveDrawings();
    return Route::StopTracking;
}

Route CModifyTool::OpenMenu(CToolPaneBase& chart, CPoint point)
{
    const auto hit = SelectAt(chart, point);
    if (!hit)
        return Route::Declined;
    // A copy, because messages handled while the menu is open can change the list.
    const ToolData drawing = chart.GetDrawings().GetAll()[hit->index];
    if (!FindDrawingKind(drawing.ToolID)->hasStyle)
        return Route::Handled;

    const HWND hwndChart = chart.m_hWnd;
    chart.ClientToScreen(&point);
    const UINT command = CMenu::LoadPopup(IDM_SELECTED_DRAWING)
                             .TrackPopupMenu(TPM_RIGHTBUTTON | TPM_NONOTIFY | TPM_RETURNCMD, point.x, point.y, &chart);
    // The window is tested before the chart is used, since the chart can be closed while the menu
    // runs its message loop. The selection must still be the drawing for which the menu was
    // opened.
    if (!CWnd::FromHandle(hwndChart) || chart.GetDrawings().GetSelection() != hit->index)
        return Route::Handled;
    if (command == ID_DRAWING_COLORS)
        EditColors(chart, hit->index, drawing);
    else if (command == ID_DRAWING_LINE)
        EditLineStyle(chart, hit->index, drawing);
    return Route::Handled;
}

Route CModifyTool::OpenNote(CToolPaneBase& chart, CPoint point)
{
    const auto hit = SelectAt(chart, point);
    if (!hit)
        return Route::Declined;
    if (const ToolData& drawing = chart.GetDrawings().GetAll()[hit->index]; drawing.ToolID == Tool::Note)
        EditNote(chart, hit->index, drawing);
    // The chart may be gone after the dialog, so it is not used again.
    return Route::Handled;
}
