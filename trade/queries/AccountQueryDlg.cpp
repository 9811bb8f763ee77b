/*
 * Queries data of one selected account and shows the answer, first in a general dialog and then in
 * one that shows it in a grid. Selecting an account drops the former answer and leads through
 * QueryAuto to a new query. Ask starts the request, and TakeAnswer keeps what arrives in m_result
 * and passes it to ShowResult. Because the result is kept, a change of columns can show it again
 * without another query. The grid dialog also holds the quote subscriptions of its rows in
 * m_watched, and has to give them back when the rows are replaced or the window is destroyed.
 */
#include "trade/queries/AccountQueryDlg.h"

#include "app/OrderEntryInterface.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/resources/Resources.h"
#include "services/trade/MgrNyT2.h"
#include "trade/reports/ReportNotices.h"
#include "trade/reports/ToolRow.h"
#include "ui/trade/StockTradeRec.h"

namespace {

constexpr UINT IDS_NOTHING_TO_CLOSE = 45698;  // 已沒有可沖銷的數量 (已委託的不計)
constexpr UINT IDS_NO_DATA_YET = 28467;       // 尚無資料

constexpr UINT ID_FIRST_TYPE = 45800, ID_LAST_TYPE = 45819;
constexpr int columnMargin = 16;

// Callers pass a list that they have already taken out of m_watched, so no subscription is given
// back twice.
void Release(const std::vector<CString>& symbols)
{
    for (cstr symbol : symbols)
        TradeHub()->DelPoolStockKey(symbol);
}

}  // namespace

const MessageMap CAccountQueryDlg::s_messages{
    &CAccountViewDlg::s_messages,
    {
        {WM_SIZE, &CAccountQueryDlg::OnSize},
        {WM_TRADE_NOTICE, &CAccountQueryDlg::OnTradeNotify},
        {WM_REFRESH_PANE, &CAccountQueryDlg::QueryAuto},
        {ControlEvent{CBN_SELCHANGE, IDC_ACCOUNT}, &CAccountQueryDlg::OnSelchangeAccount},
        {Command{IDC_QUERY}, &CAccountQueryDlg::OnQueryButton},
    }};

CAccountQueryDlg::CAccountQueryDlg(UINT templateId, std::vector<int> accountKinds)
    : CAccountViewDlg(IDC_QUERY, AccountUse::Queries)
    , m_templateId(templateId)
    , m_accountKinds(std::move(accountKinds))
{
}

// Reduces the list to this account, which is thereby selected and queried. If its kind is not in
// m_accountKinds, the list becomes empty and the view shows a reason instead.
void CAccountQueryDlg::QueryAccount(const NyTP_ACCOUNT_INFO& account)
{
    ListAccounts({account});
}

void CAccountQueryDlg::CancelQuery()
{
    // Without a running query there is nothing to cancel, and an answer already shown stays.
    if (!IsQuerying())
        return;
    Forget();
    QueryWhenPainted();
}

BOOL CAccountQueryDlg::PreTranslateMessage(MSG* message)
{
    // The message is posted, so QueryAuto runs only after this key press has been dealt with.
    if (message->message == WM_KEYDOWN && message->wParam == VK_F5)
        PostMessage(WM_REFRESH_PANE);
    // Leaves Tab, Enter and Esc to the window that contains this view. CDialog would handle these keys itself.
    return CWnd::PreTranslateMessage(message);
}

void CAccountQueryDlg::ShowResultAgain()
{
    if (m_result)
        ShowResult(*m_result);
}

void CAccountQueryDlg::ArrangeControls()
{
    CRect room = GetClientRect();
    ArrangeToolRow(*this, room, {IDC_ACCOUNT, IDC_QUERY, IDC_SELECT, IDC_STYLE});
    GetDlgItem(IDC_CONTENT)->MoveWindow(room);
    Invalidate();
}

COrder CAccountQueryDlg::NewOrder() const
{
    return {.serviceId = m_tsid};
}

// Call this only while an account is selected.
void CAccountQueryDlg::AddAccountTo(COrder& order) const
{
    order.accountId = GetSelectedAccount()->accountId;
    order.accountText = GetSelectedAccount()->displayText;
}

