/*
 * Connects the main frame with everything for trading: the order bar and other panes, the
 * workspace with the trade views, the pages and the trade windows. Requests arrive as commands or
 * as WM_TRADE_FRAME messages, and are carried out here or passed to the parts. Symbols flow both
 * ways between the page in front and the order bar. The flag m_isInTradeWorkspace decides which
 * side is served, and m_workView stays null until the workspace is first needed. FollowAccounts
 * brings views, layout and buttons in line after each login, logout or change of service.
 */
#include "trade/frame/TradeDesk.h"

#include "app/MainFrameInterface.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneMessages.h"
#include "panekit/framework/SymbolMessages.h"
#include "platform/frames/MDIFrameWnd.h"
#include "platform/frames/View.h"
#include "services/Session.h"
#include "trade/frame/TradeViewSpec.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/views/VeltView.h"
#include "trade/settings/TradeSettings.h"
#include "ui/html/Browser.h"
#include "ui/trade/QuotaDetail.h"

using namespace TradeCommand;

namespace {

constexpr UINT ID_QUERY_QUOTA = 11082;  // of the broker's menu
constexpr const char *settingsSection = "Setting", *lastGroupKey = "TradeViewInit";

// The handlers look commands up with at(), which throws if there is no entry. So each command that
// the message map sends to OnOpenWindow or OnUpdateOpenWindow needs one here.
const std::map<UINT, TradeWindowKind> windowOfCommand = {
    {TradeCommand::OpenBook, TradeWindowKind::Book},
    {TradeCommand::OpenOrderFolder, TradeWindowKind::OrderFolder},
    {TradeCommand::OpenMessageCentre, TradeWindowKind::MessageCentre},
    {ID_QUERY_QUOTA, TradeWindowKind::Quota},
    {TradeCommand::OpenQuickTrade, TradeWindowKind::QuickTrade},
    {TradeCommand::OpenMiniTrade, TradeWindowKind::MiniTrade},
};

class CSymbolResolver : public CTradeServiceInterface {
    std::optional<Symbol> ResolveSymbol(CWnd* edit, CWnd* owner, cstr text) override
    {
        // An empty `text` means that the content of the edit box is searched for.
        const std::optional<CString> id = SearchSymbol(owner, text.empty() && edit ? edit->GetWindowText() : text);
        if (!id)
            return std::nullopt;
        // If the symbol has no info text, its id is shown instead.
        const Symbol symbol{*id, GetSymbolInfoText(*id).value_or(*id)};
        if (edit)
            edit->SetWindowText(symbol.infoText);
        return symbol;
    }
};

}  // namespace

const MessageMap CTradeDesk::s_messages{
    &CWnd::s_messages,
    {
        {WM_TRADE_FRAME, &CTradeDesk::OnTradeFrame},
        {WM_ORDER_RESULTS, &CTradeDesk::OnOrderResults},
        {WM_ORDER_TO_VIEW, &CTradeDesk::OnOrderToView},
        {Command{GroupKind::FirstId, GroupKind::FirstId + GroupKind::Last}, &CTradeDesk::OnGroup},
        {Command{ChooseService}, &CTradeDesk::OnChooseService},
        {Command{OpenBook}, &CTradeDesk::OnOpenWindow},
        {Command{OpenOrderFolder}, &CTradeDesk::OnOpenWindow},
        {Command{OpenMessageCentre}, &CTradeDesk::OnOpenWindow},
        {Command{ID_QUERY_QUOTA}, &CTradeDesk::OnOpenWindow},
        {Command{OpenQuickTrade, OpenMiniTrade}, &CTradeDesk::OnOpenWindow},
        {UpdateCommand{OpenBook}, &CTradeDesk::OnUpdateOpenWindow},
        {UpdateCommand{OpenOrderFolder}, &CTradeDesk::OnUpdateOpenWindow},
        {UpdateCommand{OpenMessageCentre}, &CTradeDesk::OnUpdateOpenWindow},
        {UpdateCommand{OpenQuickTrade, OpenMiniTrade}, &CTradeDesk::OnUpdateOpenWindow},
        {Command{TradeSettings, SafetySettings}, &CTradeDesk::OnSettings},
        {UpdateCommand{TradeSettings, SafetySettings}, &CTradeDesk::OnUpdateSettings},
    }};

