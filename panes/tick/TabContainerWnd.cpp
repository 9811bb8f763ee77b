/*
 * Holds several tick views behind a row of tabs at the lower edge and shows one at a time. A view
 * is made when its tab is first shown and kept afterwards. Arrange decides whether there is
 * anything to show, gets the view from ProvideCurrentView and lets ShowOnly switch to it; events
 * are passed on to m_viewInSight alone.
 */
#include "panes/tick/TabContainerWnd.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr UINT ID_CONTAINER_TABS = 9115;

}  // namespace

const MessageMap CTabContainerWnd::s_messages{
    &CTickChildWnd::s_messages,
    {
        {WM_CREATE, &CTabContainerWnd::OnCreate},
        {WM_SIZE, &CTabContainerWnd::OnSize},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_CONTAINER_TABS}, &CTabContainerWnd::OnTabChosen},
    }};

void CTabContainerWnd::SetSlots(std::vector<Slot> slots)
{
    // OnCreate is where the tabs are inserted, so the slots must be set before the window is
    // created. m_views runs parallel to them.
    m_slots = std::move(slots);
    m_views.resize(m_slots.size());
}

void CTabContainerWnd::SelectTab(int tab)
{
    // Can be called before the window exists: the tab is then just remembered, and OnCreate limits
    // it to the tabs there are.
    m_currentTab = m_slots.empty() ? tab : std::clamp(tab, 0, static_cast<int>(m_slots.size()) - 1);
    if (!GetSafeHwnd())
        return;
    m_tabs.SetCurSel(m_currentTab);
    Arrange();
}

void CTabContainerWnd::OnSymbolChanged()
{
    if (m_viewInSight)
        m_viewInSight->OnSymbolChanged();
}

void CTabContainerWnd::OnShowContent(bool shown)
{
    m_isShown = shown;
    // m_viewInSight reads its data again, because the host may have got another symbol while this view was hidden.
    if (shown && m_viewInSight)
        m_viewInSight->OnShowContent(true);
    Arrange();
}

void CTabContainerWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    if (m_viewInSight)
        m_viewInSight->OnNyDDataNotify(event, notice, changed);
}

void CTabContainerWnd::OnFontChanged()
{
    if (m_viewInSight)
        m_viewInSight->OnFontChanged();
}

void CTabContainerWnd::OnColorSetChanged()
{
    Invalidate();
    if (m_viewInSight)
        m_viewInSight->OnColorSetChanged();
}

void CTabContainerWnd::SyncCursorTick(int trade)
{
    if (m_viewInSight)
        m_viewInSight->SyncCursorTick(trade);
}

int CTabContainerWnd::OnCreate(CREATESTRUCT*)
{
    // Returning -1 makes the creation of the window fail; a container without slots is not
    // allowed.
    if (m_slots.empty() || !m_tabs.Create(WS_CHILD, {}, this, ID_CONTAINER_TABS))
        return -1;
    for (const Slot& slot : m_slots)
        m_tabs.InsertTab(m_tabs.GetTabCount(), slot.caption);
    m_currentTab = std::clamp(m_currentTab, 0, m_tabs.GetTabCount() - 1);
    m_tabs.SetCurSel(m_currentTab);
    return 0;
}

void CTabContainerWnd::OnTabChosen()
{
    m_currentTab = m_tabs.GetCurSel();
    Arrange();
}

void CTabContainerWnd::Arrange()
{
    CRect area = GetClientRect();
    area.bottom -= Measure::innerTabs;
    const bool hasRoom = area.Height() > 0;
    m_tabs.MoveWindow({area.left, area.bottom, area.right, area.bottom + Measure::innerTabs});
    m_tabs.ShowWindow(hasRoom ? SW_SHOWNA : SW_HIDE);

    // While hidden or too low for any content, the container has no view in sight, and none is
    // created.
    ShowOnly(m_isShown && hasRoom ? ProvideCurrentView() : nullptr);
    if (m_viewInSight)
        m_viewInSight->MoveWindow(area);
}

CTickChildWnd* CTabContainerWnd::ProvideCurrentView()
{
    const Slot& slot = m_slots[m_currentTab];
    std::unique_ptr<CTickChildWnd>& view = m_views[m_currentTab];
    if (!view)
        view = slot.make();
    // A view whose window could not be created stays in m_views, and the next call tries again.
    return view && (view->GetSafeHwnd() || view->CreateChild(this, slot.kind)) ? view.get() : nullptr;
}

void CTabContainerWnd::ShowOnly(CTickChildWnd* view)
{
    // m_viewInSight changes first, so calls that arrive during the switch already go to the new
    // view.
    CTickChildWnd* before = std::exchange(m_viewInSight, view);
    if (before == view)
        return;
    if (before) {
        before->ReleaseTool();
        before->ShowWindow(SW_HIDE);
        before->OnShowContent(false);
    }
    if (view) {
        // Told before it becomes visible, so that it can bring its content up to date first.
        view->OnShowContent(true);
        view->ShowWindow(SW_SHOWNA);
    }
}
