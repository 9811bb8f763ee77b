/*
 * Shows one group of trade views in tabs and passes keys, orders and messages between the views,
 * the order bar above them and the trade desk. A derived class names the group through FindGroup;
 * OpenGroup builds the tabs from it, and ActivateChosenView makes the chosen view when it is
 * needed. CloseGroup asks FindGroup where to store the settings, so it has to run while FindGroup
 * still returns the group being closed. The order bar is optional, and so is the desk: the calls
 * to it are skipped or answered by a fallback where there is none.
 */
#include "trade/frame/views/TradeViewHost.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/bars/FrameLayout.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/views/VeltView.h"
#include "trade/frame/views/ViewTabContainer.h"

const MessageMap CTradeViewHost::s_messages{
    &CWnd::s_messages,
    {
        {WM_PAINT, &CTradeViewHost::OnPaint},
        {WM_SIZE, &CTradeViewHost::LayOut},
        {WM_TRADE_FRAME, &CTradeViewHost::OnTradeFrame},
        {Notification{TCN_SELCHANGE, CVeltMainTab::HOST_ID}, &CTradeViewHost::ActivateChosenView},
    }};

std::optional<TradeViewLocation> ReadViewLocation(const IAttrSet* group, TradeViewKind kind)
{
    // Indexed by the value of TradeViewKind, so the names must stay in the order of that enum.
    constexpr const char* names[] = {"QueryView", "MatchView", "OrderBucket", "OrderView", "TrackView", "PreOrderView"};
    const std::vector<CString> point =
        Split(group ? group->GetText(names[static_cast<int>(kind)]).value_or("") : CString(), ',');
    // The text is a group ID and a tab index: "<FirstId>,2" is the third tab of the first group. A
    // missing group or attribute gives an empty text, which has no two parts and so ends here too.
    if (point.size() != 2 || ToInt(point[0]) < GroupKind::FirstId || ToInt(point[1]) < 0)
        return std::nullopt;
    return TradeViewLocation{ToInt(point[0]), ToInt(point[1])};
}

CTradeViewHost::CTradeViewHost() = default;
CTradeViewHost::~CTradeViewHost() = default;

bool CTradeViewHost::Create(CWnd& parent, UINT id)
{
    // WS_EX_CONTROLPARENT lets Tab and the access keys reach the order bar, where this window is part of a dialog (the
    // order folder).
    return CreateEx(WS_EX_CONTROLPARENT, "TradeViewHost", "", WS_CHILD | WS_VISIBLE, parent.GetClientRect(), &parent,
                    id)
           && m_tabs.Create(WS_VISIBLE, GetClientRect(), this, CVeltMainTab::HOST_ID);
}

void CTradeViewHost::SelectTab(int index)
{
    // A tab can be the current one before its view has been made, so an equal index alone is no
    // reason to stop.
    if (index == GetChosenTab() && m_tabs.GetChosenView())
        return;
    m_tabs.SetCurSel(index);
    ActivateChosenView();
}

void CTradeViewHost::SelectSubTab(int index)
{
    if (auto* container = dynamic_cast<CViewTabContainer*>(m_tabs.GetChosenView()))
        container->SetCurSel(index);
}

CViewBase* CTradeViewHost::GetActiveView() const
{
    const auto* container = dynamic_cast<CViewTabContainer*>(m_tabs.GetChosenView());
    return container ? container->GetChosenView() : m_tabs.GetChosenView();
}

void CTradeViewHost::UpdateViews(cstr tsid, bool isOn)
{
    m_tabs.EnableDeal(tsid, isOn);
    if (CDealHelper* helper = m_bar ? m_bar->GetActiveTradeDlgDealHelper() : nullptr)
        helper->EnableDeal(tsid, isOn);
}

CTradeBar* CTradeViewHost::GetBarInFront() const
{
    const CViewBase* const view = GetActiveView();
    return m_bar ? m_bar.get() : view ? view->GetOwnBar() : nullptr;
}

std::optional<TradeViewLocation> CTradeViewHost::GetViewLocation(TradeViewKind kind) const
{
    return ReadViewLocation(FindGroup().get(), kind);
}

void CTradeViewHost::ShowQueryView(const std::vector<COrder>& sent)
{
    if (CTradeDesk* desk = CTradeDesk::Of(this))
        desk->ShowOrdersAfter(sent);
}

