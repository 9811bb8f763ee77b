/*
 * Draws and handles a bar whose client area is divided into a splitter, a grip with buttons, and
 * the content. GetParts does the division for painting, hit tests and layout alike, so that they
 * agree. Mouse input ends in callbacks such as m_onDropped, whose owner answers with Dock, Float
 * or Show. These update the state and ask the frame for a new layout, in which TakeRoom cuts the
 * bar's strip from the free area. While the bar floats, it is the content of m_floater and takes
 * no room in the frame.
 */
#include "trade/frame/panes/TradePane.h"

#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/frames/FrameWnd.h"
#include "platform/menus/Marks.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Keys.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT IDS_HIDE_PANE = 45960;  // 隱藏

// gripThickness is also the side length of a button's cell.
constexpr int gripThickness = 22, splitterThickness = 4;
constexpr int leastThickness = 80, leastPageRoom = 120;
// A drop within edgeReach pixels of an edge docks there. A grip drag shorter than leastDrag counts
// as a click.
constexpr int edgeReach = 60, leastDrag = 12;
constexpr CSize floatingSize{900, 260};

// The table is indexed by Side and relies on the order left, right, top, bottom, as does the one
// in MoveSplitter.
Side Opposite(Side side)
{
    constexpr Side opposites[] = {Side::Right, Side::Left, Side::Bottom, Side::Top};
    return opposites[static_cast<int>(side)];
}

}  // namespace

const MessageMap CTradePane::s_messages{&CWnd::s_messages,
                                        {
                                            {WM_PAINT, &CTradePane::OnPaint},
                                            {WM_SIZE, &CTradePane::OnSize},
                                            {WM_LBUTTONDOWN, &CTradePane::OnLButtonDown},
                                            {WM_MOUSEMOVE, &CTradePane::OnMouseMove},
                                            {WM_LBUTTONUP, &CTradePane::OnLButtonUp},
                                            {WM_LBUTTONDBLCLK, &CTradePane::OnLButtonDblClk},
                                            {WM_CAPTURECHANGED, &CTradePane::OnCaptureChanged},
                                            {WM_SETCURSOR, &CTradePane::OnSetCursor},
                                            {WM_CONTEXTMENU, &CTradePane::OnContextMenu},
                                        }};

bool CTradePane::Create(CWnd& frame, int id, cstr title, UINT placesMenuId)
{
    m_frame = frame.m_hWnd;
    m_placesMenuId = placesMenuId;
    // Has to stay at index 0, the one that GetFirstButton leaves out while the pane floats. Icon 0
    // makes OnPaint draw a cross. The callbacks are read when they are called, so the owner can
    // set them after Create.
    m_buttons.insert(m_buttons.begin(), {0, IDS_HIDE_PANE, [this] { m_onClose(); }});
    m_floater.m_onClose = [this] { m_onClose(); };
    m_floater.m_onCaptionRightClick = [this] { m_onCaptionRightClick(); };
    // An empty drop point is enough here, because the bar goes back to the side it was docked at
    // before.
    m_floater.m_onCaptionDoubleClick = [this] { m_onDropped(m_side, {}); };
    m_floater.m_onDropped = [this] {
        // A floating bar docks only at the top or bottom. Dropped at the left or right it goes on
        // floating.
        if (const std::optional<Side> edge = EdgeAt(GetCursorPos()); edge && !IsUpright(*edge))
            m_onDropped(edge, {});
    };
    if (!CWnd::Create("TradePane", title, WS_CHILD, {}, &frame, id))
        return false;
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    return true;
}

void CTradePane::SetContent(CWnd& content, std::optional<CSize> fixedSize)
{
    m_content = content.m_hWnd;
    m_fixedSize = fixedSize;
    content.ShowWindow(SW_SHOWNA);
    // Called directly, because new content needs its place even if the pane's own size stays the
    // same.
    OnSize();
    LayOutFrame();
}

void CTradePane::Dock(Side side)
{
    m_side = side;
    // Only a pane that was floating has to go back from the floater to the frame.
    if (std::exchange(m_isFloating, false)) {
        SetParent(FromHandle(m_frame));
        m_floater.ShowWindow(SW_HIDE);
    }
    // Doesn't change the wanted visibility, but applies it to the window that now holds the bar
    // and lays out the frame.
    Show(m_isShown);
    OnSize();
}

void CTradePane::Float(std::optional<CPoint> screenTopLeft)
{
    // The floating window is made at the first use and sized and centred only then. Later it comes
    // back where it was, unless a position is given.
    if (!m_floater.m_hWnd) {
        CWnd& frame = *FromHandle(m_frame);
        m_floater.Create(frame, GetWindowText(),
                         m_fixedSize ? CFloatingWnd::Sizing::Fixed : CFloatingWnd::Sizing::ByUser);
        // The grip's width is added to the content's size: the usual 900 x 260 becomes 922 x 260.
        m_floater.SetContentSize(m_fixedSize.value_or(floatingSize) + CSize(gripThickness, 0));
        m_floater.CenterWindow(&frame);
    }
    // Set before the floater takes the pane, so that a change of size on the way is already laid
    // out without a splitter.
    m_isFloating = true;
    m_floater.SetContent(*this);
    if (screenTopLeft)
        m_floater.MoveTo(*screenTopLeft);
    Show(m_isShown);
    OnSize();
}

