/*
 * Creates a tab's view from its configuration section and runs its first-time setup when the tab
 * is first selected.
 */
#include "ui/trade/ViewBase.h"

#include "modules/xml/AttrSet.h"

const MessageMap CViewBase::s_messages{&CXTResizeDialog::s_messages,
                                       {
                                           {WM_INITIALUPDATE, &CViewBase::OnInitialUpdateMessage},
                                       }};

std::unique_ptr<CViewBase> CViewBase::CreateView(IAttrSet& section, const TradeViewPlace& place)
{
    std::unique_ptr<CViewBase> view = ::CreateObject<CViewBase>(section.GetText("Class").value_or(""));
    if (!view)
        return nullptr;
    // These values must be set before Create: OnInitDialog runs during it, and a footer view
    // already reads its footer number there.
    view->SetFooterID(section.Get<int>("Footer").value_or(0));
    view->EnableIndicator(section.Get<int>("NoTitle") != 1);
    view->SetVeltViewFace(place.host);
    if (!view->Create(view->GetTemplateId(), &place.parent))
        return nullptr;
    view->SetDlgCtrlID(FIRST_VIEW_ID + place.index);
    view->SetOwner(place.owner);
    view->SetViewData(section.Get<int>("ViewData").value_or(0));
    view->DoPropExchange(section);
    return view;
}

void CViewBase::Activate(const DocViewSpecs& specs)
{
    // OnInitialUpdate may destroy the window and this object with it, so afterwards only the local
    // copy of the handle can be tested.
    const HWND self = m_hWnd;
    SendMessage(WM_INITIALUPDATE);
    if (IsWindow(self))
        DoActive(specs);
}

LRESULT CViewBase::OnInitialUpdateMessage(WPARAM, LPARAM)
{
    // The flag is set before the call, so that RecalcLayout inside OnInitialUpdate already lays
    // out the controls.
    if (!std::exchange(m_initialized, true))
        OnInitialUpdate();
    return 0;
}
