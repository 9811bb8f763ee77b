// CWnd: invalidating, painting at once, and scrolling pixels and bars.
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/drawing/internal/Surface.h"
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/NativeWindow.h"
#include "platform/windows/internal/NonClient.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

namespace {

// SB_HORZ and SB_VERT index the node's scrollBars, so SetScrollInfo and GetScrollInfo turn away
// other values before they reach it.
bool IsOwnBar(int bar)
{
    return bar == SB_HORZ || bar == SB_VERT;
}

}  // namespace

void CWnd::Invalidate(BOOL erase)
{
    InvalidateRect(nullptr, erase);
}

void CWnd::InvalidateRect(const CRect* rect, BOOL erase)
{
    if (m_node)
        InvalidateClient(*m_node, rect ? *rect : m_node->Bounds(), erase);
}

void CWnd::InvalidateRgn(const CRgn* region, BOOL erase)
{
    if (m_node)
        InvalidateClient(*m_node, region ? QRegion(region->GetData()) : QRegion(ToQt(m_node->Bounds())), erase);
}

void CWnd::InvalidateFrame()
{
    if (m_node)
        InvalidateNonClient(*m_node);
}

// Gives the bounding box of the invalid region, so two distant patches are reported as one
// rectangle with the valid gap between them. rect may be null when only the answer matters.
BOOL CWnd::GetUpdateRect(CRect* rect) const
{
    const CRect bounds = m_node ? FromQt(m_node->invalid.boundingRect()) : CRect();
    if (rect)
        *rect = bounds;
    return !bounds.IsRectEmpty();
}

void CWnd::UpdateWindow()
{
    // Painting runs handlers that may destroy this window. The local NodePtr is used from here on
    // instead of members, and isAlive is asked again before the result is shown.
    const NodePtr node = WindowNode::Of(this);
    if (!node || !node->IsVisible())
        return;
    PaintTreeNow(*node);
    if (node->isAlive)
        CNativeWindow::ShowNow(node->Root());
}

// A region takes precedence over rect. RDW_ERASE, RDW_FRAME and RDW_ALLCHILDREN have an effect
// only together with RDW_INVALIDATE, and RDW_UPDATENOW comes last so that it paints what was just
// invalidated.
void CWnd::RedrawWindow(const CRect* rect, const CRgn* region, UINT flags)
{
    if (!m_node)
        return;
    if (flags & RDW_INVALIDATE) {
        if (region)
            InvalidateRgn(region, flags & RDW_ERASE);
        else
            InvalidateRect(rect, flags & RDW_ERASE);
        if (flags & RDW_FRAME)
            InvalidateFrame();
        if (flags & RDW_ALLCHILDREN)
            for (const NodePtr& child : m_node->children)
                InvalidateTree(*child);
    }
    if (flags & RDW_UPDATENOW)
        UpdateWindow();
}

void CWnd::SetRedraw(BOOL redraw)
{
    SendMessage(WM_SETREDRAW, redraw);
}

void CWnd::ScrollWindow(int dx, int dy, const CRect* rect, const CRect* clip)
{
    const NodePtr node = WindowNode::Of(this);
    if (!node)
        return;
    const CRect client = GetClientRect();
    const CRect area = client & (rect ? *rect : client) & (clip ? *clip : client);
    // The area is in client coordinates and the surface also holds the frame, hence the shift by
    // the client's corner.
    if (node->surface)
        node->surface->Scroll(area + node->client.TopLeft(), {dx, dy});

    const QRegion whole = ToQt(area);
    // Only valid pixels are worth moving, so whatever they don't cover afterwards becomes invalid.
    // With a client 100 high, rows 70 to 75 invalid and dy -20, the valid rows land on 0 to 50 and
    // 55 to 80, which leaves 50 to 55 and 80 to 100 to paint.
    const QRegion movedValid = (whole - node->invalid).translated(dx, dy);
    InvalidateClient(*node, whole - movedValid, true);
    ShowChange(*node, area + node->client.TopLeft());
    // Children move along only when no rect was given; a clip doesn't hold them back. The loop
    // runs over a copy, so a change to the list of children while one moves can't upset it.
    if (!rect)
        for (const NodePtr& child : std::vector(node->children))
            SetRect(*child, child->rect + CSize(dx, dy));
}