BOOL CAccountQueryDlg::OnInitDialog()
{
    // Has to come first: SwitchService fills m_accounts, which must be attached to its control by
    // then.
    CAccountViewDlg::OnInitDialog();
    SwitchService(DealMgr()->GetActServiceTSID(), DealMgr()->TradeConnState() == ConnState::In);
    // FALSE tells Windows not to set the focus to the dialog's default control.
    return FALSE;
}

void CAccountQueryDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_ACCOUNT, m_accounts);
}

void CAccountQueryDlg::OnSize(UINT type, int cx, int cy)
{
    // WM_SIZE can arrive while the dialog is still being created, before m_accounts has a window.
    // A minimized or empty window has no room to arrange.
    if (type != SIZE_MINIMIZED && cx > 0 && cy > 0 && m_accounts.GetSafeHwnd())
        ArrangeControls();
}

void CAccountQueryDlg::OnTradeNotify(WPARAM, LPARAM record)
{
    const TradeNotice& notice = *FromParam<const TradeNotice>(record);
    // A Link notice concerns the service as a whole, so it counts for whichever account is
    // selected. Other notices count only if they belong to that account.
    if (notice.tsid == m_tsid && GetSelectedAccount()
        && (notice.kind == TradeNotice::Link || IsNoticeOf(notice, *GetSelectedAccount())))
        OnNews();
}

void CAccountQueryDlg::OnSelchangeAccount()
{
    // Choosing the account that is already shown must not drop its rows and query them again.
    if (m_accounts.GetCurSel() != m_accounts.GetSelectedIndex())
        TakeChosenAccount();
}

void CAccountQueryDlg::SwitchService(cstr tsid, bool isOn)
{
    // Set before the accounts are listed, because listing them already starts a query and looks up
    // the reason for an empty list, both with m_tsid.
    m_tsid = tsid;
    ListAccounts(isOn ? DealMgr()->GetAccounts(tsid) : std::vector<AccInfo>());
}

void CAccountQueryDlg::ListAccounts(const std::vector<NyTP_ACCOUNT_INFO>& accounts)
{
    std::vector<NyTP_ACCOUNT_INFO> listed;
    std::ranges::copy_if(accounts, std::back_inserter(listed), [&](const NyTP_ACCOUNT_INFO& account) {
        return std::ranges::count(m_accountKinds, account.kind) > 0;
    });
    m_accounts.SetAccounts(listed);
    const int last = m_accounts.FindLast();
    // Only the first kind in m_accountKinds is considered here, so that vector must not be empty
    // and its order matters.
    const int usual =
        FindUsualAccount([&](const NyTP_ACCOUNT_INFO& account) { return account.kind == m_accountKinds.front(); });
    // The remembered account goes first, then the usual one, then the top of the list. With three
    // accounts, last = 2 gives 2 whatever `usual` is; last = -1 and usual = -1 give 0. An empty
    // list gives -1, which means no account.
    SelectAccount(listed.empty() ? -1 : last >= 0 ? last : std::max(usual, 0));
    if (last < 0 && !listed.empty())
        // The program chose this account, not the user: a default account that he sets later replaces it.
        m_accounts.ForgetLast();
}

// Shows another account. Rows and query of the former one are dropped.
void CAccountQueryDlg::SelectAccount(int index)
{
    // Comes first, because the later steps, above all the query, work with the account selected
    // here.
    m_accounts.Select(index);
    Forget(index < 0 ? LoadString(m_accounts.GetReasonForNone(m_tsid)) : CString());
    OnAccountChanged();
    ArrangeControls();
    QueryAuto();
}

// Needs a selected account if MakeRequest returns a request. If it returns none, nothing is
// started and no error is shown.
bool CAccountQueryDlg::Ask()
{
    ITSObject* const service = DealMgr()->GetTSObject(m_tsid);
    const TSRequestPtr request = MakeRequest(service);
    if (request && !m_query.Start(service, request, *GetSelectedAccount(), {m_hWnd}))
        Forget(CDealMgr::GetErrorText(nullptr));
    return IsQuerying();
}

