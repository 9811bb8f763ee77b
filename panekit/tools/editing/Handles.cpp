/*
 * Builds the handles of a drawing from its anchor points and uses the same list for hit testing
 * and painting. FindHandleAt returns the first match, so the order of the list decides which of
 * two overlapping handles the user gets. Painting and hits are both limited to the bounds of the
 * figure.
 */
#include "panekit/tools/editing/Handles.h"

#include "panekit/tools/ToolPaneBase.h"
#include "platform/drawing/Scoped.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int HALF_SIDE = 4;

CRect SquareAround(CPoint point)
{
    return CRect(point, point).Inflated(HALF_SIDE, HALF_SIDE);
}

// Returns handles at the corners, in the middle of each side and in the centre.
std::vector<Handle> GetBoxHandles(CPoint first, CPoint second)
{
    const CPoint ends[] = {first, second};
    const CPoint middle = CRect(first, second).CenterPoint();
    // The empty entry stands for the middle and leaves that coordinate out of the grip. It comes
    // last, so in a tiny box the corners win over the centre.
    const std::optional<int> sources[] = {0, 1, std::nullopt};

    std::vector<Handle> handles;
    for (const auto barOf : sources) {
        for (const auto valueOf : sources) {
            const CPoint point(barOf ? ends[*barOf].x : middle.x, valueOf ? ends[*valueOf].y : middle.y);
            // Compares positions, not indexes, so the arrow fits whichever way the box was
            // dragged: top left gives false == false, IDC_SIZENWSE, and top right true against
            // false, IDC_SIZENESW.
            const UINT diagonal = (point.x > middle.x) == (point.y > middle.y) ? IDC_SIZENWSE : IDC_SIZENESW;
            const UINT cursor = barOf ? (valueOf ? diagonal : IDC_SIZEWE) : (valueOf ? IDC_SIZENS : IDC_SIZEALL);
            handles.push_back({SquareAround(point), {barOf, valueOf}, cursor});
        }
    }
    return handles;
}

}  // namespace

std::vector<Handle> GetHandles(const CShownDrawing& shown)
{
    const auto& points = shown.GetAnchors().points;
    std::vector<Handle> handles;
    switch (shown.GetKind().handles) {
    case DrawingKind::Handles::None: break;
    case DrawingKind::Handles::Box: return GetBoxHandles(points[0], points[1]);
    case DrawingKind::Handles::Points:
        // Runs from last to first, so that the later point is grabbed where two points coincide.
        for (int i = shown.GetKind().pointCount - 1; i >= 0; --i)
            handles.push_back({SquareAround(points[i]), {i, i}, IDC_CROSS});
        break;
    case DrawingKind::Handles::Uprights:
        handles.push_back({SquareAround(points[0]), {0, 0}, IDC_CROSS});
        // These empty grips move the whole drawing. The handle of point 0 was added first and wins
        // where a line runs through it.
        for (const Figure::Line& line : shown.GetFigure().lines)
            handles.push_back({SquareAround({line.from.x, points[0].y}), {}, IDC_SIZEALL});
        break;
    }
    return handles;
}

std::optional<Handle> FindHandleAt(const CShownDrawing& shown, CPoint point)
{
    if (shown.GetFigure().bounds.PtInRect(point))
        for (const Handle& handle : GetHandles(shown))
            if (handle.square.PtInRect(point))
                return handle;
    return std::nullopt;
}

void DrawHandles(CDC& dc, const CShownDrawing& shown)
{
    const CColorSet& colors = shown.GetAnchors().chart.GetColors();
    const ScopedClip clip(dc, shown.GetFigure().bounds);
    if (shown.GetKind().tool == Tool::Note)
        shown.DrawRubberBand(dc);
    for (const Handle& handle : GetHandles(shown)) {
        dc.FillSolidRect(handle.square, colors.GetColor(Color::BG));
        dc.FrameSolidRect(handle.square, colors.GetColor(Color::Text));
    }
}