void CTradePane::Show(bool isShown)
{
    m_isShown = isShown;
    // Without this the keyboard would stay with a window that is no longer visible.
    if (!isShown && IsChild(GetFocus()))
        FromHandle(m_frame)->SetFocus();
    (m_isFloating ? static_cast<CWnd&>(m_floater) : *this).ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
    LayOutFrame();
}

void CTradePane::TakeRoom(CRect& free)
{
    if (!m_isShown || m_isFloating)
        return;
    const int room = IsUpright(m_side) ? free.Width() : free.Height();
    // The limits below apply to this copy only, so m_dockedSize survives a small window and the
    // bar regains its size later. In a client area 700 pixels high, the usual 170 become 700 * 7 /
    // 45 = 108.
    int wanted = IsUpright(m_side) ? m_dockedSize.cx : m_dockedSize.cy;
    // In a low window a bar that the user hasn't resized gets less height than usual, but enough for two rows of
    // reports on a screen of 768 pixels, and for three on one of 900. The room that is free does not count: it changes
    // with the line's notice, and the order bar would move under the pointer.
    if (!IsUpright(m_side) && wanted == usualSize.cy)
        wanted = std::min(wanted, FromHandle(m_frame)->GetClientRect().Height() * 7 / 45);
    // The extra pixel of a fixed bar is the line that GetParts cuts off. Other bars leave
    // leastPageRoom to the pages, but never get less than leastThickness: with 150 pixels free and
    // 170 wanted, 30 would remain, so the bar takes 80.
    const int thickness =
        m_fixedSize ? m_fixedSize->cy + 1 : std::max(std::min(wanted, room - leastPageRoom), leastThickness);
    // The strip is cut out of `free`, so the next pane gets only what is left.
    MoveWindow(TakeStrip(free, m_side, thickness));
}

INT_PTR CTradePane::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int index = ButtonAt(point);
    if (index >= 0 && info) {
        info->rect = GetButtonRect(index);
        info->lpszText = LoadString(m_buttons[index].tipId);
    }
    return index;
}

void CTradePane::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    Parts parts = GetParts();
    dc.FillSolidRect(GetClientRect(), theme.panel);
    // The line runs along the side that faces the pages.
    dc.FillSolidRect(TakeStrip(parts.splitter, Opposite(m_side), 1), theme.line);
    for (int index = GetFirstButton(); index < std::ssize(m_buttons); ++index) {
        const CRect cell = GetButtonRect(index);
        if (const UINT iconId = m_buttons[index].iconId)
            DrawIconPicture(dc, iconId, cell, Measure::smallIcon, theme.label);
        else
            DrawMark(dc, Mark::Cross, cell, theme.label);
    }
    // Only a bar at the left or right has its grip along the top, where there is room for a title.
    if (IsUpright(m_side)) {
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(theme.label);
        dc.DrawText(GetWindowText(), parts.grip.Deflated(Measure::cellPadding, 0), DT_SINGLELINE | DT_VCENTER);
    }
}

// Also called without a change of size, when docking or floating has changed how the parts are
// divided.
void CTradePane::OnSize()
{
    if (CWnd* content = FromHandle(m_content))
        content->MoveWindow(GetParts().content);
    Invalidate();
}

void CTradePane::OnLButtonDown(UINT, CPoint point)
{
    // Buttons act on the press and start no drag.
    if (const int index = ButtonAt(point); index >= 0)
        return m_buttons[index].action();
    const Parts parts = GetParts();
    // The strip of a fixed bar is just a line; pressing it does nothing.
    const bool isOnSplitter = !m_fixedSize && parts.splitter.PtInRect(point);
    if (!isOnSplitter && !parts.grip.PtInRect(point))
        return;
    // `before` is copied now because MoveSplitter changes m_dockedSize during the drag. The
    // function puts the old size back.
    SetCapture([this, before = m_dockedSize] {
        m_dockedSize = before;
        LayOutFrame();
    });
    // Set after the capture is taken, since OnCaptureChanged resets it to None.
    m_drag = isOnSplitter ? Drag::Splitter : Drag::Grip;
    m_dragStart = point;
}

void CTradePane::OnMouseMove(UINT, CPoint point)
{
    if (m_drag == Drag::Splitter)
        MoveSplitter(point);
    else if (m_drag == Drag::Grip)
        SetCursor(LoadCursor(IDC_SIZEALL));
}

