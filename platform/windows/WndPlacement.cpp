// CWnd: place, size and state.
#include "platform/drawing/SystemMetrics.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/NonClient.h"
#include "platform/windows/internal/Placement.h"

namespace {

// A null window gives (0, 0), the origin of the screen. That is why a null target in
// MapWindowPoints means screen coordinates.
CPoint ClientOriginOf(const CWnd* window)
{
    const NodePtr node = WindowNode::Of(window);
    return node ? node->ClientScreenOrigin() : CPoint();
}

// SWP_NOSIZE and SWP_NOMOVE keep the present size or corner, and negative sizes become 0.
CRect WantedRect(WindowNode& node, const WINDOWPOS& position)
{
    CSize size =
        position.flags & SWP_NOSIZE ? node.rect.Size() : CSize(std::max(position.cx, 0), std::max(position.cy, 0));
    // Limits are asked only for a resizable top-level window whose size really changes, so a plain
    // move is never altered by them.
    if (node.IsTopLevel() && node.HasStyle(WS_THICKFRAME) && size != node.rect.Size())
        size = LimitedSize(size, AskSizeLimits(node));
    return {position.flags & SWP_NOMOVE ? node.rect.TopLeft() : CPoint(position.x, position.y), size};
}

// The state that a ShowWindow command asks for; nullopt: the window keeps its state.
std::optional<DWORD> SizeStateOf(int command, const WindowNode& node)
{
    switch (command) {
    case SW_MAXIMIZE: return WS_MAXIMIZE;
    case SW_MINIMIZE:
    case SW_SHOWMINIMIZED:
    case SW_SHOWMINNOACTIVE: return WS_MINIMIZE;
    case SW_RESTORE:
    // A minimised window keeps its WS_MAXIMIZE bit, so restoring it leads back to maximised if it
    // was so before. A second restore then yields 0, the normal state.
    case SW_SHOWNORMAL: return node.HasStyle(WS_MINIMIZE) ? node.style & WS_MAXIMIZE : 0;
    case SW_SHOWNOACTIVATE:  // also restores a minimised window; SW_SHOWNA would leave it minimised
        return node.HasStyle(WS_MINIMIZE) ? std::optional(node.style & WS_MAXIMIZE) : std::nullopt;
    default: return std::nullopt;
    }
}

// Moves the window into sight, with the title bar that the desktop puts above it.
void MoveIntoSight(CWnd& window, const WindowNode& node, CRect rect)
{
    const int title = HasDesktopFrame(node) ? GetSystemMetrics(SM_CYCAPTION) : 0;
    // The title bar is added to the rectangle while it is fitted and taken off afterwards. With a
    // title of 30 and a work area starting at 0, a top of 10 becomes -20, is moved to 0 and ends
    // as 30, leaving room for the bar.
    rect.top -= title;
    rect = MovedIntoWorkArea(rect);
    rect.top += title;
    window.MoveWindow(rect);
}

}  // namespace

CRect CWnd::GetClientRect() const
{
    return m_node ? CRect(CPoint(), m_node->client.Size()) : CRect();
}

CRect CWnd::GetWindowRect() const
{
    return m_node ? m_node->Bounds() + m_node->ScreenOrigin() : CRect();
}

CRect CWnd::GetRectInParent() const
{
    return m_node ? m_node->rect : CRect();
}

void CWnd::ClientToScreen(CPoint* point) const
{
    MapWindowPoints(nullptr, point);
}

void CWnd::ClientToScreen(CRect* rect) const
{
    MapWindowPoints(nullptr, rect);
}

void CWnd::ScreenToClient(CPoint* point) const
{
    *point = *point + -ClientOriginOf(this);
}

void CWnd::ScreenToClient(CRect* rect) const
{
    *rect = *rect - ClientOriginOf(this);
}

void CWnd::MapWindowPoints(const CWnd* to, CPoint* points, int count) const
{
    // Goes through the screen: with this client at (100, 100) and the target's at (40, 30), the
    // point (5, 5) becomes (65, 75).
    for (CPoint& point : std::span(points, count))
        point += ClientOriginOf(this) - ClientOriginOf(to);
}

void CWnd::MapWindowPoints(const CWnd* to, CRect* rect) const
{
    rect->OffsetRect(ClientOriginOf(this) - ClientOriginOf(to));
}

void CWnd::MoveWindow(const CRect& rect, BOOL /*repaint*/)
{
    SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
}

BOOL CWnd::SetWindowPos(const CWnd* insertAfter, int x, int y, int cx, int cy, UINT flags)
{
    const NodePtr node = WindowNode::Of(this);
    if (!node)
        return FALSE;
    WINDOWPOS position{m_hWnd, x, y, cx, cy, flags};
    // The handler may rewrite the position, so the steps below read position and not the
    // arguments. Only insertAfter is still taken from the caller.
    node->Send(WM_WINDOWPOSCHANGING, 0, ToParam(&position));

    if (!(position.flags & SWP_NOZORDER))
        Restack(*node, insertAfter);
    // Hiding comes before the move and showing after it, so the window isn't seen travelling
    // between its old and new place.
    if (position.flags & SWP_HIDEWINDOW)
        SetVisible(*node, false);
    SetRect(*node, WantedRect(*node, position));
    if (position.flags & SWP_FRAMECHANGED)
        RecalculateFrame(*node);
    if (position.flags & SWP_SHOWWINDOW)
        SetVisible(*node, true);
    if (!(position.flags & SWP_NOACTIVATE) && node->IsTopLevel() && node->IsVisible() && MayTakeKeys(node))
        Activate(node);

    // Limits and handlers may have changed the outcome, so the closing message carries the
    // rectangle that the node really has.
    position = {node->hwnd, node->rect.left, node->rect.top, node->rect.Width(), node->rect.Height(), position.flags};
    node->Send(WM_WINDOWPOSCHANGED, 0, ToParam(&position));
    return TRUE;
}

