/*
 * Shows one or more panes in one docked or floating window, with a tab for each open pane when
 * there are several. GetSelected derives the visible pane from m_panes, their closed state and
 * m_chosen, and the other methods build on it. Changes of panes, selection or docking end in
 * Refresh, which rebuilds the tabs, shows one child window and has the frame laid out again;
 * TakeRoom then claims the strip. The ...ByUser methods ask the manager before they act, whereas
 * Dock and Float act at once. A pane without a window has one requested from the site through
 * AskForWindow.
 */
#include "platform/frames/DockingPaneContainer.h"

#include "platform/controls/TabCtrl.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Marks.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT tabsId = 1;
constexpr int edgeThickness = 5, captionHeight = 24, tabsHeight = 24, captionMargin = 8;
constexpr int leastFreeLength = 80;  // what a pane leaves of the frame's middle
constexpr int dockingReach = 48;     // how near the frame's edge a caption must be dropped

Side Opposite(Side side)
{
    // Relies on Side numbering opposite sides as 0 and 1, 2 and 3, so that flipping the lowest bit
    // swaps them.
    return static_cast<Side>(static_cast<int>(side) ^ 1);
}

}  // namespace

const MessageMap CDockingPaneContainer::s_messages{
    &CWnd::s_messages,
    {
        {WM_PAINT, &CDockingPaneContainer::OnPaint},
        {WM_SIZE, &CDockingPaneContainer::LayOut},
        {WM_LBUTTONDOWN, &CDockingPaneContainer::OnLButtonDown},
        {WM_LBUTTONDBLCLK, &CDockingPaneContainer::OnLButtonDblClk},
        {WM_MOUSEMOVE, &CDockingPaneContainer::OnMouseMove},
        {WM_LBUTTONUP, &CDockingPaneContainer::OnLButtonUp},
        {WM_RBUTTONUP, &CDockingPaneContainer::OnRButtonUp},
        {WM_SETCURSOR, &CDockingPaneContainer::OnSetCursor},
        {Notification{TCN_SELCHANGE, tabsId}, &CDockingPaneContainer::OnTabChosen},
    }};

CDockingPaneContainer::CDockingPaneContainer(CXTPDockingPaneManager& manager)
    : m_manager(manager)
{
    Create("DockingPane", "", WS_CHILD, {}, manager.GetSite(), 0);
    // The id ties the tab control to the TCN_SELCHANGE entry in the message map.
    m_tabs.Create(WS_CHILD, {}, this, tabsId);
    m_tabs.SetPosition(xtpTabPositionBottom);
    m_tabs.SetTabHeight(tabsHeight);
    m_tabs.SetFont(&GetThemeFont(ThemeFont::PageTab));
}

CDockingPaneContainer::~CDockingPaneContainer()
{
    CWnd::DestroyWindow();  // before the floating window takes it along
}

void CDockingPaneContainer::Add(CXTPDockingPane& pane)
{
    // Takes the pane over from its former container, if it had one; adding it again to the same
    // container does nothing. The old list must lose the pane before the old container refreshes,
    // because Refresh makes the child windows of all listed panes its own and would take this one
    // back.
    CDockingPaneContainer* old = std::exchange(pane.m_container, this);
    if (old == this)
        return;
    m_panes.push_back(&pane);
    Refresh();
    if (old) {
        std::erase(old->m_panes, &pane);
        old->Refresh();
    }
}

// Returns the chosen pane if it is open, otherwise the first open one, or null if all are closed.
// With panes 1, 2 and 3 of which 1 is closed, choosing 3 first finds 2 and then replaces it by 3;
// choosing 1 leaves 2. m_chosen is only compared, so it may name a pane that has moved to another
// container.
CXTPDockingPane* CDockingPaneContainer::GetSelected() const
{
    CXTPDockingPane* selected = nullptr;
    for (CXTPDockingPane* pane : m_panes) {
        if (!pane->IsClosed() && (!selected || pane == m_chosen))
            selected = pane;
    }
    return selected;
}

