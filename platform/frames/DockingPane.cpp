/*
 * Runs panels that dock at a side of a frame or float in a window of their own. A change of state
 * or size is stored in the pane first, then WM_RECALCPARENT goes to the site; on WM_SIZEPARENT the
 * manager hands one free rectangle from pane to pane, and each open docked one cuts its strip from
 * it. AreasIn is the single source of the pane's geometry: painting, hit tests, layout and the
 * trim size all use it. Mouse input starts a drag that ends in a new size, a new side or a
 * floating pane.
 */
#include "platform/frames/DockingPane.h"

#include "platform/drawing/Theme.h"
#include "platform/menus/Marks.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int edgeThickness = 5, captionHeight = 24, captionMargin = 8;
constexpr CSize leastContentSize{40, 20};
constexpr int leastFreeLength = 80;  // pixels of the frame's middle that panes must leave free
constexpr int dockingReach = 48;  // pixels: a pane whose caption is dropped this near to the frame's edge docks there

Side Opposite(Side side)
{
    // Flipping the lowest bit swaps 0 with 1 and 2 with 3. Side must therefore number opposite
    // sides as such pairs, in the same order as XTPDockingPaneDirection, which is cast to it.
    return static_cast<Side>(static_cast<int>(side) ^ 1);
}

}  // namespace

const MessageMap CXTPDockingPane::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_PAINT, &CXTPDockingPane::OnPaint},
                                                 {WM_SIZE, &CXTPDockingPane::LayOut},
                                                 {WM_LBUTTONDOWN, &CXTPDockingPane::OnLButtonDown},
                                                 {WM_LBUTTONDBLCLK, &CXTPDockingPane::OnLButtonDblClk},
                                                 {WM_MOUSEMOVE, &CXTPDockingPane::OnMouseMove},
                                                 {WM_LBUTTONUP, &CXTPDockingPane::OnLButtonUp},
                                                 {WM_SETCURSOR, &CXTPDockingPane::OnSetCursor},
                                             }};

CXTPDockingPane::CXTPDockingPane(CWnd& site, cstr title, CSize size, XTPDockingPaneDirection direction)
    : m_site(site.GetSafeHwnd())
    , m_direction(direction)
    , m_contentSize(size)
{
    Create("DockingPane", title, WS_CHILD, {}, &site, 0);
}

CXTPDockingPane::~CXTPDockingPane()
{
    // Destroys the pane's window now. Otherwise m_floatingWnd would do so later, when other members no longer exist.
    CWnd::DestroyWindow();
}

void CXTPDockingPane::SetTitle(cstr title)
{
    SetWindowText(title);
    m_floatingWnd.SetWindowText(title);
    Invalidate(FALSE);
}

void CXTPDockingPane::Attach(CWnd* window)
{
    m_child = window->GetSafeHwnd();
    window->SetParent(this);
    window->ShowWindow(SW_SHOWNA);
    LayOut();
}

void CXTPDockingPane::SetDockedSize(CSize size)
{
    // This is the size of the content alone; TakeRoom adds the edge and caption.
    m_contentSize = size;
    ::SendMessage(m_site, WM_RECALCPARENT);
}

void CXTPDockingPane::SetClosed(bool isClosed)
{
    // m_floats stays as it is, so a pane that was closed while floating floats again when it is
    // shown.
    m_isClosed = isClosed;
    Rearrange();
}

void CXTPDockingPane::Dock(XTPDockingPaneDirection direction)
{
    m_direction = direction;
    m_floats = false;
    SetParent(&GetSite());
    Rearrange();
}

void CXTPDockingPane::Float(const CRect& screenRect)
{
    // The floating window is made at the first Float and reused later. Its callbacks may hold
    // `this` because it is a member of the pane. m_direction is read at the double click, so the
    // pane returns to the side where it was docked last.
    if (!m_floatingWnd.GetSafeHwnd()) {
        m_floatingWnd.Create(GetSite(), GetWindowText(), CFloatingWnd::Sizing::ByUser);
        m_floatingWnd.m_onClose = [this] { SetClosed(true); };
        m_floatingWnd.m_onCaptionDoubleClick = [this] { Dock(m_direction); };
    }
    m_floats = true;
    m_floatingWnd.SetContentSize(screenRect.Size());
    m_floatingWnd.MoveTo(screenRect.TopLeft());
    m_floatingWnd.SetContent(*this);
    Rearrange();
}

