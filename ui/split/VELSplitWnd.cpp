/*
 * Lays out child windows by a CArea and lets the mouse move the bars between them. m_panes[i] is
 * the window for pane i of m_area, so both lists must change together. A drag works on a copy in
 * m_drag, which GetShownArea returns in place of the scaled m_area; EndDrag drops the copy or
 * records the old state and adopts it. Splits, merges, undo and finished drags end in TakeArea,
 * which sorts both lists, places the windows and reports the change.
 */
#include "ui/split/VELSplitWnd.h"

namespace {

constexpr std::size_t undoSteps = 10;
constexpr int gripTolerance = 2;  // distance in pixels at which the mouse still grabs a bar

}  // namespace

const MessageMap CVELSplitWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_SETCURSOR, &CVELSplitWnd::OnSetCursor},
                                              {WM_LBUTTONDOWN, &CVELSplitWnd::OnLButtonDown},
                                              {WM_MOUSEMOVE, &CVELSplitWnd::OnMouseMove},
                                              {WM_LBUTTONUP, &CVELSplitWnd::OnLButtonUp},
                                              {WM_CAPTURECHANGED, &CVELSplitWnd::OnCaptureChanged},
                                              {WM_SIZE, &CVELSplitWnd::PlacePanes},
                                          }};

void CVELSplitWnd::SetPanes(const CArea& area, Panes panes)
{
    m_zoomed = nullptr;
    // The history refers to the old windows by plain pointers.
    m_history.clear();
    m_area = area;
    // The old windows are now in the parameter and are released after the new ones have been
    // placed.
    panes.swap(m_panes);
    PlacePanes();
}

CWnd* CVELSplitWnd::GetPane(int index) const
{
    return index >= 0 && index < GetPaneCount() ? m_panes[index].get() : nullptr;
}

int CVELSplitWnd::GetPaneIndex(const CWnd* pane) const
{
    const auto found = std::ranges::find(m_panes, pane, &std::unique_ptr<CWnd>::get);
    return found == m_panes.end() ? -1 : static_cast<int>(found - m_panes.begin());
}

bool CVELSplitWnd::CanSplit(const CWnd* pane, SplitKind kind) const
{
    // Judged at the present size, where a pane may be too small or, in a tiny window, even empty.
    const CArea shown = GetShownArea();
    return !m_zoomed && !m_drag && shown.IsValid() && shown.CanSplit(GetPaneIndex(pane), kind);
}

bool CVELSplitWnd::Split(const CWnd* pane, SplitKind kind, Panes newPanes)
{
    if (!CanSplit(pane, kind) || std::ssize(newPanes) != CArea::GetPartCount(kind) - 1)
        return false;
    CArea area = GetShownArea();
    area.Split(GetPaneIndex(pane), kind);
    // Same order as in CArea::Split, which adds the new rectangles at the end.
    std::ranges::move(newPanes, std::back_inserter(m_panes));
    m_history.clear();
    TakeArea(area);
    return true;
}

bool CVELSplitWnd::CanMergedBy(const CWnd* pane, MergeSide side) const
{
    return !m_zoomed && !m_drag && m_area.CanMerge(GetPaneIndex(pane), side);
}

bool CVELSplitWnd::MergedBy(const CWnd* pane, MergeSide side)
{
    if (!CanMergedBy(pane, side))
        return false;
    // Must be looked up before the move, which leaves null in the list.
    const int index = GetPaneIndex(pane);
    const std::unique_ptr<CWnd> gone = std::move(m_panes[index]);
    m_panes.erase(m_panes.begin() + index);
    m_area.Merge(index, side);
    m_history.clear();
    gone->DestroyWindow();
    TakeArea(m_area);
    return true;
}

void CVELSplitWnd::MoveEdge(const CWnd* pane, int pixels)
{
    CArea shown = GetShownArea();
    const int index = GetPaneIndex(pane);
    const CRect rect = index < 0 ? CRect() : shown.GetPaneRect(index);
    const std::optional<SplitBar> bar = shown.FindBar({rect.right, rect.CenterPoint().y});
    if (index < 0 || !bar || !bar->isUpright)
        return;
    const int minSize = shown.GetMinSize();
    // Here the bar may go beyond the minimum size that limits the user's drags. The old value must
    // be back before the area is kept.
    shown.SetMinSize(1);
    shown.MoveBar(*bar, bar->GetPosition() + pixels);
    shown.SetMinSize(minSize);
    TakeArea(shown);
}