void CDockingPaneContainer::Select(CXTPDockingPane& pane)
{
    m_chosen = &pane;
    // Asked before Refresh, so that a window attached in response is already there to be shown and
    // laid out.
    AskForWindow();
    Refresh();
}

void CDockingPaneContainer::Dock(XTPDockingPaneDirection direction)
{
    m_direction = direction;
    m_floats = false;
    SetParent(m_manager.GetSite());
    Refresh();
}

void CDockingPaneContainer::Float(const CRect& screenRect)
{
    if (!m_floatingWnd.GetSafeHwnd()) {
        m_floatingWnd.Create(*m_manager.GetSite(), "", CFloatingWnd::Sizing::ByUser);
        m_floatingWnd.m_onClose = [this] { CloseByUser(); };
        m_floatingWnd.m_onCaptionDoubleClick = [this] { DockByUser(m_direction); };
    }
    // m_direction is left alone: a double click on the floating caption docks the container at its
    // last side.
    m_floats = true;
    m_floatingWnd.SetContentSize(screenRect.Size());
    m_floatingWnd.MoveTo(screenRect.TopLeft());
    m_floatingWnd.SetContent(*this);
    Refresh();
}

// Brings tabs, child windows and visibility in line with m_panes. The tabs must be complete before
// the frame is laid out, because TakeRoom needs GetTrimSize, which depends on the number of tabs.
void CDockingPaneContainer::Refresh()
{
    const CXTPDockingPane* selected = GetSelected();
    m_tabs.DeleteAllItems();
    for (CXTPDockingPane* pane : m_panes) {
        if (CWnd* child = pane->GetChild()) {
            if (child->GetParent() != this)
                child->SetParent(this);
            child->ShowWindow(pane == selected ? SW_SHOWNA : SW_HIDE);
        }
        if (pane->IsClosed())
            continue;
        // The tab carries its pane as item data, since positions differ from m_panes once a pane
        // is closed: with the second of three closed, the third pane has tab 1.
        const int tab = m_tabs.InsertItem(m_tabs.GetItemCount(), pane->GetTitle(), {}, ToParam(pane));
        if (pane == selected)
            m_tabs.SetCurSel(tab);
    }
    ShowWindow(selected ? SW_SHOWNA : SW_HIDE);
    m_floatingWnd.SetWindowText(selected ? selected->GetTitle() : CString());
    m_floatingWnd.ShowWindow(selected && m_floats ? SW_SHOWNA : SW_HIDE);
    m_manager.RecalcFrameLayout();
    // The frame's layout does not move a floating container, and a new selection may leave the
    // window's size unchanged, so the child is placed explicitly.
    LayOut();
    if (selected && !selected->GetChild())  // later: its maker may still close it, or attach one
        PostCall(GetSafeHwnd(), [this] { AskForWindow(); });
}

void CDockingPaneContainer::TakeRoom(CRect& free)
{
    const CXTPDockingPane* pane = GetSelected();
    if (!pane || m_floats)
        return;
    const auto across = [upright = IsUpright(GetSide())](CSize size) { return upright ? size.cx : size.cy; };
    // The least size is applied last and wins over the most: a stored 300 with limits 100 and 250
    // gives 250, but with a most of 50 it gives 100. The frame's limit below outranks both: docked
    // left with 300 pixels free, 250 + 5 is cut to 300 - 80 = 220.
    const int content = std::max(std::min(across(m_contentSize), across(pane->m_mostSize)), across(pane->m_leastSize));
    MoveWindow(
        TakeStrip(free, GetSide(), std::min(content + across(GetTrimSize()), across(free.Size()) - leastFreeLength)));
}

void CDockingPaneContainer::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    Areas areas = AreasIn(GetClientRect());
    dc.FillSolidRect(GetClientRect(), theme.panel);
    dc.FillSolidRect(TakeStrip(areas.edge, Opposite(GetSide()), 1), theme.line);
    const CXTPDockingPane* pane = GetSelected();
    // The caption is empty while the container floats and for panes with xtpPaneNoCaption.
    if (!pane || areas.caption.IsRectEmpty())
        return;
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(theme.label);
    dc.DrawText(pane->GetTitle(), areas.caption.Deflated(captionMargin, 0),
                DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    if (!areas.closeButton.IsRectEmpty())
        DrawMark(dc, Mark::Cross, areas.closeButton, theme.label);
    if (!areas.ownButton.IsRectEmpty())
        DrawIconPicture(dc, pane->m_captionIcon, areas.ownButton, Measure::smallIcon, theme.label);
}

