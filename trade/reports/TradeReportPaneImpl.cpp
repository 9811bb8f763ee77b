// CTradeReportPaneImpl: follows logins, notices and the choice of the account. TradeReportPaneInput.cpp has what the
// user does with the rows.
#include "trade/reports/TradeReportPaneImpl.h"

#include "app/MainFrameInterface.h"
#include "modules/common/Messages.h"
#include "modules/common/WindowUtil.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/notices/PopupPlacement.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/reports/ReportNotices.h"

namespace {

constexpr UINT IDS_TICK_BUYS = 58230;   // 買單全選
constexpr UINT IDS_TICK_SELLS = 58231;  // 賣單全選
constexpr UINT IDS_TICK_ALL = 58232;    // 全部選取
constexpr UINT IDS_TICK_NONE = 58233;   // 全部清除
constexpr UINT IDS_STATE_TIP = 45963;   // 其他帳號有新回報時閃動，點選即切換
constexpr UINT IDB_STATES = 76;

constexpr int restingImage = 6, blinkingImage = 7;
constexpr int rowStart = 300;  // pixels from the left with buttons, symbol and state, which popups must not cover
constexpr UINT_PTR blinkTimer = 9239;
constexpr UINT blinkMs = 1000;
constexpr UINT_PTR retryTimer = 9241;  // repeats a failed query
constexpr UINT retryMs = 10'000;
constexpr int followsOtherAccounts = 0x08;  // bit of the user's report options: switch to the account of a new report

constexpr ReportSide sides[] = {ReportSide::Orders, ReportSide::Fills};

using Pane = CTradeReportPaneImpl;

}  // namespace

// The ids of the four tick texts are also menu commands and are handled as one range, so they must
// stay consecutive. ID_ACTIVATE_TRADE_VIEW leads straight to Relayout, which shows, arranges and
// fills everything anew.
const MessageMap Pane::s_messages{&CAccountViewDlg::s_messages,
                                  {
                                      {Command{IDC_QUERY}, &Pane::OnQueryButton},
                                      {Command{ID_ACTIVATE_TRADE_VIEW}, &Pane::Relayout},
                                      {WM_SIZE, &Pane::OnSize},
                                      {WM_TIMER, &Pane::OnTimer},
                                      {WM_TRADE_NOTICE, &Pane::OnTradeNotice},
                                      {WM_ORDERS_SETTLED, &Pane::OnOrdersSettled},
                                      {ControlEvent{CBN_SELCHANGE, IDC_ACCOUNT}, &Pane::OnAccountChosen},
                                      {Command{IDC_STATE}, &Pane::GoToPendingAccount},
                                      {Command{IDS_TICK_BUYS, IDS_TICK_NONE}, &Pane::OnSelect},
                                      {Command{IDC_CANCEL_TICKED}, &Pane::OnCancelTicked},
                                      {WM_IDLEUPDATECMDUI, &Pane::UpdateButtons},
                                      {Notification{VELT_NM_BUTTON, IDC_ORDERS}, &Pane::OnRowButton},
                                      {Notification{XTP_NM_REPORT_HYPERLINK, IDC_ORDERS}, &Pane::OnFailureClicked},
                                      {Notification{NM_DBLCLK, IDC_ORDERS}, &Pane::OnRowDoubleClicked},
                                      {Notification{NM_RCLICK, IDC_ORDERS}, &Pane::OnRowRightClicked},
                                  }};

CTradeReportPaneImpl::CTradeReportPaneImpl()
    : CAccountViewDlg(IDC_QUERY, AccountUse::Reports)
{
    // The set is shared by all panes, so that one can see what those in other frames show. The
    // destructor must take the pane out again, or others would use a dangling pointer.
    s_panes.insert(this);
}

CTradeReportPaneImpl::~CTradeReportPaneImpl()
{
    s_panes.erase(this);
}

void CTradeReportPaneImpl::SwitchService(cstr tsid, bool isConnected)
{
    // Must be set before LoadAccounts, which reads the accounts of this service.
    m_tsid = tsid.empty() ? DealMgr()->GetActServiceTSID() : tsid;
    LoadAccounts(isConnected);

    int index = m_accounts.FindLast();
    const std::optional<ReportMarket> market = GetPreferredMarket();
    // A preferred market that has an account overrules the last account if that belongs to another
    // market. Without such a market the last account stands.
    if (market && HasAccountOf(*market) && (index < 0 || !IsAccountOf(*market, m_accounts.At(index).kind)))
        index = UsualAccountOf(*market);
    // If there is still no choice, the first account decides the market, and the usual account of
    // that market is taken. The dereference relies on ListsAccount having kept out accounts
    // without a market.
    if (index < 0 && m_accounts.GetCount() > 0)
        index = UsualAccountOf(*MarketOfAccount(m_accounts.At(0).kind));
    // Also called with -1, so that the former rows go and the reports can say why there is no
    // account.
    SelectAccount(index);
    if (index >= 0)
        OnMarketChosen();
}