// Returns nothing if the cookie yields no result for the current query, an empty text on success,
// and otherwise the text of the failure.
std::optional<CString> CAccountQueryDlg::TakeAnswer(LPARAM cookie)
{
    const std::optional<TSResultPtr> result = m_query.TakeResult(cookie);
    if (!result)
        return std::nullopt;
    m_result = *result;
    // A missing result and one that ShowResult can't read are both failures.
    if (m_result && ShowResult(*m_result))
        return CString();
    // The text is made before Forget is called, because forgetting an answer resets m_result.
    const CString failure = CDealMgr::GetErrorText(m_result.get());
    Forget(failure);
    return failure;
}

void CAccountQueryDlg::OnUserAnswered(cstr failure)
{
    // An empty text means success, as in TakeAnswer. After a failure there is no news for others.
    if (!failure.empty())
        return;
    GetMgrNyT2().RequestAccountRefresh(m_tsid, GetAskedKind());
    TellOthers();
}

void CAccountQueryDlg::ForgetAnswer()
{
    m_query.Cancel();
    m_result.reset();
}

const MessageMap CGridQueryDlg::s_messages{
    &CAccountQueryDlg::s_messages,
    {
        {WM_DESTROY, &CGridQueryDlg::OnDestroy},
        {WM_TIMER, &CGridQueryDlg::OnTimer},
        {Command{ID_FIRST_TYPE, ID_LAST_TYPE}, &CGridQueryDlg::OnSelect},
        {UpdateCommand{ID_FIRST_TYPE, ID_LAST_TYPE}, &CGridQueryDlg::OnUpdateSelect},
        {Command{IDC_STYLE}, &CGridQueryDlg::OnStyle},
        {Notification{XTP_NM_REPORT_HYPERLINK, IDC_CONTENT}, &CGridQueryDlg::OnReportHyperlink},
        {Notification{NM_RCLICK, IDC_CONTENT}, &CGridQueryDlg::OnRightClick},
    }};

// Needs at least one choice, since the first becomes the current type. A type is coded in its
// command ID: type 3 becomes 45803, and OnSelect subtracts 45800 to get 3 again. So types must lie
// between 0 and 19, the range that the message map handles.
void CGridQueryDlg::SetChoices(std::span<const Choice> choices)
{
    CMenu menu;
    for (const Choice& choice : choices)
        menu.AppendMenu(MF_STRING, ID_FIRST_TYPE + choice.type, LoadString(choice.textId));
    m_btnSelect.SetMenu(std::move(menu));
    m_type = choices.front().type;
}

void CGridQueryDlg::SetColumns(std::span<const PelmFieldReport> columns, std::span<const int> summaryItems)
{
    std::vector<PelmFieldReport> shown(columns.begin(), columns.end());
    // With summaryItems {0, 2}, only the columns of items 0 and 2 are visible until OnStyle
    // switches to all columns. An empty summaryItems means that there is no short form, so all are
    // visible.
    for (PelmFieldReport& column : shown)
        column.visible = m_showsAllColumns || summaryItems.empty() || std::ranges::count(summaryItems, column.item) > 0;
    CCustomReportHeader::InitHeader(m_report, shown);
    m_report.SetMultipleSelection(false);
    m_report.KeepColumns();
    ShowRows();
}

void CGridQueryDlg::FitColumns()
{
    m_report.ChangeRows([this] { m_report.AdjustColWidth(CVeltReportCtrl::ALL_COLUMNS, columnMargin); });
}

void CGridQueryDlg::Watch(cstr symbol)
{
    // Only a subscription that was accepted is noted, so Release never gives back one that the
    // view doesn't have.
    if (TradeHub()->AddPoolStockKey(symbol))
        m_watched.push_back(symbol);
}