void CXTPDockingPane::Rearrange()
{
    ShowWindow(m_isClosed ? SW_HIDE : SW_SHOWNA);
    m_floatingWnd.ShowWindow(m_floats && !m_isClosed ? SW_SHOWNA : SW_HIDE);
    ::SendMessage(m_site, WM_RECALCPARENT);
    // Needed besides the recalculation: a floating pane takes no room there, and switching between
    // docked and floating changes the areas even if the window keeps its size.
    LayOut();
}

void CXTPDockingPane::TakeRoom(CRect& free)
{
    if (m_isClosed || m_floats)
        return;
    const auto across = [upright = IsUpright(GetSide())](CSize size) { return upright ? size.cx : size.cy; };
    // Example for a pane docked left with a content width of 200: the edge adds 5, so it wants
    // 205. If 800 pixels are free it gets 205; if 250 are free it gets 250 - 80 = 170.
    // m_contentSize stays 200, so the pane grows back with the frame.
    const int content = std::max(across(m_contentSize), across(leastContentSize));
    MoveWindow(
        TakeStrip(free, GetSide(), std::min(content + across(GetTrimSize()), across(free.Size()) - leastFreeLength)));
}

void CXTPDockingPane::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    Areas areas = AreasIn(GetClientRect());
    dc.FillSolidRect(GetClientRect(), theme.panel);
    // The edge lies on the side towards the frame's middle, and the line is its outermost pixel.
    dc.FillSolidRect(TakeStrip(areas.edge, Opposite(GetSide()), 1), theme.line);
    if (m_floats)
        return;
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(theme.label);
    dc.DrawText(GetWindowText(), areas.caption.Deflated(captionMargin, 0),
                DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    DrawMark(dc, Mark::Cross, areas.closeButton, theme.label);
}

void CXTPDockingPane::OnLButtonDown(UINT, CPoint point)
{
    const Areas areas = AreasIn(GetClientRect());
    if (areas.closeButton.PtInRect(point))
        return SetClosed(true);
    m_drag = areas.edge.PtInRect(point) ? Drag::Edge : areas.caption.PtInRect(point) ? Drag::Caption : Drag::None;
    m_dragStart = point;
    // The callback holds the size from the moment of the press and puts it back, undoing what
    // DragEdgeTo has changed since.
    if (m_drag != Drag::None)
        SetCapture([this, before = m_contentSize] {
            m_contentSize = before;
            ::SendMessage(m_site, WM_RECALCPARENT);
        });
}

void CXTPDockingPane::OnLButtonDblClk(UINT, CPoint point)
{
    // A floating pane has an empty caption area, so this only acts on a docked one. The new window
    // opens where the pane was.
    if (AreasIn(GetClientRect()).caption.PtInRect(point))
        Float({GetWindowRect().TopLeft(), m_contentSize});
}

void CXTPDockingPane::OnMouseMove(UINT, CPoint point)
{
    if (HasCapture() && m_drag == Drag::Edge)
        DragEdgeTo(point);
    else if (HasCapture())
        SetCursor(LoadCursor(GetClientRect().PtInRect(point) ? IDC_ARROW : IDC_SIZEALL));
}

void CXTPDockingPane::OnLButtonUp(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    ReleaseCapture();
    if (m_drag == Drag::Caption && !GetClientRect().PtInRect(point)) {
        ClientToScreen(&point);
        DropAt(point);
    }
}

BOOL CXTPDockingPane::OnSetCursor(CWnd* under)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (under != this || !AreasIn(GetClientRect()).edge.PtInRect(point))
        return static_cast<BOOL>(Default());
    SetCursor(LoadCursor(IsUpright(GetSide()) ? IDC_SIZEWE : IDC_SIZENS));
    return TRUE;
}

CXTPDockingPane::Areas CXTPDockingPane::AreasIn(CRect rect) const
{
    Areas areas;
    // The order of the cuts matters: the edge runs the full length, the caption gets what is left
    // beside it, and the button comes out of the caption, so the two never overlap. Docked left at
    // 200 x 300, the edge is 5 x 300, the button 24 x 24, the rest of the caption 171 x 24 and the
    // content 195 x 276. A floating pane is all content.
    if (!m_floats) {
        areas.edge = TakeStrip(rect, Opposite(GetSide()), edgeThickness);
        areas.caption = TakeStrip(rect, Side::Top, captionHeight);
        areas.closeButton = TakeStrip(areas.caption, Side::Right, captionHeight);
    }
    areas.content = rect;
    return areas;
}

