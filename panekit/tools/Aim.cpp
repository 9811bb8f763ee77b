/*
 * Turns mouse positions and keys into a bar and a value of a chart. ByKey computes the next place,
 * remembers it and moves the mouse pointer there; the mouse move that this causes comes back
 * through AtMouse, which recognises the pixel and returns the remembered place. That keeps the
 * exact value, which a whole pixel can't express. A position that isn't recognised clears the
 * memory and is looked up in the chart, with a held snap key applied.
 */
#include "panekit/tools/Aim.h"

#include "panekit/tools/ToolPaneBase.h"

namespace {

constexpr int SHIFT_STEP = 3, CONTROL_STEP = 20;
constexpr std::size_t REMEMBERED_POINTS = 8;

struct SnapKey {
    UINT key;
    double CToolLogicPoint::*price;
    // another key that must be held at the same time; Ctrl is not needed while a drawing is being placed
    UINT with = 0;
};

constexpr SnapKey SNAP_KEYS[] = {
    {VK_PRIOR, &CToolLogicPoint::high},         {VK_OEM_6, &CToolLogicPoint::high},
    {'1', &CToolLogicPoint::high, VK_SHIFT},    {'Q', &CToolLogicPoint::high, VK_CONTROL},
    {VK_NEXT, &CToolLogicPoint::low},           {VK_OEM_7, &CToolLogicPoint::low},
    {'A', &CToolLogicPoint::low, VK_CONTROL},   {VK_OEM_4, &CToolLogicPoint::close},
    {'W', &CToolLogicPoint::close, VK_CONTROL},
};

std::optional<ChartPlace> Snap(const CToolPaneBase& chart, ChartPlace place, const auto& isPressed)
{
    const auto snap = std::ranges::find_if(SNAP_KEYS, [&](const SnapKey& candidate) {
        const UINT with = candidate.with;
        // Ctrl counts as held while the chart is tracking, so Q, A and W work alone then; the 1
        // key still needs Shift.
        return isPressed(candidate.key)
               && (with == 0 || IsKeyDown(with) || (with == VK_CONTROL && chart.GetTracking()));
    });
    if (snap == std::end(SNAP_KEYS) || place.area != CToolPaneBase::MAIN_AREA)
        return std::nullopt;
    // Panes of other kinds use the close for every snap key.
    place.point.value = chart.GetPaneKind() == PaneKind::Bars ? place.point.*snap->price : place.point.close;
    return place;
}

// Returns the place that lies `count` bars further. In the main area its value is the closing price of the new bar.
ChartPlace StepBars(CToolPaneBase& chart, const ChartPlace& from, int count)
{
    // Steps past either end stop at the first or last bar: 20 back from bar 5 gives bar 0. The
    // area needs at least one bar, or the bounds of the clamp would cross.
    const int bar = std::clamp(from.point.bar + count, 0, chart.GetBarCount(from.area) - 1);
    ChartPlace to{from.area, chart.GetBar(from.area, bar)};
    // A value of 0 counts as no closing price, so the old value stays.
    if (from.area != CToolPaneBase::MAIN_AREA || to.point.value == 0)
        to.point.value = from.point.value;
    if (!chart.IsBarInView(from.area, bar))
        chart.ScrollToBar(from.area, bar);
    return to;
}

// Returns the nearest place in the next area of the chart: above for a `direction` of -1, below for 1.
std::optional<ChartPlace> EnterNeighbour(const CToolPaneBase& chart, const ChartPlace& from, int direction)
{
    for (int area = from.area + direction; area >= 0 && area < chart.GetAreaCount(); area += direction) {
        const CRect rect = chart.GetAreaRect(area);
        // Areas with an empty rectangle are passed over. Going down enters at the top edge, going
        // up at the bottom one, at the same x.
        if (!rect.IsRectEmpty())
            return chart.PointToLogical(area, {chart.LogicalToPoint(from).x, direction > 0 ? rect.top : rect.bottom});
    }
    return std::nullopt;
}

ChartPlace StepValue(const CToolPaneBase& chart, const ChartPlace& from, int stepsDown, CAim::Areas areas)
{
    ChartPlace to = from;
    to.point.value = chart.StepValue(from.area, from.point.value, stepsDown);
    const CRect rect = chart.GetAreaRect(from.area);
    const int y = chart.ValueToY(from.area, to.point.value);
    // A place that the step leaves unchanged is treated like one outside the area, and so can lead
    // to the neighbour too.
    if (y >= rect.top && y < rect.bottom && to != from)
        return to;

    if (areas == CAim::Areas::Any)
        if (const auto entered = EnterNeighbour(chart, from, stepsDown > 0 ? 1 : -1))
            return *entered;
    // With an area from y = 100 to 200, a step to 205 ends at 199, the last row inside.
    to.point.value = chart.YToValue(from.area, std::clamp(y, rect.top, rect.bottom - 1));
    return to;
}

}  // namespace