void CDockingPaneContainer::OnLButtonDown(UINT, CPoint point)
{
    const Areas areas = AreasIn(GetClientRect());
    if (areas.closeButton.PtInRect(point))
        return CloseByUser();
    if (areas.ownButton.PtInRect(point))
        return GetSelected()->OnCaptionButtonClick();
    m_drag = areas.edge.PtInRect(point) ? Drag::Edge : areas.caption.PtInRect(point) ? Drag::Caption : Drag::None;
    m_dragStart = point;
    if (m_drag != Drag::None)
        SetCapture();
}

void CDockingPaneContainer::OnLButtonDblClk(UINT, CPoint point)
{
    if (AreasIn(GetClientRect()).caption.PtInRect(point))
        FloatByUser(GetWindowRect().TopLeft());
}

void CDockingPaneContainer::OnMouseMove(UINT, CPoint point)
{
    if (HasCapture() && m_drag == Drag::Edge)
        DragEdgeTo(point);
    else if (HasCapture())
        SetCursor(LoadCursor(GetClientRect().PtInRect(point) ? IDC_ARROW : IDC_SIZEALL));
}

void CDockingPaneContainer::OnLButtonUp(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    ReleaseCapture();
    // A release inside the container counts as a click and moves nothing. Under capture the point
    // may lie outside the client area, even at negative coordinates.
    if (m_drag == Drag::Caption && !GetClientRect().PtInRect(point)) {
        ClientToScreen(&point);
        DropAt(point);
    }
}

void CDockingPaneContainer::OnRButtonUp(UINT, CPoint point)
{
    // A caption exists only with a selected pane, so the notification always carries one.
    if (AreasIn(GetClientRect()).caption.PtInRect(point))
        m_manager.GetSite()->SendMessage(XTPWM_DOCKINGPANE_NOTIFY, XTP_DPN_RCLICK, ToParam(GetSelected()));
}

BOOL CDockingPaneContainer::OnSetCursor(CWnd* under)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (under != this || !AreasIn(GetClientRect()).edge.PtInRect(point))
        return static_cast<BOOL>(Default());
    SetCursor(LoadCursor(IsUpright(GetSide()) ? IDC_SIZEWE : IDC_SIZENS));
    return TRUE;
}

void CDockingPaneContainer::OnTabChosen()
{
    Select(*FromParam<CXTPDockingPane>(m_tabs.GetItemData(m_tabs.GetCurSel())));
}

CDockingPaneContainer::Areas CDockingPaneContainer::AreasIn(CRect rect) const
{
    Areas areas;
    const CXTPDockingPane* pane = GetSelected();
    if (pane && !m_floats) {
        areas.edge = TakeStrip(rect, Opposite(GetSide()), edgeThickness);
        // A thickness of 0 stands for an absent part. Both buttons are cut from the caption, so
        // they vanish with it; the pane's own button comes second and lies left of the close
        // button.
        areas.caption = TakeStrip(rect, Side::Top, pane->GetOptions() & xtpPaneNoCaption ? 0 : captionHeight);
        areas.closeButton =
            TakeStrip(areas.caption, Side::Right, pane->GetOptions() & xtpPaneNoCloseable ? 0 : captionHeight);
        areas.ownButton = TakeStrip(areas.caption, Side::Right, pane->m_captionIcon ? captionHeight : 0);
    }
    // Tabs also appear in a floating container, but not for a single open pane.
    areas.tabs = TakeStrip(rect, Side::Bottom, m_tabs.GetItemCount() > 1 ? tabsHeight : 0);
    areas.content = rect;
    return areas;
}