bool CGridQueryDlg::ShowResult(const ITSResult& result)
{
    // Leaves m_watched empty for the new rows. If the former rows watched A and B and the new ones
    // watch B and C, B is subscribed again before its former entry is released.
    const std::vector<CString> watchedBefore = std::exchange(m_watched, {});
    m_report.GetRecords()->RemoveAll();
    // Replaces a reason left by ShowNothing, which would otherwise appear if the new answer has no
    // rows.
    m_report.GetPaintManager()->m_strNoItems = LoadString(IDS_NO_DATA_YET);
    const bool isRead = AddRecords(result);
    // The former rows' subscriptions end after those of the new rows have begun, so that a product in both keeps its
    // quote.
    Release(watchedBefore);
    ShowRows();
    return isRead;
}

void CGridQueryDlg::ShowNothing(cstr reason)
{
    Release(std::exchange(m_watched, {}));
    m_report.GetPaintManager()->m_strNoItems = reason;
    m_report.ResetContent();
}

void CGridQueryDlg::DoDataExchange(CDataExchange* exchange)
{
    CAccountQueryDlg::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_CONTENT, m_report);
    m_report.ModifyStyle(0, WS_TABSTOP);
    // The selection button is optional in the dialog template.
    if (GetDlgItem(IDC_SELECT))
        DDX_Control(exchange, IDC_SELECT, m_btnSelect);
}

void CGridQueryDlg::OnDestroy()
{
    Release(std::exchange(m_watched, {}));
    CAccountQueryDlg::OnDestroy();
}

void CGridQueryDlg::OnNews()
{
    CAccountQueryDlg::OnNews();
    // Starts the timer that makes OnTimer query again later.
    m_askAgain.Begin(*this);
}

void CGridQueryDlg::OnTimer(UINT_PTR id)
{
    if (id != CAskAgain::timer)
        return CAccountQueryDlg::OnTimer(id);
    QueryAuto();
    m_askAgain.Continue(*this);
}

void CGridQueryDlg::OnSelect(UINT command)
{
    m_type = static_cast<int>(command - ID_FIRST_TYPE);
    Rearrange();
}

void CGridQueryDlg::OnUpdateSelect(CCmdUI* item)
{
    item->SetCheck(item->m_nID == ID_FIRST_TYPE + m_type);
}

void CGridQueryDlg::OnStyle()
{
    m_showsAllColumns = !m_showsAllColumns;
    Rearrange();
}

void CGridQueryDlg::OnReportHyperlink(XTP_NM_REPORTRECORDITEM* click, LRESULT*)
{
    // The click may be outside the rows, or on a record that is no CStockTradeRec and so has no
    // order to close. Both give null.
    const auto* row = click->pRow ? dynamic_cast<const CStockTradeRec*>(click->pRow->GetRecord()) : nullptr;
    if (!row || !click->pColumn)
        return;
    // A copy, so that PrepareCloseOrder can turn it into a closing order without changing the row.
    COrder order = row->GetOrder();
    PrepareCloseOrder(click->pColumn->GetItemIndex(), order);
    // A quantity of 0 must not reach the order form: it would fill in the usual quantity, which might open a new
    // position.
    if (order.vol == 0)
        return void(ShowMessageBoxById(this, GetNothingToCloseText()));
    // The trade book has no main frame, so it uses the first frame's order form.
    if (IOrderEntry* entry = GetOrderEntry(this) ? GetOrderEntry(this) : GetOrderEntry())
        entry->OpenOrderEntry(OrderCommand::ClosePosition, &order);
}

UINT CGridQueryDlg::GetNothingToCloseText() const
{
    return IDS_NOTHING_TO_CLOSE;
}

void CGridQueryDlg::OnRightClick(XTP_NM_REPORTRECORDITEM* click, LRESULT*)
{
    // The parent receives this as a context menu request that names this view as the window
    // clicked.
    GetParent()->SendMessage(WM_CONTEXTMENU, static_cast<WPARAM>(m_hWnd), PackPoint(click->pt));
}

void CGridQueryDlg::ShowRows()
{
    // Has to precede FitColumns, because the report takes up changed records only when it is
    // populated.
    m_report.Populate();
    FitColumns();
}

void CGridQueryDlg::Rearrange()
{
    // The columns are set before the kept result is shown again, so its rows are built for the new
    // layout. Without a result, only the columns change.
    InstallColumns();
    ShowResultAgain();
}