// GetTrimSize returns by how much the pane is larger than the window that it holds.
CSize CXTPDockingPane::GetTrimSize() const
{
    // Measures the trim by laying out a sample rectangle, so it follows any change to AreasIn.
    // Docked left, 995 x 976 remain of it and the trim is 5 x 24; floating, it is zero.
    constexpr CRect ample(0, 0, 1000, 1000);
    return ample.Size() - AreasIn(ample).content.Size();
}

void CXTPDockingPane::LayOut()
{
    if (CWnd* child = FromHandle(m_child))
        child->MoveWindow(AreasIn(GetClientRect()).content);
    Invalidate(FALSE);
}

void CXTPDockingPane::DragEdgeTo(CPoint point)
{
    // The point is in client coordinates, so at the left and top it gives the new extent directly,
    // while at the right and bottom the far side stays fixed. Docked right at a width of 205, a
    // pointer at x = -48 gives 205 + 48 + 2 - 5 = 250. The result may be too small or even
    // negative here; TakeRoom applies the limits without changing the stored value.
    const CSize size = GetClientRect().Size(), trim = GetTrimSize();
    constexpr int half = edgeThickness / 2;
    switch (GetSide()) {
    case Side::Left: m_contentSize.cx = point.x + half - trim.cx; break;
    case Side::Right: m_contentSize.cx = size.cx - point.x + half - trim.cx; break;
    case Side::Top: m_contentSize.cy = point.y + half - trim.cy; break;
    case Side::Bottom: m_contentSize.cy = size.cy - point.y + half - trim.cy; break;
    }
    ::SendMessage(m_site, WM_RECALCPARENT);
}

void CXTPDockingPane::DropAt(CPoint screenPoint)
{
    for (const auto direction : {xtpPaneDockLeft, xtpPaneDockRight, xtpPaneDockTop, xtpPaneDockBottom}) {
        // Fetched anew in each round because TakeStrip cuts from it. Left and right are tried
        // before top and bottom, so they win in the corners.
        CRect frame = GetSite().GetWindowRect();
        // The window rectangle includes the menu bar and toolbar, so the reach at the top is
        // counted from below them.
        const int bars = direction == xtpPaneDockTop ? Measure::menuBar + Measure::toolBar : 0;
        if (TakeStrip(frame, static_cast<Side>(direction), bars + dockingReach).PtInRect(screenPoint))
            return Dock(direction);
    }
    // Subtracting the point of the press keeps the caption under the pointer: a press at (30, 10)
    // and a drop at (500, 300) put the corner at (470, 290).
    Float({screenPoint + -m_dragStart, m_contentSize});
}

const MessageMap CXTPDockingPaneManager::s_messages{&CWnd::s_messages,
                                                    {
                                                        {WM_SIZEPARENT, &CXTPDockingPaneManager::OnSizeParent},
                                                    }};

BOOL CXTPDockingPaneManager::InstallDockingPanes(CWnd* site)
{
    return Create("DockingPanes", "", WS_CHILD, {}, site, 0);
}

CXTPDockingPane* CXTPDockingPaneManager::CreatePane(UINT id, const CRect& rect, XTPDockingPaneDirection direction)
{
    const CString texts = LoadString(id);
    // Only the part before the first line break is the title. Without one, find returns npos and
    // substr yields the whole string.
    const CString title = texts.substr(0, texts.find('\n'));
    m_panes.push_back(std::make_unique<CXTPDockingPane>(*GetParent(), title, rect.Size(), direction));
    // Comes after push_back, since OnSizeParent gives room only to panes that are in m_panes.
    m_panes.back()->Rearrange();
    return m_panes.back().get();
}

void CXTPDockingPaneManager::OnSizeParent(FrameLayout* layout)
{
    if (layout->layer != FrameLayer::DockingPanes)
        return;
    for (const auto& pane : m_panes)
        pane->TakeRoom(layout->free);
}