// Prefers the order entry that belongs to the window and falls back to the general one; null if
// there is neither. The cast requires that each IOrderEntry is a COrderEntry.
CTradeDesk* CTradeDesk::Of(const CWnd* window)
{
    IOrderEntry* own = ::GetOrderEntry(const_cast<CWnd*>(window));
    const auto* entry = static_cast<COrderEntry*>(own ? own : ::GetOrderEntry());
    return entry ? &entry->GetDesk() : nullptr;
}

CTradeDesk::CTradeDesk(IMainFrame& frame)
    : m_frame(frame)
    , m_brokerCommands(frame.GetFrameWindow())
{
}

CTradeDesk::~CTradeDesk() = default;

// Must succeed before the desk is used, because posted calls and messages need its window. The
// callbacks are set only after the panes are installed.
bool CTradeDesk::Create(const CRegConfig& settings, CXTPStatusBar& statusBar)
{
    CWnd& frame = m_frame.GetFrameWindow();
    m_settings = settings;
    if (!CreateMessageWindow(&frame) || !m_panes.Install(frame, settings))
        return false;
    m_buttons.Create(statusBar, *this);
    // `wasShown` lives in the callback and keeps the state from the last call. If the bar goes
    // from hidden to shown, the page's symbol counts as chosen by the user; at the next change
    // with the bar still shown, it counts as set by the program.
    m_panes.m_onChanged = [this, wasShown = false]() mutable {
        m_buttons.Update();
        const bool isShown = m_panes.IsShown(CTradePaneManager::Bar::Order);
        // When the order bar appears, it takes over the page's symbol, which may have changed while the bar was hidden.
        const bool hasCome = !std::exchange(wasShown, isShown) && isShown;
        FollowPage(hasCome ? SymbolChange::By::User : SymbolChange::By::Program);
    };
    m_panes.m_onOpenInViews = [this] { m_orderEntry.PublishFocus(); };
    m_panes.m_onSymbolEntered = [this](const SymbolChange& change) { LinkSymbol(change, LinkPanes); };
    // The login may have come before the desk existed, so it is made up for here.
    if (DealMgr()->TradeConnState() == ConnState::In)
        FollowAccounts(m_panes.GetActivePaneName(), TradeAccounts::Others);
    return true;
}

// Closes the views, which makes them store their settings.
void CTradeDesk::SaveSettings()
{
    m_panes.SaveSettings();
    if (!m_workView)
        return;
    // The group is stored even without a login, but the layout further down only with one, since
    // it belongs to the user. Unload must come before that Save, so that the settings of the
    // closing views are included.
    m_settings.Save(settingsSection, lastGroupKey, m_workView->GetGroupKind());
    m_workView->Unload();
    if (DealMgr()->TradeConnState() == ConnState::In)
        m_panes.GetAppProp().Save();
}

// Creates the view and its child frame at the first call. Methods that should not create them test
// m_workView instead.
CVeltView& CTradeDesk::GetTradeWorkView()
{
    if (!m_workView) {
        auto* child = new CMDIChildWnd;
        child->LoadFrame(0, 0, &m_frame.GetFrameWindow(), nullptr);
        m_workView = std::make_unique<CVeltView>(m_panes);
        m_workView->Create(*child, AFX_IDW_PANE_FIRST);
    }
    return *m_workView;
}

void CTradeDesk::EnterTradeWorkspace()
{
    // The flag is set first: from here on GetPageInFront returns null, so the order bar no longer
    // follows a page while the view is being activated.
    m_isInTradeWorkspace = true;
    m_panes.SetTradeMode(true);
    CVeltView& view = GetTradeWorkView();
    view.FindAncestor<CMDIChildWnd>()->ActivateFrame();
    // On the first visit no group is chosen yet. Later visits return to the view that was chosen
    // last.
    view.GetGroupKind() == GroupKind::None ? ShowFirstGroup() : view.ActivateChosenView();
    if (CTradeBar* bar = view.GetTradeBar())
        bar->PELMTabChanged();
    view.SetFocus();
}

void CTradeDesk::LeaveTradeWorkspace()
{
    m_isInTradeWorkspace = false;
    m_panes.SetTradeMode(false);
}

// Returns null in the trade workspace too, even if a page is still open behind it. Callers take
// null to mean that there is no page to follow.
CChildViewWnd* CTradeDesk::GetPageInFront() const
{
    const auto* view = m_isInTradeWorkspace ? nullptr : dynamic_cast<CvelView*>(m_frame.GetActiveWorkView());
    return view ? view->GetDocument()->GetRootWindow() : nullptr;
}