void CTradeViewHost::TurnToOrders(const std::vector<COrder>& sent, const std::function<void()>& turn)
{
    CViewBase* const view = GetActiveView();
    // The present view also stays while the top-level window is disabled, as it is under a modal
    // dialog. In these cases the orders are only counted on the tab.
    if (std::ranges::none_of(sent, &COrder::IsAwaited) || !GetTopLevelWindow()->IsWindowEnabled()
        || (view && view->HasMoreToSend()))
        return TellOfOrders(sent);
    PostCall(m_hWnd, turn);  // `turn` may destroy the view that has called this function, so it runs a moment later
}

void CTradeViewHost::TellOfOrders(const std::vector<COrder>& sent)
{
    if (const auto orders = GetViewLocation(TradeViewKind::Query))
        m_tabs.AddItemNews(orders->viewIndex, static_cast<int>(sent.size()));
}

bool CTradeViewHost::IsTradeWorkspace() const
{
    const CTradeDesk* desk = CTradeDesk::Of(this);
    // A window without a desk counts as the trade work-space.
    return !desk || desk->IsInTradeWorkspace();
}

CString CTradeViewHost::GetUserDataFolder() const
{
    return GetConfig().GetUserDataFolder().string();
}

IMainFrame* CTradeViewHost::GetMainFrame(const CWnd* window) const
{
    // The frame that holds `window` comes first; the application's main frame is only the
    // fallback. The "::" is needed because this method hides the free functions of the same name.
    IMainFrame* own = ::GetMainFrame(const_cast<CWnd*>(window));
    return own ? own : ::GetMainFrame();
}

IFrameMgr* CTradeViewHost::GetFrameMgr() const
{
    return ::GetFrameMgr();
}

CVeltAppProp* CTradeViewHost::FindTradePaneView(const CWnd* window) const
{
    CTradeDesk* desk = CTradeDesk::Of(window);
    return desk ? &desk->GetPaneManager().GetAppProp() : nullptr;
}

CString CTradeViewHost::GetActiveTradePaneName(const CWnd* window) const
{
    CTradeDesk* desk = CTradeDesk::Of(window);
    return desk ? desk->GetPaneManager().GetActivePaneName() : DealMgr()->GetActServiceTSID();
}

CString CTradeViewHost::GetSourceText(cstr serviceId, int kind, cstr code) const
{
    const CActReportConfig* config = GetActReportConfig(serviceId);
    return config ? config->GetSourceText(kind, code).value_or("") : CString();
}

BOOL CTradeViewHost::PreTranslateMessage(MSG* message)
{
    // The order bar sees each message first, so a key it takes as part of a code never switches
    // tabs.
    if (m_bar && m_bar->TakeTypedCode(*message))
        return TRUE;
    const WPARAM key = message->wParam;
    const int count = m_tabs.GetItemCount();
    // GetKeyState is negative while the key is down. The test for `count` also keeps the modulo
    // below from dividing by zero.
    if (message->message != WM_KEYDOWN || GetKeyState(VK_CONTROL) >= 0 || count == 0
        || (key != VK_TAB && key != VK_PRIOR && key != VK_NEXT))
        return CWnd::PreTranslateMessage(message);
    const bool goesBack = key == VK_PRIOR || (key == VK_TAB && GetKeyState(VK_SHIFT) < 0);
    const int next = GetChosenTab() + (goesBack ? -1 : 1);
    if ((next < 0 || next == count) && FindAncestor<CTradeViewHost>())
        // If this window is part of another CTradeViewHost, the key for the tab after the last one, or before the
        // first, switches the tabs of the outer window.
        return CWnd::PreTranslateMessage(message);
    // Wraps around at both ends: with 3 tabs, going on from tab 2 gives (3 + 3) % 3 = 0, and going
    // back from tab 0 gives (-1 + 3) % 3 = 2.
    SelectTab((next + count) % count);
    SetFocus();
    if (CViewBase* view = GetActiveView(); view && !view->TakeKeys())
        FocusControl(GetNextTabStop(*view, nullptr));
    return TRUE;
}

void CTradeViewHost::GiveKeysToView()
{
    CViewBase* const view = GetActiveView();
    if (view && view->TakeKeys())
        return;
    // Unlike after Ctrl+Tab, a visible order bar is preferred to the first control of the view.
    if (m_bar && m_bar->IsWindowVisible())
        m_bar->FocusSymbol();
    else if (view)
        FocusControl(GetNextTabStop(*view, nullptr));
}