void CTradeReportPaneImpl::FocusRows()
{
    GetReport(Shows(ReportSide::Orders) ? ReportSide::Orders : ReportSide::Fills).SetFocus();
}

bool CTradeReportPaneImpl::ListsAccount(const NyTP_ACCOUNT_INFO& account) const
{
    return MarketOfAccount(account.kind).has_value();
}

void CTradeReportPaneImpl::SelectAccountOfMarket(ReportMarket market)
{
    // News comes first, even in the market already shown. Selecting an account removes it from the
    // pending ones, so repeated presses go through those with new orders. Without news, a press
    // for the present market keeps the chosen account.
    const auto news = std::ranges::find_if(m_pendingAccounts, [&](const PendingAccount& pending) {
        return !pending.orders.empty() && MarketOfAccount(m_accounts.At(pending.index).kind) == market;
    });
    if (news != m_pendingAccounts.end())
        SelectAccount(news->index);
    else if (market != m_market && HasAccountOf(market))
        SelectAccount(UsualAccountOf(market));
}

int CTradeReportPaneImpl::CountNewsOf(ReportMarket market) const
{
    int count = 0;
    for (const auto& [index, orders] : m_pendingAccounts)
        count += MarketOfAccount(m_accounts.At(index).kind) == market ? static_cast<int>(orders.size()) : 0;
    return count;
}

void CTradeReportPaneImpl::Relayout()
{
    // The order matters: controls are shown or hidden before they are arranged, because hidden
    // ones get no place, and rows are filled in last, when styles and sizes are settled. m_market
    // must already fit the selected account.
    for (const ReportSide side : sides) {
        GetReport(side).SetStyle(m_market, GetReportStyle(side));
        GetReport(side).ShowWindow(Shows(side) ? SW_SHOWNA : SW_HIDE);
    }
    ShowDlgItem(IDC_STATE, m_accounts.GetCount() > 1);
    ShowControls();
    ArrangeControls();
    ShowDay();
    Invalidate();
}

void CTradeReportPaneImpl::ShowDay()
{
    // Until a day is known, the reports keep the text that they show instead of rows.
    if (!m_day.IsKnown())
        return;
    ReportRowOptions options = GetRowOptions();
    options.complete = [this](COrder& order) { CompleteOrder(order); };
    // An empty list doesn't mean a day without orders while the query is still running, so the
    // reports say that they are loading. Orders that are already there are shown at once.
    const bool mayStillCome = m_day.GetOrders().empty() && m_day.IsAsking();
    // A report that isn't shown is emptied too; Relayout fills it when it appears.
    for (const ReportSide side : sides) {
        if (Shows(side) && !mayStillCome)
            GetReport(side).ShowDay(m_day.GetOrders(), options);
        else
            GetReport(side).ShowNothing(LoadString(IDS_LOADING), options);
    }
}

// Each command needs a string with the same id, which becomes the text of its item.
CMenu CTradeReportPaneImpl::MakeMenu(std::initializer_list<UINT> commands)
{
    CMenu menu;
    for (const UINT command : commands)
        menu.AppendMenu(MF_STRING, command, LoadString(command));
    return menu;
}

CMenu CTradeReportPaneImpl::MakeSelectMenu()
{
    return MakeMenu({IDS_TICK_BUYS, IDS_TICK_SELLS, IDS_TICK_ALL, IDS_TICK_NONE});
}

BOOL CTradeReportPaneImpl::OnInitDialog()
{
    CAccountViewDlg::OnInitDialog();
    m_stateIcon.InitBitmap(IDB_STATES, Measure::smallIcon, restingImage);
    if (m_stateTip.Create(this))
        m_stateTip.AddTool(&m_stateIcon, LoadString(IDS_STATE_TIP));
    m_selectButton.SetMenu(MakeSelectMenu());
    for (const int id : {int{IDC_ACCOUNT}, IDC_QUERY, IDC_SELECT, IDC_CANCEL_TICKED})
        // Popups must cover neither the controls that cancel orders nor the buttons in the rows.
        KeepClearOfPopups(*GetDlgItem(id));
    KeepClearOfPopups(m_orders, {rowStart, wholeExtent});
    SpareFromPopups(m_orders);
    // Comes last, because it lays out the pane and starts a query, for which the controls must be
    // ready. Every state but Out counts as connected.
    SwitchService(DealMgr()->GetActServiceTSID(), DealMgr()->TradeConnState() != ConnState::Out);
    // FALSE keeps the dialog from setting the focus, so a new report doesn't take the keyboard
    // from the window in use.
    return FALSE;
}