void CTradeDesk::OnPageShown(SymbolChange::By by)
{
    const CChildViewWnd* root = GetPageInFront();
    const auto* host = root ? dynamic_cast<CTradeViewHost*>(root->GetDlgItem(CTradeViewHost::ID_IN_PAGE)) : nullptr;
    // A page without a trade view clears the bar of the page before it. This comes before
    // FollowPage, so that the symbol doesn't go to the old bar.
    m_panes.SetPageBar(host ? host->GetTradeBar() : nullptr);
    FollowPage(by);
}

void CTradeDesk::FollowPage(SymbolChange::By by)
{
    if (const CChildViewWnd* page = GetPageInFront())
        m_orderEntry.FollowPage(*page, {page->GetShownSymbol(), by});
}

CString CTradeDesk::GetPageSymbol() const
{
    return GetPageInFront() ? GetPageInFront()->GetShownSymbol() : CString();
}

CViewBase* CTradeDesk::OpenTradeView(TradeViewLocation location, std::optional<int> subTab)
{
    // SendMessage returns only after the command has been handled, so the workspace is in front
    // before the group is switched.
    m_frame.GetFrameWindow().SendMessage(WM_COMMAND, ShowTradeWorkspace);
    CVeltView& view = GetTradeWorkView();
    // A group id is FirstId plus the kind, so 509 gives 9, the group for sub-brokerage.
    if (!view.SwitchGroup(location.groupId - GroupKind::FirstId, location.viewIndex))
        return nullptr;
    if (subTab)
        view.SelectSubTab(*subTab);
    return view.GetActiveView();
}

CViewBase* CTradeDesk::OpenTradeView(int groupKind, TradeViewKind kind)
{
    // The place of a view depends on the user's layout, so it is looked up by kind each time. If
    // the layout has no such view, nothing is opened and the workspace isn't entered.
    const auto location = ReadViewLocation(m_panes.GetAppProp().FindGroup(GroupKind::FirstId + groupKind).get(), kind);
    return location ? OpenTradeView(*location) : nullptr;
}

CViewBase* CTradeDesk::OpenTradeView(const TradeViewSpec& spec)
{
    using Form = TradeViewSpec::Form;
    m_frame.GetFrameWindow().SendMessage(WM_COMMAND, ShowTradeWorkspace);
    // An unknown service ends the call, but the workspace is already shown by then. An empty tsid
    // keeps the current service. The service must be selected before the groups are examined,
    // since they depend on it.
    if (spec.form == Form::None || (!spec.tsid.empty() && !SelectService(m_panes.FindService(spec.tsid))))
        return nullptr;
    if (spec.form == Form::Explicit)
        return OpenTradeView(spec.location);

    // If the group isn't offered, the fallback takes its place. Without a fallback the original
    // group is tried all the same, and the result is null if it can't be opened.
    const bool isOffered = GetTradeWorkView().IsGroupOffered(spec.groupKind);
    const int groupKind = isOffered ? spec.groupKind : spec.fallbackKind.value_or(spec.groupKind);
    CViewBase* view =
        spec.viewKind ? OpenTradeView(groupKind, *spec.viewKind) : OpenTradeView({GroupKind::FirstId + groupKind, -1});
    if (spec.form == Form::Query && view && !spec.accountId.empty())
        view->SetQueryData(spec.accountId, true);
    // m_workView can be used without a test, because GetTradeWorkView has created it above.
    if (CTradeBar* bar = m_workView->GetTradeBar(); bar && spec.form == Form::Order)
        bar->ChangeTrade(CTradeUtility::TransTTToTradeType(spec.tradeType));
    return view;
}

// `sent` must not be empty. Outside the workspace the views stay as they are, and only the count
// of reports goes up, so the user isn't taken away from his page.
void CTradeDesk::ShowOrdersAfter(const std::vector<COrder>& sent)
{
    if (!m_isInTradeWorkspace)
        return CountReportOf(sent.front());
    // The first order is copied into the callback, so that it doesn't depend on the caller's
    // vector. If the callback runs, it opens the query view for that order's market and account.
    m_workView->TurnToOrders(sent, [this, first = sent.front()] {
        m_workView->TurnBelowBar([&] {
            if (CViewBase* view = OpenTradeView(DealTypeToGroupKind(first.dealType), TradeViewKind::Query))
                view->SetQueryData(first.accountId, true);
        });
    });
}