std::optional<ChartPlace> CAim::AtMouse(const CToolPaneBase& chart, CPoint point, std::optional<int> area)
{
    if (IsEchoOfKeys(point) && m_keyedPlace->area == area.value_or(m_keyedPlace->area)) {
        const CToolLogicPoint& keyed = m_keyedPlace->point;
        // The bars may have changed or scrolled since the key press. The remembered place holds
        // only if its date and time still have the same index and the bar is in view.
        const bool isStillThere = chart.FindBar(m_keyedPlace->area, keyed.date, keyed.time) == keyed.bar
                                  && chart.IsBarInView(m_keyedPlace->area, keyed.bar);
        if (isStillThere)
            return m_keyedPlace;
    }
    Reset();
    const auto place = chart.PointToLogical(area.value_or(chart.HitTestArea(point)), point);
    return place ? Snap(chart, *place, IsKeyDown).value_or(*place) : place;
}

std::optional<ChartPlace> CAim::AtCursor(const CToolPaneBase& chart, std::optional<int> area)
{
    return AtMouse(chart, GetCursorIn(chart), area);
}

bool CAim::IsEchoOfKeys(CPoint point) const
{
    return std::ranges::count(m_keyedPoints, point) > 0;
}

std::optional<ChartPlace> CAim::ByKey(CToolPaneBase& chart, ChartPlace from, UINT message, UINT key, Areas areas)
{
    const CSize direction = DirectionOfKey(message, key);
    const int step = IsKeyDown(VK_CONTROL) ? CONTROL_STEP : IsKeyDown(VK_SHIFT) ? SHIFT_STEP : 1;
    const auto isPressed = [&](UINT other) { return message == WM_KEYDOWN && key == other; };

    const std::optional<ChartPlace> to = direction.cx != 0   ? StepBars(chart, from, direction.cx * step)
                                         : direction.cy != 0 ? StepValue(chart, from, direction.cy * step, areas)
                                                             : Snap(chart, from, isPressed);
    if (to)
        MovePointerTo(chart, *to);
    return to;
}

void CAim::MovePointerTo(const CToolPaneBase& chart, const ChartPlace& place)
{
    const CRect rect = chart.GetAreaRect(place.area);
    CPoint point = chart.LogicalToPoint(place);
    point = {std::clamp(point.x, rect.left, rect.right - 1), std::clamp(point.y, rect.top, rect.bottom - 1)};

    m_keyedPlace = place;
    // Several moves can be under way when a key repeats, so the last 8 points are kept, not just
    // the newest. They are in client coordinates, as AtMouse gets them, and are stored before
    // SetCursorPos causes the move.
    if (m_keyedPoints.size() == REMEMBERED_POINTS)
        m_keyedPoints.erase(m_keyedPoints.begin());
    m_keyedPoints.push_back(point);
    chart.ClientToScreen(&point);
    SetCursorPos(point.x, point.y);
}

CPoint GetCursorIn(const CToolPaneBase& chart)
{
    CPoint point = GetCursorPos();
    chart.ScreenToClient(&point);
    return point;
}

bool IsClickKey(UINT message, UINT key)
{
    return message == WM_KEYDOWN && (key == VK_SPACE || key == VK_RETURN);
}

CSize DirectionOfKey(UINT message, UINT key)
{
    if (message != WM_KEYDOWN)
        return {};
    // Each comparison counts as 0 or 1: Up gives (0, -1), as y grows downwards.
    return {(key == VK_RIGHT) - (key == VK_LEFT), (key == VK_DOWN) - (key == VK_UP)};
}