void CTradePane::OnLButtonUp(UINT, CPoint point)
{
    // Copied first: ReleaseCapture leads to OnCaptureChanged, which clears m_drag.
    const Drag drag = m_drag;
    if (drag == Drag::None)
        return;
    ReleaseCapture();
    // Measured before the conversion, as m_dragStart is in client coordinates. A move of 5 across
    // and 6 down gives 11 and is ignored. A splitter drag needs nothing more here, because each
    // mouse move has already applied it.
    const int distance = std::abs(point.x - m_dragStart.x) + std::abs(point.y - m_dragStart.y);
    ClientToScreen(&point);
    if (drag == Drag::Grip && distance >= leastDrag)
        m_onDropped(EdgeAt(point), point);
}

void CTradePane::OnLButtonDblClk(UINT, CPoint point)
{
    // Reported like a drop away from all edges, at a point 60 pixels to the right of the bar's
    // corner and 60 above it.
    if (ButtonAt(point) < 0 && GetParts().grip.PtInRect(point))
        m_onDropped(std::nullopt, GetWindowRect().TopLeft() + CSize(edgeReach, -edgeReach));
}

BOOL CTradePane::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    // Over a child window, such as the content, the usual handling goes on.
    if (under != this || m_fixedSize || !GetParts().splitter.PtInRect(point))
        return CWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IsUpright(m_side) ? IDC_SIZEWE : IDC_SIZENS));
    return TRUE;
}

void CTradePane::OnContextMenu(CWnd*, CPoint screen)
{
    // Windows sends this point when the menu was called up from the keyboard.
    if (screen == CPoint(-1, -1))
        screen = GetWindowRect().TopLeft();
    CMenu::LoadPopup(m_placesMenuId).TrackPopupMenu(TPM_LEFTALIGN, screen.x, screen.y, FromHandle(m_frame));
}

// The splitter is cut first and the grip from the rest, so the order matters. A bar of 1000 x 170
// at the bottom gets a splitter 4 pixels high, a grip of 22 x 166 and content of 978 x 166. A
// floating bar has no splitter, since the floating window sets its size.
CTradePane::Parts CTradePane::GetParts() const
{
    Parts parts{.content = GetClientRect()};
    if (!m_isFloating)
        parts.splitter = TakeStrip(parts.content, Opposite(m_side), m_fixedSize ? 1 : splitterThickness);
    parts.grip = TakeStrip(parts.content, IsUpright(m_side) ? Side::Top : Side::Left, gripThickness);
    return parts;
}

CRect CTradePane::GetButtonRect(int index) const
{
    CRect grip = GetParts().grip;
    const Side start = IsUpright(m_side) ? Side::Right : Side::Top;
    // Skips the cells of the visible buttons before this one: button 2 lies 44 pixels from the
    // start when docked, but 22 when floating, where button 0 is left out.
    TakeStrip(grip, start, (index - GetFirstButton()) * gripThickness);
    return TakeStrip(grip, start, gripThickness);
}

int CTradePane::ButtonAt(CPoint point) const
{
    for (int index = GetFirstButton(); index < std::ssize(m_buttons); ++index) {
        if (GetButtonRect(index).PtInRect(point))
            return index;
    }
    return -1;
}

// Returns the edge at which a bar dropped at `screen` will dock; none while Ctrl is held. Distances are measured from
// the area of the pages, so dropping it on a docked bar docks it at that bar's edge.
std::optional<Side> CTradePane::EdgeAt(CPoint screen) const
{
    const CWnd& frame = *FromHandle(m_frame);
    const CRect pages = frame.GetDlgItem(AFX_IDW_PANE_FIRST)->GetWindowRect();
    if (IsKeyDown(VK_CONTROL) || !frame.GetWindowRect().PtInRect(screen))
        return std::nullopt;
    // Bottom and top are tested first, so a drop in a corner docks there rather than at the left
    // or right.
    if (screen.y > pages.bottom - edgeReach)
        return Side::Bottom;
    if (screen.y < pages.top + edgeReach)
        return Side::Top;
    if (screen.x < pages.left + edgeReach)
        return Side::Left;
    return screen.x > pages.right - edgeReach ? std::optional(Side::Right) : std::nullopt;
}

void CTradePane::MoveSplitter(CPoint point)
{
    // The new thickness is the pointer's distance from the docked edge. For a bar at the bottom,
    // 170 high, a pointer 30 pixels above it gives 170 + 30 = 200. Only the lower limit is applied
    // here; TakeRoom applies the upper one.
    const CRect client = GetClientRect();
    // The pointer's distances from the edges, indexed by Side.
    const int reaches[] = {point.x, client.right - point.x, point.y, client.bottom - point.y};
    (IsUpright(m_side) ? m_dockedSize.cx : m_dockedSize.cy) =
        std::max(reaches[static_cast<int>(m_side)], leastThickness);
    LayOutFrame();
}

// The message is sent, not posted, so its handler has run when this returns.
void CTradePane::LayOutFrame() const
{
    ::SendMessage(m_frame, WM_RECALCPARENT);
}
