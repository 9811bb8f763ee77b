/*
 * Erases the drawings hit at a point, which is that of a mouse press or, for the keyboard, that of
 * the mouse pointer. Both paths end in EraseAt. The arrow keys move the real pointer, so the tool
 * keeps no position of its own.
 */
#include "panekit/tools/editing/EraserTool.h"

#include "panekit/tools/Aim.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/drawings/ShownDrawing.h"

namespace {

constexpr int CONTROL_STEP = 3;

void EraseAt(CToolPaneBase& chart, CPoint point)
{
    const auto isHit = [&](const CShownDrawing& shown) { return shown.GetFigure().HitTest(point); };
    CDrawingList& drawings = chart.GetDrawings();
    // Counts down because a removal shifts the later drawings: once 3 is removed, the old 4
    // becomes 3, and it has been tested already.
    for (int i = drawings.GetCount() - 1; i >= 0; --i)
        if (std::ranges::any_of(CShownDrawing::FindAll(chart, drawings.GetAll()[i]), isHit))
            drawings.Remove(i);
    chart.SaveDrawings();
}

}  // namespace

Route CEraserTool::OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point)
{
    const bool isPress = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK;
    if (!isPress || chart.HitTestArea(point) == CToolPaneBase::NO_AREA)
        return Route::Declined;
    EraseAt(chart, point);
    return Route::Handled;
}

Route CEraserTool::OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key)
{
    const CSize direction = DirectionOfKey(message, key);
    if (direction == CSize() && !IsClickKey(message, key))
        return Route::Declined;
    const CRect plot = chart.GetPlotRect();
    CPoint point = GetCursorIn(chart);
    if (!plot.PtInRect(point))
        return Route::Handled;

    if (IsClickKey(message, key)) {
        EraseAt(chart, point);
        return Route::Handled;
    }
    const int step = IsKeyDown(VK_CONTROL) ? CONTROL_STEP : 1;
    // PtInRect excludes right and bottom: with right = 500, x 498 plus a Ctrl step of 3 stops at
    // 499, so the next key still finds the pointer inside.
    point = {std::clamp(point.x + direction.cx * step, plot.left, plot.right - 1),
             std::clamp(point.y + direction.cy * step, plot.top, plot.bottom - 1)};
    chart.ClientToScreen(&point);
    SetCursorPos(point.x, point.y);
    return Route::Handled;
}