void CTradeDesk::CountReportOf(const COrder& sent)
{
    m_panes.CountReport(sent.accountId);
    UpdateButtons();
}

bool CTradeDesk::HandOverOrders(const OrderArray& orders)
{
    const CViewBase* view =
        orders.empty() ? nullptr : OpenTradeView(DealTypeToGroupKind(orders[0]->dealType), TradeViewKind::OrderBucket);
    // The message is sent, not posted, so the view can read the caller's array during the call.
    // False means that there were no orders, that no bucket view could be opened or that the view
    // didn't take them.
    return view && view->SendMessage(WM_TRADE_FRAME, TradeFrame::HandOverOrders, ToParam(&orders));
}

void CTradeDesk::LinkSymbol(const SymbolChange& change, int links)
{
    if (links & LinkOrderBar)
        m_orderEntry.PriceToOrder(change.symbol);
    // The panes get the symbol by a posted call, because the caller may be one of them.
    if (links & LinkPanes)
        PostCall(m_hWnd, [this, change] {
            // The active view is determined when the call runs, so it may be another one than at
            // the time of posting.
            if (const CView* view = m_frame.GetActiveWorkView())
                SendSymbolChange(*view, change);
        });
}

// Recreates the trade views after a login or logout, because each user has his own layout.
void CTradeDesk::FollowAccounts(cstr tsid, TradeAccounts news)
{
    // Both Others and Back mean that the user is logged in. Others brings a new layout, while Back
    // keeps the layout in use.
    const bool isOn = news != TradeAccounts::Gone;
    // The order bar is not recreated, so an order typed there is kept.
    const CTradeBar* const bar = m_workView ? m_workView->GetTradeBar() : nullptr;
    if (news != TradeAccounts::Back && m_workView && m_workView->IsChild(GetFocus())
        && !(bar && bar->IsChild(GetFocus())))
        m_workView->SetFocus();  // completes an edit in a row, which would be lost when the rows are recreated
    m_panes.SetDealState(tsid, isOn);
    // News of a service that isn't selected only changes its state in the panes. The views belong
    // to the selected one.
    if (!EqualsNoCase(tsid, m_panes.GetActivePaneName()))
        return;
    DealMgr()->EnableDeal(isOn);
    if (!IsLoggedIn())
        ClosePersonalBrowsers();
    // The views are unloaded before the layout is replaced, so that none of them is left working
    // with the old one.
    if (news == TradeAccounts::Others) {
        if (m_workView)
            m_workView->Unload();
        m_panes.ReloadAppProp(GetConfig().GetUserDataFolder());
    }
    if (m_workView && isOn) {
        const auto reload = [this] { m_workView->Reload(); };
        // After Back only the part below the order bar is turned over to the reload; after Others
        // everything is.
        news == TradeAccounts::Back ? m_workView->TurnBelowBar(reload) : reload();
    } else if (m_workView) {
        // After a logout the views stay open, so their settings are collected explicitly before
        // the layout is saved.
        m_workView->StoreViewSettings();
        m_panes.GetAppProp().Save();
    }
    if (m_workView)
        m_workView->UpdateViews(m_panes.GetActivePaneName(), isOn);
    m_buttons.Update();
    if (isOn)
        FollowPage(SymbolChange::By::Program);  // a new user's order bar is empty, so it takes the page's symbol
}

// Offers a command first to the desk's own message map and then to the parts in the order listed,
// until one handles it. The work view takes part only in the workspace, so its commands have no
// effect on a page.
BOOL CTradeDesk::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    CCmdTarget* const parts[] = {&m_panes, &m_orderEntry, &m_menus, &m_brokerCommands,
                                 m_isInTradeWorkspace ? m_workView.get() : nullptr};
    return CWnd::OnCmdMsg(id, code, extra, handlerInfo) || std::ranges::any_of(parts, [&](CCmdTarget* part) {
               return part && part->OnCmdMsg(id, code, extra, handlerInfo);
           });
}