void CWnd::BringWindowToTop()
{
    // SWP_NOACTIVATE is absent, so a visible top-level window that may take the keys is also
    // activated.
    SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
}

void CWnd::CenterWindow(const CWnd* over)
{
    if (!m_node)
        return;
    const CSize size = m_node->rect.Size();
    // A child is centred in its parent's client area, and over is ignored.
    if (m_node->parent)
        return MoveWindow(CRect(CPoint(), m_node->parent->client.Size()).Centered(size));
    if (!over && GetParent())
        over = GetParent()->GetTopLevelWindow();
    // A hidden or minimised window is no useful place to centre on; the first monitor's work area
    // takes over.
    const bool isOverWindow = over && over->IsWindowVisible() && !over->IsIconic();
    MoveIntoSight(*this, *m_node,
                  (isOverWindow ? over->GetWindowRect() : GetMonitors().front().workArea).Centered(size));
}

void CWnd::CalcWindowRect(CRect* clientRect) const
{
    if (!m_node)
        return;
    const int border = BorderWidth(*m_node);
    // The caption's height is added at the top only, the border on all four sides.
    clientRect->InflateRect(border, border + CaptionHeight(*m_node), border, border);
}

BOOL CWnd::GetWindowPlacement(WINDOWPLACEMENT* placement) const
{
    if (!m_node)
        return FALSE;
    *placement = {IsIconic() ? SW_SHOWMINIMIZED : IsZoomed() ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL, m_node->normalRect};
    return TRUE;
}

BOOL CWnd::SetWindowPlacement(const WINDOWPLACEMENT* placement)
{
    const NodePtr node = WindowNode::Of(this);
    if (!node)
        return FALSE;
    // Both state bits go first, so the rectangle is applied to a window in its normal state;
    // showCmd then sets the state anew.
    node->style &= ~(WS_MAXIMIZE | WS_MINIMIZE);
    if (node->parent)
        MoveWindow(placement->rcNormalPosition);
    else
        MoveIntoSight(*this, *node, placement->rcNormalPosition);
    // Moving sends messages whose handlers may end the window, so it is shown only if the node
    // still has one.
    if (node->wnd)
        ShowWindow(placement->showCmd);
    return TRUE;
}

BOOL CWnd::ShowWindow(int command)
{
    const NodePtr node = WindowNode::Of(this);
    if (!node)
        return FALSE;
    const bool wasVisible = node->HasStyle(WS_VISIBLE);
    const bool shows = command != SW_HIDE;
    // WM_SHOWWINDOW announces a change of visibility, so repeating a command doesn't send it
    // again.
    if (shows != wasVisible)
        node->Send(WM_SHOWWINDOW, shows);
    // The state is set before the window becomes visible, so it appears at its final size.
    if (const std::optional<DWORD> state = SizeStateOf(command, *node))
        SetSizeState(*node, *state);
    SetVisible(*node, shows);

    const bool activates = command != SW_SHOWNA && command != SW_SHOWNOACTIVATE && !node->HasStyle(WS_MINIMIZE);
    // SW_SHOW on a window that was already shown leaves the activation alone, while other
    // activating commands, such as SW_RESTORE, still claim it. SW_HIDE fails at IsVisible.
    if (activates && node->IsTopLevel() && node->IsVisible() && (!wasVisible || command != SW_SHOW)
        && MayTakeKeys(node))
        Activate(node);
    return wasVisible;
}

CSeenPicture::Time StandsSince(const CWnd& window)
{
    const NodePtr node = WindowNode::Of(&window);
    return node ? StandsSince(*node) : CSeenPicture::Time();
}

void NoteOtherContent(const CWnd& window, ChangedIn where)
{
    // Time::max() stands for no press. A change within the same window during a press leaves the
    // times alone; one in another window always restarts them.
    const bool isByPress = CSeenPicture::GetPressTime() != CSeenPicture::Time::max();
    if (const NodePtr node = WindowNode::Of(&window); node && (where == ChangedIn::AnotherWindow || !isByPress))
        node->placedAt = node->unaskedAt = std::chrono::steady_clock::now();
}

BOOL CWnd::IsWindowVisible() const
{
    return m_node && m_node->IsVisible();
}

void CWnd::SetFullScreen(bool on)
{
    // exchange stores the new value and tells whether it differs, so a repeated call doesn't lay
    // the window out again.
    if (m_node && std::exchange(m_node->isFullScreen, on) != on)
        SetRect(*m_node, RectOfState(*m_node));
}

// Returns whether the window was disabled before, not whether the call succeeded.
BOOL CWnd::EnableWindow(BOOL enable)
{
    const NodePtr node = WindowNode::Of(this);
    if (!node)
        return FALSE;
    const bool wasDisabled = node->HasStyle(WS_DISABLED);
    if (wasDisabled == !enable)
        return wasDisabled;

    // The flag is known to differ from the wish, so flipping it is enough. It changes before the
    // messages below, whose handlers therefore see the new state.
    node->style ^= WS_DISABLED;
    if (node->parent)
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME);
    if (!enable) {
        node->Send(WM_CANCELMODE);
        // A disabled window must not go on receiving the mouse. The focus is given up here only by
        // a child.
        GiveUpCapture(*node, Manner::WithMessages);
        if (node->parent)
            GiveUpFocus(*node, Manner::WithMessages);
    }
    node->Send(WM_ENABLE, enable != FALSE);
    return wasDisabled;
}

BOOL CWnd::IsWindowEnabled() const
{
    return m_node && !m_node->HasStyle(WS_DISABLED);
}