void CTradeViewHost::OpenGroup(int tab)
{
    const std::unique_ptr<IAttrSet> group = FindGroup();
    if (!group)
        return LayOut();
    const bool isSingle = group->Get<int>("HtmlMode") == 1;
    const int count = group->Get<int>("ViewCount").value_or(0);
    // In HtmlMode 1 the tab strip has no height and at most one tab is added, even if ViewCount is
    // 4.
    m_tabs.SetTabHeight(isSingle ? 0 : Measure::paneTitle);
    m_tabs.AddTabs(*group, isSingle ? std::min(count, 1) : count);
    LayOut();
    // With PreCreate 1 all views are made now, after LayOut has placed the tabs. Otherwise only
    // the chosen one is made, below.
    for (int index = 0; group->Get<int>("PreCreate") == 1 && index < m_tabs.GetItemCount(); ++index)
        m_tabs.MakeView(*group, index, *this, this);
    m_tabs.SetCurSel(tab >= 0 ? tab : group->Get<int>("InitView").value_or(0));
    ActivateChosenView();
}

void CTradeViewHost::StoreViewSettings()
{
    if (const std::unique_ptr<IAttrSet> group = FindGroup())
        m_tabs.StoreSettings(*group);
}

void CTradeViewHost::CloseGroup()
{
    StoreViewSettings();
    m_tabs.RemoveAll();
}

void CTradeViewHost::SetTradeBar(std::unique_ptr<CTradeBar> bar)
{
    // The former bar is destroyed here, so pointers got from GetTradeBar before are invalid
    // afterwards. Null removes the bar, and the tabs get its room.
    m_bar = std::move(bar);
    if (m_bar)
        m_bar->EnableHandOver();
    LayOut();
}

bool CTradeViewHost::SendToTab(int index, const OrderArray& orders)
{
    SelectTab(index);
    // The first order alone decides the inner tab for all of them.
    if (!orders.empty())
        SelectSubTab(orders[0]->viewIndex);
    const CViewBase* view = GetActiveView();
    // SendMessage returns only when the view has handled the message, so passing the address of
    // `orders` is enough. The result of this method tells that there was a view, not that it
    // accepted the orders.
    if (view)
        view->SendMessage(WM_TRADE_FRAME, TradeFrame::HandOverOrders, ToParam(&orders));
    return view != nullptr;
}

void CTradeViewHost::LayOut()
{
    CRect free = GetRoomForViews();
    // Tests the bar's own style, as IsWindowVisible would be false while a parent is hidden and
    // the bar would then get no strip. TakeStrip cuts the strip off `free`: a room 400 high and a
    // bar of 150 leave 250 for the tabs.
    if (m_bar && (m_bar->GetStyle() & WS_VISIBLE))
        m_bar->MoveWindow(TakeStrip(free, Side::Top, m_bar->GetMinMaxSize().cy));
    PlaceTabs(free);
}

LRESULT CTradeViewHost::OnTradeFrame(WPARAM code, LPARAM value)
{
    if (static_cast<int>(code) == TradeFrame::FooterChanged)
        ShowFooterOfTrade();
    // An order handed over is offered to the active view first and goes to the desk only if the
    // view answers 0. FooterChanged is handled here and still goes on to the desk.
    const CViewBase* view = static_cast<int>(code) == TradeFrame::HandOverOrder ? GetActiveView() : nullptr;
    if (view && view->SendMessage(WM_TRADE_FRAME, code, value))
        return 1;
    CTradeDesk* desk = CTradeDesk::Of(this);
    return desk ? desk->SendMessage(WM_TRADE_FRAME, code, value) : 0;
}

void CTradeViewHost::ShowFooterOfTrade()
{
    if (const CViewBase* view = m_bar ? GetActiveView() : nullptr)
        view->SendMessage(WM_TRADE_FRAME, TradeFrame::FooterChanged, m_bar->GetTrade());
}

void CTradeViewHost::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetTheme().panel);
}

void CTradeViewHost::ActivateChosenView()
{
    const std::unique_ptr<IAttrSet> group = FindGroup();
    // MakeView is called at every activation, also for views that PreCreate has already made.
    if (CViewBase* view = group ? m_tabs.MakeView(*group, GetChosenTab(), *this, this) : nullptr)
        view->Activate();
    // The view may be new or may have been in the background when the form changed, so it is told
    // the bar's present form now.
    ShowFooterOfTrade();
    OnViewActivated();
}