void CTradeReportPaneImpl::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_ORDERS, m_orders);
    DDX_Control(exchange, IDC_FILLS, m_fills);
    m_orders.ModifyStyle(0, WS_TABSTOP);
    m_fills.ModifyStyle(0, WS_TABSTOP);
    DDX_Control(exchange, IDC_ACCOUNT, m_accounts);
    DDX_Control(exchange, IDC_SELECT, m_selectButton);
    DDX_Control(exchange, IDC_STATE, m_stateIcon);
}

void CTradeReportPaneImpl::OnSize(UINT type, int cx, int cy)
{
    // WM_SIZE can arrive before the controls are attached. At a size of zero there is nothing to
    // arrange.
    if (type == SIZE_MINIMIZED || cx == 0 || cy == 0 || !m_orders.GetSafeHwnd())
        return;
    ArrangeControls();
    Invalidate();
}

void CTradeReportPaneImpl::OnTimer(UINT_PTR id)
{
    if (id == retryTimer) {
        // A window timer repeats until it is killed, but each failure is to cause one retry. If
        // that fails as well, ShowFailure sets the timer again.
        KillTimer(retryTimer);
        return Query(Asker::Program);
    }
    if (id != blinkTimer)
        return CDialog::OnTimer(id);
    // The image follows from the clock, so no blinking state is kept: at 5300 ms the quotient 5 is
    // odd and gives the blinking image, and at 6300 ms the resting one returns.
    m_stateIcon.SetImage(GetTickCount() / blinkMs % 2 == 0 ? restingImage : blinkingImage);
}

void CTradeReportPaneImpl::OnTradeNotice(WPARAM, LPARAM record)
{
    const TradeNotice& notice = *FromParam<const TradeNotice>(record);
    if (notice.tsid != m_tsid || !GetSelectedAccount())
        return;
    const int reportFlags = GetActReportConfig(m_tsid)->GetReportCodeFlags(notice.accountKind, notice.code);
    const NoticeMeaning meaning = ClassifyNotice(notice, IsNoticeOf(notice, *GetSelectedAccount()), reportFlags);
    // The two parts of the meaning are handled separately: one concerns the accounts not shown,
    // the other the rows of this report. A hidden pane collects no pending accounts.
    if (meaning.other != NoticeMeaning::OtherAccount::Nothing && IsWindowVisible())
        AddPendingAccount(notice, meaning.other == NoticeMeaning::OtherAccount::HasNews);
    // In a hidden pane a LookUp falls through to the second branch and becomes a query.
    if (meaning.action == NoticeMeaning::Action::LookUp && IsWindowVisible())
        LookUpOrders(notice);
    else if (meaning.action != NoticeMeaning::Action::None)
        Query(Asker::Program);
}

// Switches to the account of the orders just sent, now or not at all. Switching later, after a fill or a move of the
// pointer, could put another order under the pointer, and a press would cancel that.
void CTradeReportPaneImpl::OnOrdersSettled(const OrderArray* orders)
{
    const auto wasSent = [](const COrder* order) { return order->sendState != SendState::NotSent; };
    // The first order that was really sent stands for the whole batch. If none was sent, or its
    // account isn't in the list, the index is -1 and the report stays as it is.
    const auto sent = std::ranges::find_if(*orders, wasSent);
    const int index = sent != orders->end() ? m_accounts.FindId((*sent)->accountId) : -1;
    if (index >= 0 && GetSelectedAccount() && index != m_accounts.GetSelectedIndex() && IsWindowVisible()
        && (*sent)->IsAwaited() && !IsInUse() && !IsLeftToOtherFrame((*sent)->accountId)
        && (ToInt(VELSGetUserInfo(LoginItem::ReportFlags)) & followsOtherAccounts))
        SelectAccount(index);
}

void CTradeReportPaneImpl::OnAccountChosen()
{
    // The list also reports a choice of the entry that was already chosen. Taking it would
    // needlessly drop the rows and their ticks.
    if (m_accounts.GetCurSel() == m_accounts.GetSelectedIndex())
        return;
    TakeChosenAccount();
    OnMarketChosen();
}

