/*
 * Lays out, paints and works the frame around a window's client area: border, caption with close
 * button, scroll bars and resizing edges. Border and caption drop out when the desktop draws the
 * frame. HandleNonClientMessage is the way in for messages: WM_NCCALCSIZE derives the client area
 * from styles and system metrics, and painting and hit testing place the scroll bars beside the
 * client area stored in the node, so that must be current first. A hit-test code then selects the
 * cursor, the highlighted part or the drag to follow. Drags are followed inside the button-down
 * message, and scrolling and closing go back to the window as messages.
 */
#include "platform/windows/internal/NonClient.h"

#include "platform/drawing/SystemMetrics.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/internal/Dragging.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

namespace {

// Grip: an edge or corner of a frame that can be dragged. -1 is left or top, 1 right or bottom.
struct Grip {
    int hitTest;
    int across;
    int down;
    UINT cursor;
};

// Each pair of directions except 0, 0 occurs once, so a spot on the frame matches at most one
// entry.
constexpr Grip grips[] = {
    {HTLEFT, -1, 0, IDC_SIZEWE},       {HTRIGHT, 1, 0, IDC_SIZEWE},         {HTTOP, 0, -1, IDC_SIZENS},
    {HTBOTTOM, 0, 1, IDC_SIZENS},      {HTTOPLEFT, -1, -1, IDC_SIZENWSE},   {HTBOTTOMRIGHT, 1, 1, IDC_SIZENWSE},
    {HTTOPRIGHT, 1, -1, IDC_SIZENESW}, {HTBOTTOMLEFT, -1, 1, IDC_SIZENESW},
};

// Null for codes that resize nothing, such as HTCAPTION; MoveOrResize takes null to mean a move.
const Grip* GripOf(int hitTest)
{
    const auto found = std::ranges::find(grips, hitTest, &Grip::hitTest);
    return found != std::end(grips) ? found : nullptr;
}

// The rectangles of the caption, its buttons and other parts of the frame, in the window's own coordinates.

CRect CaptionRect(const WindowNode& node)
{
    // Without a caption of its own the window gets a rectangle of height 0 here, which no point
    // can hit.
    const int border = BorderWidth(node);
    return {border, border, node.rect.Width() - border, border + CaptionHeight(node)};
}

CRect CloseButtonRect(const WindowNode& node)
{
    if (!HasOwnCaption(node) || !node.HasStyle(WS_SYSMENU))
        return {};
    const CRect caption = CaptionRect(node);
    const int size = GetSystemMetrics(SM_CXSIZE);
    return {CPoint(caption.right - size, caption.top), CSize(size, size)};
}

CRect ScrollBarRect(const WindowNode& node, int bar)
{
    // The empty rectangle keeps a hidden bar out of hit testing.
    if (!ShowsScrollBar(node, bar))
        return {};
    const CRect& client = node.client;
    const int thickness = GetSystemMetrics(SM_CXVSCROLL);
    return bar == SB_VERT ? CRect(client.right, client.top, client.right + thickness, client.bottom)
                          : CRect(client.left, client.bottom, client.right, client.bottom + thickness);
}

// Must take away the same strips that CaptionRect and ScrollBarRect fill. With a border of 4, a
// caption of 24 and a vertical bar 12 thick, 0, 0, 300, 200 becomes 4, 28, 284, 196; the bar then
// covers 284 to 296, up to the border.
void ShrinkToClientArea(const WindowNode& node, CRect& rect)
{
    const int border = BorderWidth(node);
    const auto thickness = [&](int bar) { return ShowsScrollBar(node, bar) ? GetSystemMetrics(SM_CXVSCROLL) : 0; };
    rect.DeflateRect(border, border + CaptionHeight(node), border + thickness(SB_VERT), border + thickness(SB_HORZ));
}

int HitTestFrame(const WindowNode& node, CPoint point)
{
    // Sets how far a corner reaches along the edges, not how thick the edge is. In a frame 200
    // wide and 100 high, x = 195 gives 1 (195 >= 188) and y = 50 gives 0, which is HTRIGHT; y = 95
    // would make it HTBOTTOMRIGHT.
    constexpr int corner = 12;
    const auto side = [](int at, int extent) { return at < corner ? -1 : at >= extent - corner ? 1 : 0; };
    for (const Grip& grip : grips)
        if (grip.across == side(point.x, node.rect.Width()) && grip.down == side(point.y, node.rect.Height()))
            return grip.hitTest;
    return HTBORDER;
}

int HitTestWindow(const WindowNode& node, CPoint point)
{
    // The first match wins, so the close button has to come before the caption it lies in.
    const std::pair<CRect, int> parts[] = {
        {node.client, HTCLIENT},
        {ScrollBarRect(node, SB_VERT), HTVSCROLL},
        {ScrollBarRect(node, SB_HORZ), HTHSCROLL},
        {CloseButtonRect(node), HTCLOSE},
        {CaptionRect(node), HTCAPTION},
    };
    for (const auto& [rect, hitTest] : parts)
        if (rect.PtInRect(point))
            return hitTest;
    if (!node.Bounds().PtInRect(point))
        return HTNOWHERE;
    // What is left is the border and the square between two scroll bars. A maximized window offers
    // no grips.
    return node.HasStyle(WS_THICKFRAME) && !node.HasStyle(WS_MAXIMIZE) ? HitTestFrame(node, point) : HTBORDER;
}

void DrawCloseButton(CDC& dc, const CRect& button, bool isHot)
{
    const Theme& theme = GetTheme();
    if (isHot)
        dc.FillSolidRect(button, theme.raised);
    const CRect cross = button.Deflated(5, 5);
    const auto at = [](int x, int y) { return FinePoint{static_cast<double>(x), static_cast<double>(y)}; };
    const COLORREF color = isHot ? theme.ink : theme.label;
    dc.DrawStroke(std::array{at(cross.left, cross.top), at(cross.right, cross.bottom)}, color, 1.2);
    dc.DrawStroke(std::array{at(cross.right, cross.top), at(cross.left, cross.bottom)}, color, 1.2);
}

void DrawCaption(CDC& dc, const WindowNode& node, bool isActive)
{
    const CRect close = CloseButtonRect(node);
    CRect title = CaptionRect(node);
    // The -1 and 1 move the text up by one pixel without changing its height. Without a close
    // button its width is 0 and the title gets that room.
    title.DeflateRect(Measure::cellPadding, -1, close.Width() + Measure::cellPadding, 1);
    dc.SetFont(GetThemeFont(ThemeFont::PageTab));
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(isActive ? GetTheme().ink : GetTheme().label);
    dc.DrawText(node.text, title, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    if (!close.IsRectEmpty())
        DrawCloseButton(dc, close, node.isCloseButtonHot);
}

void PaintNonClient(WindowNode& node)
{
    const Theme& theme = GetTheme();
    const int border = BorderWidth(node);
    const bool isActive = HasOwnCaption(node) && ActiveNode().get() == &node;
    const COLORREF ground = border == 0 ? theme.ground : border == 1 ? theme.field : theme.panel;

    CWindowDC dc(node.wnd);
    // Has to precede the fill, which covers the whole window and would otherwise paint over the
    // client area.
    dc.ExcludeClipRect(node.client);
    dc.FillSolidRect(node.Bounds(), ground);
    if (border > 0)
        dc.FrameSolidRect(node.Bounds(), isActive ? theme.accent : node.GetBorderColor());
    if (HasOwnCaption(node))
        DrawCaption(dc, node, isActive);
    for (const int bar : {SB_HORZ, SB_VERT})
        if (ShowsScrollBar(node, bar))
            node.scrollBars[bar].track.Draw(dc, ScrollBarRect(node, bar), ground);
}

void SetHotPart(WindowNode& node, int hitTest)
{
    bool changed = std::exchange(node.isCloseButtonHot, hitTest == HTCLOSE) != (hitTest == HTCLOSE);
    // With |= both tracks are told even if something has changed already; || would skip them and
    // leave an old highlight.
    changed |= node.scrollBars[SB_HORZ].track.SetHot(hitTest == HTHSCROLL);
    changed |= node.scrollBars[SB_VERT].track.SetHot(hitTest == HTVSCROLL);
    if (changed)
        InvalidateNonClient(node);
}

void TrackScrollBar(WindowNode& node, int bar, CPoint screenPoint)
{
    const UINT message = bar == SB_VERT ? WM_VSCROLL : WM_HSCROLL;
    // The bar's rectangle is passed in screen coordinates, like the point.
    node.scrollBars[bar].track.Track(
        *node.wnd, ScrollBarRect(node, bar) + node.ScreenOrigin(), screenPoint,
        [&](UINT code, int position) { node.Send(message, PackScroll(code, position)); },
        [&] { InvalidateNonClient(node); });
}

void TrackCloseButton(WindowNode& node)
{
    // Asks by message rather than calling HitTestWindow, so a window that answers WM_NCHITTEST
    // itself is respected.
    const auto partAt = [&](CPoint point) { return static_cast<int>(node.Send(WM_NCHITTEST, 0, PackPoint(point))); };
    // Closes only if the drag was completed and the button was released over the close button;
    // sliding off it first calls the click off.
    if (FollowDrag(*node.wnd, [&](CPoint point) { SetHotPart(node, partAt(point)); })
        && partAt(GetCursorPos()) == HTCLOSE)
        node.Send(WM_SYSCOMMAND, SC_CLOSE);
}

// The edge opposite the grip stays put, even when the size is limited. Dragging the left edge of
// 100 to 300 by 30 gives width 170 and left 130; by 190 it gives 32 instead of 10, and left 268,
// if `limits` allow that.
CRect Resized(const CRect& rect, const Grip& grip, CSize step, const MINMAXINFO& limits)
{
    constexpr int smallest = 32;
    const CSize size = LimitedSize({std::max(rect.Width() + grip.across * step.cx, smallest),
                                    std::max(rect.Height() + grip.down * step.cy, smallest)},
                                   limits);
    return {
        CPoint(grip.across < 0 ? rect.right - size.cx : rect.left, grip.down < 0 ? rect.bottom - size.cy : rect.top),
        size};
}

// Follows a drag that resizes the window by `grip` or, without one, moves it. The desktop isn't asked to do it, because
// there may be no window manager.
void MoveOrResize(WindowNode& node, const Grip* grip, CPoint start)
{
    const CRect before = node.Bounds() + node.ScreenOrigin();
    const MINMAXINFO limits = AskSizeLimits(node);
    // Turns screen coordinates into those of node.rect. With the rectangle at 20, 10 and the
    // window at 520, 310 on the screen, the shift is -500, -300.
    const auto place = [&](const CRect& onScreen) {
        // The messages sent during the drag run handlers that may end the window, hence the test
        // each time.
        if (node.wnd)
            node.wnd->MoveWindow(onScreen + (node.rect.TopLeft() - node.ScreenOrigin()));
    };
    const auto follow = [&](CPoint point) {
        // Reckons from the rectangle and point at the start, not from the last step, so limits and
        // changes by handlers don't add up during the drag.
        CRect rect = grip ? Resized(before, *grip, point - start, limits) : before + (point - start);
        // The HT codes from HTLEFT to HTBOTTOMRIGHT run in the same order as the WMSZ codes, so a
        // shift converts them: HTBOTTOMRIGHT, 17, becomes 17 - 10 + 1 = 8, WMSZ_BOTTOMRIGHT. The
        // handler may alter `rect` through the pointer, so the window is placed afterwards.
        node.Send(grip ? WM_SIZING : WM_MOVING, grip ? grip->hitTest - HTLEFT + WMSZ_LEFT : 0, ToParam(&rect));
        place(rect);
    };

    node.Send(WM_ENTERSIZEMOVE);
    // A drag that is broken off puts the window back where it was.
    if (node.wnd && !FollowDrag(*node.wnd, follow))
        place(before);
    node.Send(WM_EXITSIZEMOVE);
}

void PressPart(WindowNode& node, int hitTest, CPoint screenPoint)
{
    if (hitTest == HTHSCROLL || hitTest == HTVSCROLL)
        TrackScrollBar(node, hitTest == HTVSCROLL ? SB_VERT : SB_HORZ, screenPoint);
    else if (hitTest == HTCLOSE)
        TrackCloseButton(node);
    else if ((hitTest == HTCAPTION || GripOf(hitTest)) && !node.HasStyle(WS_MAXIMIZE))
        MoveOrResize(node, GripOf(hitTest), screenPoint);
}

}  // namespace

// A top-level window without WS_POPUP counts as captioned even if it lacks WS_CAPTION. Either of
// the two extended styles rules the desktop's frame out.
bool HasDesktopFrame(const WindowNode& node)
{
    const bool wantsCaption = node.HasStyle(WS_CAPTION) || !node.HasStyle(WS_POPUP);
    return node.IsTopLevel() && wantsCaption && !(node.exStyle & (WS_EX_OWNCAPTION | WS_EX_NOACTIVATE));
}

bool HasOwnCaption(const WindowNode& node)
{
    return node.HasStyle(WS_CAPTION) && !HasDesktopFrame(node);
}

// The styles are tested from the widest claim down: WS_THICKFRAME decides before the dialog
// styles, and those before a plain border.
int BorderWidth(const WindowNode& node)
{
    if (HasDesktopFrame(node))
        return 0;
    if (node.HasStyle(WS_THICKFRAME))
        return GetSystemMetrics(SM_CXFRAME);
    if (node.HasStyle(WS_DLGFRAME) || node.HasExStyle(WS_EX_DLGMODALFRAME))
        return GetSystemMetrics(SM_CXDLGFRAME);
    return node.HasStyle(WS_BORDER) || node.exStyle & (WS_EX_CLIENTEDGE | WS_EX_STATICEDGE)
               ? GetSystemMetrics(SM_CXBORDER)
               : 0;
}

int CaptionHeight(const WindowNode& node)
{
    return HasOwnCaption(node) ? GetSystemMetrics(SM_CYCAPTION) : 0;
}

DWORD StyleOfScrollBar(int bar)
{
    return bar == SB_VERT ? WS_VSCROLL : WS_HSCROLL;
}

// The style alone isn't enough: a bar with nothing to scroll takes no room. The client area
// therefore depends on the scroll range too.
bool ShowsScrollBar(const WindowNode& node, int bar)
{
    const WindowNode::ScrollBar& scrollBar = node.scrollBars[bar];
    return node.HasStyle(StyleOfScrollBar(bar)) && scrollBar.track.CanScroll();
}

HCURSOR CursorOfFramePart(int hitTest)
{
    return HCURSOR(GripOf(hitTest) ? GripOf(hitTest)->cursor : IDC_ARROW);
}

LRESULT HandleNonClientMessage(WindowNode& node, const MSG& message)
{
    const auto hitTest = static_cast<int>(message.wParam);
    const CPoint screenPoint = UnpackPoint(message.lParam);
    switch (message.message) {
    case WM_NCCALCSIZE: ShrinkToClientArea(node, FromParam<NCCALCSIZE_PARAMS>(message.lParam)->rgrc[0]); return 0;
    case WM_NCHITTEST: return HitTestWindow(node, screenPoint + -node.ScreenOrigin());
    case WM_NCPAINT: PaintNonClient(node); return 0;
    case WM_NCACTIVATE: InvalidateNonClient(node); return TRUE;
    case WM_NCMOUSEMOVE: SetHotPart(node, hitTest); return 0;
    case WM_NCMOUSELEAVE: SetHotPart(node, HTNOWHERE); return 0;
    case WM_NCLBUTTONDBLCLK:
        if (hitTest == HTCAPTION && node.HasStyle(WS_MAXIMIZEBOX))
            return node.Send(WM_SYSCOMMAND, node.HasStyle(WS_MAXIMIZE) ? SC_RESTORE : SC_MAXIMIZE);
        // A double click that doesn't maximize or restore counts as a second press, so quick
        // clicks on a scroll bar aren't lost.
        [[fallthrough]];
    case WM_NCLBUTTONDOWN: PressPart(node, hitTest, screenPoint); return 0;
    default: return 0;
    }
}
