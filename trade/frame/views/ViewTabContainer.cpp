/*
 * Puts a row of tabs inside a view and passes the calls it gets on to the views in those tabs.
 * SetViewData must supply the number of tabs before DoPropExchange, which creates tabs and views
 * and selects the stored one. Activation reaches the chosen view only.
 */
#include "trade/frame/views/ViewTabContainer.h"

#include "modules/xml/AttrSet.h"
#include "platform/controls/TabCtrl.h"

namespace {

constexpr UINT IDD_EMPTY_VIEW = 401;

const MadeByName<CViewTabContainer> byName{"CViewTabContainer"};

}  // namespace

const MessageMap CViewTabContainer::s_messages{
    &CViewBase::s_messages,
    {
        {Notification{TCN_SELCHANGE, CVeltMainTab::CONTAINER_ID}, &CViewTabContainer::OnTabChosen},
    }};

CViewTabContainer::CViewTabContainer()
    : CViewBase(IDD_EMPTY_VIEW)
{
}

void CViewTabContainer::SetCurSel(int index)
{
    if (index == GetCurSel())
        return;
    // Win32 sends TCN_SELCHANGE when the user picks a tab, not when code selects one, so
    // OnTabChosen is called by hand.
    m_tabs.SetCurSel(index);
    OnTabChosen();
}

void CViewTabContainer::DoPropExchange(IAttrSet& section)
{
    // Tabs are built once; a later call only restores the selection. AddTabs goes first because
    // MakeView refuses an index without a tab.
    if (m_tabs.GetItemCount() == 0) {
        m_tabs.AddTabs(section, m_count);
        for (int index = 0; index < m_tabs.GetItemCount(); ++index)
            m_tabs.MakeView(section, index, *GetOwner(), GetVeltViewFace());
    }
    m_tabs.SetCurSel(section.Get<int>("InitView").value_or(0));
}

void CViewTabContainer::ResetQuest()
{
    for (CViewBase* view : m_tabs.GetViews())
        view->ResetQuest();
}

void CViewTabContainer::DoActive(const DocViewSpecs& specs)
{
    CViewBase* chosen = GetChosenView();
    if (auto* former = FromHandleAs<CViewBase>(std::exchange(m_activeView, HandleOf(chosen)));
        former && former != chosen)
        former->ResetQuest();
    // A tab whose view could not be created has nothing to activate.
    if (chosen)
        chosen->Activate(specs);
}

BOOL CViewTabContainer::OnInitDialog()
{
    CViewBase::OnInitDialog();
    m_tabs.Create(WS_VISIBLE, GetClientRect(), this, CVeltMainTab::CONTAINER_ID);
    SetResize(&m_tabs, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    return TRUE;
}

void CViewTabContainer::OnTabChosen()
{
    DoActive({});
}