void CTradeReportPaneImpl::GoToPendingAccount()
{
    // New entries are added at the end, so the account that has waited longest comes first.
    // Selecting it removes it, and the next click goes on to the next one.
    if (!m_pendingAccounts.empty())
        SelectAccount(m_pendingAccounts.front().index);
}

void CTradeReportPaneImpl::OnSelect(UINT command)
{
    // IDS_TICK_NONE matches no case, so the test is false for every order. An order that is
    // neither a buy nor a sell matches only IDS_TICK_ALL.
    m_orders.CheckOrders([command](const COrder& order) {
        const char side = order.GetNetSide();
        return command == IDS_TICK_ALL || (command == IDS_TICK_BUYS && side == NyT_BS::Buy)
               || (command == IDS_TICK_SELLS && side == NyT_BS::Sell);
    });
}

void CTradeReportPaneImpl::LoadAccounts(bool isConnected)
{
    std::vector<AccInfo> accounts = isConnected ? DealMgr()->GetAccounts(m_tsid) : std::vector<AccInfo>();
    std::erase_if(accounts, [this](const AccInfo& account) { return !ListsAccount(account); });
    m_accounts.SetAccounts(accounts);
    // Pending entries hold positions in the former list, which mean nothing in the new one. The
    // blinking stops when an account is selected next, even with index -1.
    m_pendingAccounts.clear();
}

// True while the user works with the report: the pointer is over it, a menu is open, or orders are ticked. The report
// must not switch to other orders then.
bool CTradeReportPaneImpl::IsInUse() const
{
    return GetWindowRect().PtInRect(GetCursorPos()) || IsUserBusy()
           || !m_orders.GetRows().CollectCheckedOrders().empty();
}

// True if a report in another main frame shows the account, or the user works there. This report then keeps its own
// account.
bool CTradeReportPaneImpl::IsLeftToOtherFrame(cstr accountId)
{
    const IMainFrame* const own = GetMainFrame(this);
    // Comparing frames, not panes, keeps another report in the same frame from counting as a
    // rival.
    const auto showsIt = [&](CTradeReportPaneImpl* pane) {
        return GetMainFrame(pane) != own && pane->IsWindowVisible() && pane->GetSelectedAccount()
               && pane->GetSelectedAccount()->accountId == accountId;
    };
    // A pane without a frame has no other to give way to, so the answer is false.
    return own && (own != GetMainFrame() || std::ranges::any_of(s_panes, showsIt));
}

int CTradeReportPaneImpl::UsualAccountOf(ReportMarket market) const
{
    return FindUsualAccount([&](const NyTP_ACCOUNT_INFO& account) { return IsAccountOf(market, account.kind); });
}

// Shows another account. Rows and query of the former one are dropped.
void CTradeReportPaneImpl::SelectAccount(int index)
{
    // Comes first, because GetSelectedAccount and thus m_market depend on it.
    m_accounts.Select(index);
    // Without an account the market is the preferred one, or else stays as it was, so Relayout
    // still has a valid one for the styles.
    if (const NyTP_ACCOUNT_INFO* account = GetSelectedAccount())
        m_market = *MarketOfAccount(account->kind);
    else
        m_market = GetPreferredMarket().value_or(m_market);

    DropPendingAccount(index);
    // Must precede Relayout, which would otherwise fill in the orders of the former account. The
    // text is empty if there is an account, because its query follows.
    Forget(index < 0 ? LoadString(m_accounts.GetReasonForNone(m_tsid)) : CString());
    Relayout();
    Query(Asker::Program);
}

void CTradeReportPaneImpl::AddPendingAccount(const TradeNotice& notice, bool hasNews)
{
    const int index = m_accounts.Find([&](const NyTP_ACCOUNT_INFO& listed) { return IsNoticeOf(notice, listed); });
    if (index < 0)
        return;
    // A new trade date counts as a change of every account, but an account without orders has nothing to show.
    if (!hasNews && NyTPGet_QueryAll(DealMgr()->GetTSObject(m_tsid), {notice.accountKind, notice.accountId}).empty())
        return DropPendingAccount(index);
    // Only the first pending account starts the timer. Setting a running timer again restarts its
    // period, so frequent notices could hold up the blinking.
    if (m_pendingAccounts.empty())
        SetTimer(blinkTimer, blinkMs);
    // An account has one entry, however many notices arrive. A notice that names no order still
    // makes an entry: the icon blinks, but the count of new orders doesn't rise.
    auto pending = std::ranges::find(m_pendingAccounts, index, &PendingAccount::index);
    if (pending == m_pendingAccounts.end())
        pending = m_pendingAccounts.insert(pending, {index});
    if (notice.kind == TradeNotice::One)
        pending->orders.insert(notice.one.key);
    for (const OrderRef& order : notice.list)
        pending->orders.insert(order.key);
    ShowNews();
}