// The code decides who owns the object behind `value`. A ticket is moved from, but its shell stays
// with the sender. Orders to be handed over or shown are only borrowed, so these messages must be
// sent and not posted. The orders for TakeOwnedOrder and the mode request are deleted here, so
// they must come from new.
LRESULT CTradeDesk::OnTradeFrame(WPARAM wParam, LPARAM value)
{
    using namespace TradeFrame;
    CWnd& frame = m_frame.GetFrameWindow();
    switch (const int code = static_cast<int>(wParam)) {
    case SendOrders: return m_orderEntry.SendOrders(std::move(*FromParam<COrderTicket>(value)));
    case HandOverOrder: return this->HandOverOrders({FromParam<COrder>(value)});
    case TradeFrame::HandOverOrders: return this->HandOverOrders(*FromParam<OrderArray>(value));
    case ShowSymbol: ShowSymbolInPage(FromParam<const COrder>(value)->prodId); break;
    case FillOrderBar:
    case TradeFrame::LinkSymbol:
    case FillQuickPane:
    case QuotaDetail: TakeOwnedOrder(code, *std::unique_ptr<COrder>(FromParam<COrder>(value))); break;
    case PublishFocus:
        // Only the broker's own trade program needs to know that the order bar shows another form.
        if (!DealMgr()->GetTradeExe().empty() && !m_isInTradeWorkspace)
            m_orderEntry.PublishFocus();
        break;
    case HidePane:
        // Any value other than the report bar's ID hides the order bar.
        m_panes.ShowBar(value == IReportBarContent::ID ? CTradePaneManager::Bar::Report : CTradePaneManager::Bar::Order,
                        false);
        break;
    case TradeFrame::OpenQuickTrade: OnOpenWindow(TradeCommand::OpenQuickTrade); break;
    case TradeFrame::ChangeMode: {
        const std::unique_ptr<TradeModeRequest> request(FromParam<TradeModeRequest>(value));
        this->ChangeMode(request->dealType, request->mode);
        break;
    }
    case FurtherFuturesLogin: frame.SendMessage(WM_COMMAND, ManagerCommand::LoginFuturesAccount); break;
    case OpenSettings: frame.SendMessage(WM_COMMAND, value ? TradeSettings : SafetySettings); break;
    case SwitchToView:
        // The low word holds the deal type and the high word the index of the view. The switch is
        // posted, so it happens after the sender of this message has finished, and it goes without
        // an order.
        if (const int kind = DealTypeToGroupKind(LOWORD(value)); kind != GroupKind::None && kind != GroupKind::Emerging)
            PostOwned(m_hWnd, WM_ORDER_TO_VIEW, std::unique_ptr<COrder>(), MAKEWPARAM(kind, HIWORD(value)));
        break;
    }
    return 1;
}

LRESULT CTradeDesk::OnOrderResults(WPARAM kind, LPARAM record)
{
    if (kind == OrderResultKind::WebFunction && record)
        m_brokerCommands.OpenAnswer(*FromParam<const WebFunctionAnswer>(record));
    return 1;
}

// Takes the group kind in the low word and the view index in the high word: 9 and 2 open the third
// view of group 509. `order` is null if only the view is to be shown.
void CTradeDesk::OnOrderToView(WPARAM target, std::unique_ptr<COrder> order)
{
    if (CViewBase* view = OpenTradeView({GroupKind::FirstId + LOWORD(target), HIWORD(target)}); view && order)
        view->SetOrder(*order);
}

void CTradeDesk::OnGroup(UINT command)
{
    OpenTradeView({static_cast<int>(command), -1});
}

void CTradeDesk::OnChooseService()
{
    // A negative index from the menu selects nothing. Choosing the service that is already active
    // counts as success, so the order bar appears then too.
    if (SelectService(m_panes.ShowServiceMenu(GetCursorPos())))
        m_panes.ShowBar(CTradePaneManager::Bar::Order, true);
}

void CTradeDesk::OnOpenWindow(UINT command)
{
    CTradeWindows::Open(windowOfCommand.at(command), m_frame);
    m_orderEntry.KeepBarInSight();
}

void CTradeDesk::OnUpdateOpenWindow(CCmdUI* item)
{
    const ITradeWindow* const window = CTradeWindows::Find(windowOfCommand.at(item->m_nID));
    // The item is also disabled if there is no window object for the command.
    item->Enable(window && window->IsOffered());
}

void CTradeDesk::OnSettings(UINT command)
{
    (command == TradeSettings ? EditTradeSettings : EditTradeSafetySettings)(m_frame.GetFrameWindow());
}

void CTradeDesk::OnUpdateSettings(CCmdUI* item)
{
    // Without trade settings there is nothing to edit, so both items are disabled.
    item->Enable(DealMgr()->GetTradeSetting() != nullptr);
}