// What the container adds around its pane's window.
CSize CDockingPaneContainer::GetTrimSize() const
{
    // Takes the trim from a sample layout. Docked left with a caption and two tabs, 995 x 952
    // remain, so the trim is 5 wide and 48 high.
    constexpr CRect ample(0, 0, 1000, 1000);
    return ample.Size() - AreasIn(ample).content.Size();
}

void CDockingPaneContainer::LayOut()
{
    const Areas areas = AreasIn(GetClientRect());
    m_tabs.MoveWindow(areas.tabs);
    m_tabs.ShowWindow(areas.tabs.IsRectEmpty() ? SW_HIDE : SW_SHOWNA);
    if (CWnd* child = GetSelected() ? GetSelected()->GetChild() : nullptr)
        child->MoveWindow(areas.content);
    Invalidate(FALSE);
}

void CDockingPaneContainer::AskForWindow()
{
    // The selection is looked up again because this may run later, from the call posted by
    // Refresh, when the pane may have been closed or given a window.
    if (CXTPDockingPane* pane = GetSelected(); pane && !pane->GetChild())
        m_manager.GetSite()->SendMessage(XTPWM_DOCKINGPANE_NOTIFY, XTP_DPN_SHOWWINDOW, ToParam(pane));
}

void CDockingPaneContainer::DragEdgeTo(CPoint point)
{
    // Converts the pointer into a content size whose edge lies under it. Docked at the bottom, 200
    // high with a trim of 29, a pointer at y = -20 gives 200 + 20 + 2 - 29 = 193, so the container
    // becomes 222 high and its top moves up by 22. Limits are left to TakeRoom.
    const CSize size = GetClientRect().Size(), trim = GetTrimSize();
    constexpr int half = edgeThickness / 2;
    switch (GetSide()) {
    case Side::Left: m_contentSize.cx = point.x + half - trim.cx; break;
    case Side::Right: m_contentSize.cx = size.cx - point.x + half - trim.cx; break;
    case Side::Top: m_contentSize.cy = point.y + half - trim.cy; break;
    case Side::Bottom: m_contentSize.cy = size.cy - point.y + half - trim.cy; break;
    }
    m_manager.RecalcFrameLayout();
}

void CDockingPaneContainer::DropAt(CPoint screenPoint)
{
    for (const auto direction : {xtpPaneDockLeft, xtpPaneDockRight, xtpPaneDockTop, xtpPaneDockBottom}) {
        // A fresh copy for each side, as TakeStrip shrinks it. The first match wins, so a drop in
        // a corner docks left or right.
        CRect frame = m_manager.GetSite()->GetWindowRect();
        const int bars = direction == xtpPaneDockTop ? Measure::menuBar + Measure::toolBar : 0;
        if (TakeStrip(frame, static_cast<Side>(direction), bars + dockingReach).PtInRect(screenPoint))
            return DockByUser(direction);
    }
    // The press point is relative to the container, so subtracting it gives the corner that keeps
    // the caption under the pointer.
    FloatByUser(screenPoint + -m_dragStart);
}

void CDockingPaneContainer::CloseByUser()
{
    CXTPDockingPane* pane = GetSelected();
    // The pane's own option is tested first, so the manager is not asked about a pane that cannot
    // be closed. Closing affects the selected pane only; the others stay open.
    if (pane && !(pane->GetOptions() & xtpPaneNoCloseable)
        && m_manager.Allows({xtpPaneActionClosing, FALSE, pane, m_direction}))
        m_manager.ClosePane(pane);
}

void CDockingPaneContainer::FloatByUser(CPoint screenTopLeft)
{
    CXTPDockingPane* pane = GetSelected();
    if (pane && !(pane->GetOptions() & xtpPaneNoFloatable)
        && m_manager.Allows({xtpPaneActionFloating, FALSE, pane, m_direction}))
        Float({screenTopLeft, m_contentSize});
}

void CDockingPaneContainer::DockByUser(XTPDockingPaneDirection direction)
{
    // Passes the side that is wanted, while closing and floating pass the current one.
    if (m_manager.Allows({xtpPaneActionDocking, FALSE, GetSelected(), direction}))
        Dock(direction);
}