void CTradeReportPaneImpl::DropPendingAccount(int index)
{
    std::erase_if(m_pendingAccounts, [index](const PendingAccount& pending) { return pending.index == index; });
    ShowNews();
    // Tested even if nothing was removed, because LoadAccounts clears the list without stopping
    // the timer.
    if (m_pendingAccounts.empty()) {
        KillTimer(blinkTimer);
        m_stateIcon.SetImage(restingImage);
    }
}

bool CTradeReportPaneImpl::Ask()
{
    // Read before the query, which may change it. On the first query the reports go over to the
    // loading text or to orders already there; on a later one they keep their rows until the
    // answer comes. The caller must make sure that an account is selected.
    const bool wasKnown = m_day.IsKnown();
    if (!m_day.Query(m_tsid, *GetSelectedAccount(), m_hWnd)) {
        ShowFailure();
        return false;
    }
    if (!wasKnown)
        ShowDay();
    return true;
}

std::optional<CString> CTradeReportPaneImpl::TakeAnswer(LPARAM cookie)
{
    using Answer = CAccountDay::Answer;
    const Answer answer = m_day.TakeAnswer(cookie);
    // An answer to a query that has been superseded changes nothing, and nullopt tells the caller
    // so.
    if (answer.kind == Answer::Outdated)
        return std::nullopt;
    // The old mark goes before the answer is judged, because ShowFailure may set a new one.
    for (const ReportSide side : sides)
        GetReport(side).SetOutdated({});
    // A whole day replaces the rows. An empty day also needs ShowDay, or the loading text would
    // stay. Otherwise only the changed orders are passed on, which keeps the other rows as they
    // are.
    if (answer.kind == Answer::Failed)
        ShowFailure();
    else if (answer.kind == Answer::WholeDay || m_day.GetOrders().empty())
        ShowDay();
    ShowChanges(answer.changes);
    return m_day.GetFailure();
}

void CTradeReportPaneImpl::OnUserAnswered(cstr failure)
{
    if (failure.empty())
        TellOthers();
    else
        ShowMessageBox(this, failure, MB_ICONERROR);
}

void CTradeReportPaneImpl::LookUpOrders(const TradeNotice& notice)
{
    // If two of three orders are found, those two are shown at once, and the missing one causes a
    // query for the day.
    std::vector<NyTP_QUERYORDER_RECORD> changed;
    bool isAllKnown = true;
    const auto lookUp = [&](const OrderRef& order) {
        const NyTP_QUERYORDER_RECORD* record = m_day.LookUp(order.key);
        isAllKnown &= record != nullptr;
        if (record)
            changed.push_back(*record);
    };
    if (notice.kind == TradeNotice::One)
        lookUp(notice.one);
    std::ranges::for_each(notice.list, lookUp);
    ShowChanges(changed);
    if (!isAllKnown)
        Query(Asker::Program);
}

void CTradeReportPaneImpl::ShowChanges(std::span<const NyTP_QUERYORDER_RECORD> records)
{
    for (const ReportSide side : sides) {
        if (Shows(side) && !records.empty())
            GetReport(side).ShowChanges(records);
    }
}

void CTradeReportPaneImpl::ShowNothing(cstr reason)
{
    for (const ReportSide side : sides)
        GetReport(side).ShowNothing(reason);
}

void CTradeReportPaneImpl::ShowFailure()
{
    // Setting the same timer again replaces it, so several failures in a row lead to one retry.
    SetTimer(retryTimer, retryMs);
    ShowDay();
    CString reason = m_day.GetFailure();
    // Joins the lines of the message into one.
    reason.Replace("\n", "  ");
    // Known orders stay in view, marked as outdated with the reason. If no day is known, the
    // reason takes the place of the rows.
    for (const ReportSide side : sides)
        m_day.IsKnown() ? GetReport(side).SetOutdated(reason) : GetReport(side).ShowNothing(reason);
}

void CTradeReportPaneImpl::CompleteOrder(COrder& order) const
{
    order.serviceId = m_tsid;
    order.accountText = GetSelectedAccount()->displayText;
    const IActReportConfig& config = *GetActReportConfig(m_tsid);
    config.ResolveCurrencyName(order);
    // The exchange's name is tried only for overseas orders, and ResolveExchange is called only if
    // that fails.
    if (m_market == ReportMarket::Overseas && !config.ResolveExchangeName(order))
        config.ResolveExchange(order, false);
}