void CWnd::Print(CDC* dc, UINT flags)
{
    SendMessage(WM_PRINT, ToParam(dc), flags);
}

CBrush CWnd::QueryControlColors(CDC& dc, UINT kind)
{
    const Theme& theme = GetTheme();
    const bool isField = kind == CTLCOLOR_EDIT || kind == CTLCOLOR_LISTBOX;
    dc.SetTextColor(!IsWindowEnabled() ? theme.faint : kind == CTLCOLOR_STATIC ? theme.label : theme.ink);
    dc.SetBkColor(isField && IsWindowEnabled() ? theme.field : theme.panel);
    dc.SetBkMode(TRANSPARENT);

    // A dialog is asked about its own background; other kinds ask the owner. The colours are set
    // on the DC beforehand, so the handler can replace them.
    const HWND asked = kind == CTLCOLOR_DLG ? m_hWnd : HandleOf(GetOwner());
    // The handle takes the low 32 bits and the kind the high 32.
    const LPARAM controlAndKind = LPARAM(m_hWnd) | static_cast<LPARAM>(kind) << 32;
    const HBRUSH brush = FromParam<const CBrush>(::SendMessage(asked, WM_CTLCOLOR, ToParam(&dc), controlAndKind));
    // The background colour is read back after the message, so a handler that only calls
    // SetBkColor still decides the fill.
    return brush ? *brush : CBrush(dc.GetBkColor());
}

BOOL CWnd::SetScrollInfo(int bar, const SCROLLINFO* info, BOOL /*redraw*/)
{
    const NodePtr node = WindowNode::Of(this);
    if (!node || !IsOwnBar(bar))
        return FALSE;
    WindowNode::ScrollBar& scrollBar = node->scrollBars[bar];
    const bool wasShown = ShowsScrollBar(*node, bar);
    if (scrollBar.track.SetInfo(*info))
        InvalidateFrame();
    // A range or page that can scroll turns the bar's style on, even for a window created without
    // it. Nothing here turns the style off again.
    if (info->fMask & (SIF_RANGE | SIF_PAGE) && scrollBar.track.CanScroll())
        node->style |= StyleOfScrollBar(bar);
    // A bar that appears or vanishes changes the client area, so the frame is laid out anew only
    // then.
    if (ShowsScrollBar(*node, bar) != wasShown)
        RecalculateFrame(*node);
    return TRUE;
}

BOOL CWnd::GetScrollInfo(int bar, SCROLLINFO* info, UINT mask) const
{
    if (!m_node || !IsOwnBar(bar))
        return FALSE;
    *info = m_node->scrollBars[bar].track.GetInfo();
    // The mask is merely echoed: the fields are filled in whatever it says.
    info->fMask = mask;
    return TRUE;
}

int CWnd::SetScrollPos(int bar, int position, BOOL redraw)
{
    const int old = GetScrollPos(bar);
    const SCROLLINFO info{.fMask = SIF_POS, .nPos = position};
    SetScrollInfo(bar, &info, redraw);
    return old;
}

int CWnd::GetScrollPos(int bar) const
{
    SCROLLINFO info;
    GetScrollInfo(bar, &info);
    return info.nPos;
}

void CWnd::SetScrollRange(int bar, int minimum, int maximum, BOOL redraw)
{
    const SCROLLINFO info{.fMask = SIF_RANGE, .nMin = minimum, .nMax = maximum};
    SetScrollInfo(bar, &info, redraw);
}

int CWnd::GetScrollLimit(int bar) const
{
    SCROLLINFO info;
    GetScrollInfo(bar, &info);
    // The last position that still shows a full page: nMax 999'999 with nPage 10 gives 999'990. A
    // page of 0 gives nMax, and a page larger than the range gives nMin.
    return std::max(info.nMax - std::max(info.nPage - 1, 0), info.nMin);
}