void CVELSplitWnd::Undo()
{
    if (!CanUndo() || m_zoomed || m_drag)
        return;
    const Arrangement last = std::move(m_history.back());
    m_history.pop_back();
    // Puts the windows into the order that matches last.area. Each is found in last.panes, as the
    // history is emptied whenever windows come or go.
    std::ranges::sort(m_panes, {}, [&](const auto& pane) { return std::ranges::find(last.panes, pane.get()); });
    TakeArea(last.area);
}

void CVELSplitWnd::ZoomPane(const CWnd* pane)
{
    m_zoomed = GetPane(GetPaneIndex(pane));
    PlacePanes();
}

BOOL CVELSplitWnd::PreTranslateMessage(MSG* message)
{
    const CWnd* target = FromHandle(message->hwnd);
    // The grip reaches 2 pixels into the panes, where clicks go to their windows. Such a click is
    // swallowed if it starts a drag, and otherwise goes on to the pane.
    if (message->message == WM_LBUTTONDOWN && GetPaneIndex(target) >= 0) {
        CPoint point = UnpackPoint(message->lParam);
        target->MapWindowPoints(this, &point);
        OnLButtonDown(0, point);
        return IsTracking();
    }
    return CWnd::PreTranslateMessage(message);
}

BOOL CVELSplitWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    const auto bar = under == this || GetPaneIndex(under) >= 0 ? FindBarToDrag(point) : std::nullopt;
    if (!bar)
        return CWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(bar->isUpright ? IDC_SIZEWE : IDC_SIZENS));
    return TRUE;
}

void CVELSplitWnd::OnLButtonDown(UINT, CPoint point)
{
    const std::optional<SplitBar> bar = FindBarToDrag(point);
    if (!bar)
        return;
    SetCapture();
    m_drag = Drag{*bar, point, GetShownArea()};
}

void CVELSplitWnd::OnMouseMove(UINT, CPoint point)
{
    if (!m_drag)
        return;
    // Counted from the start and not from the last move, so a bar that was held at its limit meets
    // the mouse again on the way back.
    const CSize moved = point - m_drag->start;
    m_drag->shown.MoveBar(m_drag->bar, m_drag->bar.GetPosition() + (m_drag->bar.isUpright ? moved.cx : moved.cy));
    PlacePanes();
}

void CVELSplitWnd::OnLButtonUp()
{
    EndDrag(true);
}

void CVELSplitWnd::OnCaptureChanged()
{
    EndDrag(false);
}

void CVELSplitWnd::PlacePanes()
{
    const CRect client = GetClientRect();
    if (client.IsRectEmpty() || m_panes.empty())
        return;
    const CArea shown = GetShownArea();
    const CRect whole = client.Deflated(shown.GetBorder(), shown.GetBorder());
    for (int index = 0; index < GetPaneCount(); ++index) {
        CWnd& pane = *m_panes[index];
        const bool isShown = !m_zoomed || m_zoomed == &pane;
        if (isShown)
            pane.MoveWindow(m_zoomed ? whole : shown.GetPaneRect(index));
        pane.ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
    }
    Invalidate();
}

CArea CVELSplitWnd::GetShownArea() const
{
    return m_drag ? m_drag->shown : m_area.Scaled(GetClientRect().Size());
}

std::optional<SplitBar> CVELSplitWnd::FindBarToDrag(CPoint point) const
{
    return m_zoomed || !CanDrag() ? std::nullopt : GetShownArea().FindBar(point, gripTolerance);
}

void CVELSplitWnd::EndDrag(bool keep)
{
    if (!m_drag)
        return;
    // m_drag must be empty before ReleaseCapture, which sends WM_CAPTURECHANGED and so calls
    // EndDrag(false) again; that call then returns at once. GetShownArea below also needs it empty
    // to give the state before the drag.
    const CArea dragged = std::exchange(m_drag, std::nullopt)->shown;
    if (HasCapture())
        ReleaseCapture();
    if (!keep || !dragged.IsValid() || dragged == GetShownArea())
        return PlacePanes();

    if (m_history.size() == undoSteps)
        m_history.erase(m_history.begin());
    // Stores m_area and not its scaled form, so that Undo brings back the exact proportions.
    m_history.push_back({m_area, {}});
    for (const auto& pane : m_panes)
        m_history.back().panes.push_back(pane.get());
    TakeArea(dragged);
}

void CVELSplitWnd::TakeArea(CArea area)
{
    Panes sorted;
    // Sort returns the old indices in the new order, so each window follows its rectangle.
    for (const int index : area.Sort())
        sorted.push_back(std::move(m_panes[index]));
    m_panes = std::move(sorted);
    m_area = std::move(area);
    PlacePanes();
    OnPanesChanged();
}