// The caller deletes `order` right after this call, so nothing here may keep a reference to it.
void CTradeDesk::TakeOwnedOrder(int code, const COrder& order)
{
    // Without quote data the request is dropped, since no later branch fits this code.
    if (code == TradeFrame::FillOrderBar && IsQuoteDataFlowing()) {
        // The service comes first, because selecting one can recreate the views and change the
        // accounts. An order without a service id is filled in for the current one.
        if (!order.serviceId.empty())
            SelectService(m_panes.FindService(order.serviceId));
        m_orderEntry.OpenOrderEntry(m_isInTradeWorkspace ? OrderCommand::PreparedForBar : OrderCommand::Prepared,
                                    &order, IOrderEntry::bySettings, IOrderEntry::bySettings, OrderClick::Double);
    } else if (code == TradeFrame::FillQuickPane) {
        m_orderEntry.FillPageEntry(order);
    } else if (code == TradeFrame::QuotaDetail) {
        CSymbolResolver symbols;
        velTradeViewQuotaDetail(&m_frame.GetFrameWindow(), order, symbols);
    } else if (code == TradeFrame::LinkSymbol) {
        // The panes always get the symbol; the order bar gets it only if linkMode equals
        // LinkOrderBar exactly.
        m_frame.SetSymbolBoxText(order.prodId, FALSE, FALSE,
                                 LinkPanes | (order.linkMode == LinkOrderBar ? LinkOrderBar : 0));
    }
}

// Shows the symbol of the order bar in the page, unless the page can't show it: opening another page would take the
// user away from his order.
void CTradeDesk::ShowSymbolInPage(CString id)
{
    const CChildViewWnd* root = GetPageInFront();
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    // The symbol follows only if the user has switched this link on. A page that already shows it
    // is left alone, which also ends a circle in which page and order bar keep sending each other
    // the same symbol.
    if (!root || !settings || !settings->priceToOrder || !root->CanTakeSymbol(id)
        || EqualsNoCase(root->GetShownSymbol(), id))
        return;
    // The focus is kept as a handle and not as a pointer, because the window may be destroyed
    // while the page changes. FromHandle is asked again afterwards, and the focus stays where it
    // is if nothing is found.
    const HWND focus = HandleOf(CWnd::GetFocus());
    SendSymbol(*root, id);
    if (CWnd* window = CWnd::FromHandle(focus))
        window->SetFocus();
}

void CTradeDesk::ChangeMode(int dealType, int mode)
{
    enum Mode { Orders = 0, Fills = 1, Book = 2 };
    if (mode == Book)
        return OnOpenWindow(OpenBook);
    // Emerging stocks have a group of their own, but here they are shown in the views for
    // securities.
    const int kind = dealType == NyT_DEAL::Emerging ? GroupKind::Securities : DealTypeToGroupKind(dealType);
    // A mode other than the three named ones opens the order view.
    OpenTradeView(kind, mode == Orders  ? TradeViewKind::Query
                        : mode == Fills ? TradeViewKind::Match
                                        : TradeViewKind::Order);
}

bool CTradeDesk::SelectService(int index)
{
    // Returns false only for a negative index, which stands for an unknown service or a cancelled
    // choice. The active service needs no change and gives true.
    if (index < 0 || CDealMgr::Index2TSID(index) == m_panes.GetActivePaneName())
        return index >= 0;
    // The old service's views are closed and its layout saved before the index changes, because
    // FollowAccounts may load another layout afterwards.
    if (m_workView)
        m_workView->Unload();
    m_panes.GetAppProp().Save();
    m_panes.SelectService(index);
    const bool isOn = DealMgr()->TradeConnState(index) == ConnState::In;
    FollowAccounts(m_panes.GetActivePaneName(), isOn ? TradeAccounts::Others : TradeAccounts::Gone);
    // FollowAccounts reloads the views only for a service with a login. Without one they were just
    // unloaded above, so they must be built again here.
    if (!isOn && m_workView)
        m_workView->Reload();
    return true;
}

void CTradeDesk::ShowFirstGroup()
{
    // Three groups are tried in turn: the one stored by SaveSettings, the layout's initial group
    // and the first visible one. A stored group may be missing under another user or service. The
    // layout gives an id, so 501 becomes kind 1.
    const int first = m_panes.GetAppProp().GetInitDoc() - GroupKind::FirstId;
    if (!m_workView->SwitchGroup(m_settings.Load(settingsSection, lastGroupKey, first))
        && !m_workView->SwitchGroup(first))
        m_workView->SwitchGroup(m_workView->GetFirstVisibleGroup());
}
