/*
 * Shows one table, of orders or of fills, whose kind comes from the layout in the host's settings.
 * The layout is looked up at each use instead of copied, so a host changes the table by writing
 * the settings and then sending ID_ACTIVATE_TRADE_VIEW, which runs SwitchService. When the user
 * picks an account of another market, the change goes the other way and is written back into those
 * settings. The order filter is kept twice: in the pane, and in CDealMgr::nFilterOrder, from which
 * the next pane that is made starts.
 */
#include "trade/reports/QuickReportPane.h"

#include "modules/trade/logic/DealMgr.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/resources/Resources.h"
#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/ToolRow.h"

namespace {

constexpr UINT IDD_QUICK_REPORT = 390;
constexpr UINT IDS_ALL_ORDERS = 37285;         // 全部委託
constexpr UINT IDS_UNFINISHED_ORDERS = 37286;  // 未完全成交委託
constexpr UINT IDS_FAILED_ORDERS = 41412;      // 委託失敗
constexpr UINT IDS_FILLED_ORDERS = 41415;      // 完全成交委託
// This id and IDS_SUMMARY are both texts and menu commands. The message map handles them as a
// range, so they must stay adjacent and in this order.
constexpr UINT IDS_EACH_FILL = 51158;          // 明細
constexpr UINT IDS_SUMMARY = 51159;            // 彙總
constexpr UINT IDS_SHOW = 51425;               // 顯示
constexpr UINT IDS_SELECT = 45690;             // 選取

// A text's place here becomes its index in the combo box, and that index is cast to OrderFilter.
// The order must therefore match the enum.
constexpr UINT filterTexts[] = {IDS_ALL_ORDERS, IDS_UNFINISHED_ORDERS, IDS_FAILED_ORDERS, IDS_FILLED_ORDERS};

}  // namespace

const MessageMap CQuickReportPane::s_messages{
    &CTradeReportPaneImpl::s_messages,
    {
        {Command{ID_ACTIVATE_TRADE_VIEW}, &CQuickReportPane::OnServiceChanged},
        {WM_REFRESH_PANE, &CQuickReportPane::OnRefresh},
        {ControlEvent{CBN_SELCHANGE, IDC_FILTER}, &CQuickReportPane::OnFilterChosen},
        {Command{IDS_EACH_FILL, IDS_SUMMARY}, &CQuickReportPane::OnSummaryChosen},
        {UpdateCommand{IDS_EACH_FILL, IDS_SUMMARY}, &CQuickReportPane::OnUpdateSummary},
        {Notification{NM_RCLICK, IDC_ORDERS}, &CQuickReportPane::OnRightClick},
        {Notification{NM_RCLICK, IDC_FILLS}, &CQuickReportPane::OnRightClick},
    }};

// The shared filter may be negative, since GetCurSel returns -1 without a selection; such a value
// becomes 0, the first filter.
CQuickReportPane::CQuickReportPane(CQuickReportModeData& settings, Accounts listed)
    : m_settings(settings)
    , m_listed(listed)
    , m_filter(static_cast<OrderFilter>(std::max(CDealMgr::nFilterOrder, 0)))
{
}

BOOL CQuickReportPane::Create(CWnd* parent)
{
    return CDialog::Create(IDD_QUICK_REPORT, parent);
}

void CQuickReportPane::OnServiceChanged()
{
    SwitchService(DealMgr()->GetActServiceTSID(), DealMgr()->TradeConnState() != ConnState::Out);
}

// Does not handle dialog keys, because Tab, Enter and Esc belong to the host window.
BOOL CQuickReportPane::PreTranslateMessage(MSG* message)
{
    // The refresh is posted, so it runs after this key has been dealt with. The key itself still
    // goes on to the rows.
    if (message->message == WM_KEYDOWN && message->wParam == VK_F5)
        PostMessage(WM_REFRESH_PANE);
    return TakeRowKey(*message) || CWnd::PreTranslateMessage(message);
}

bool CQuickReportPane::Shows(ReportSide side) const
{
    const auto kind = ReportKindOf(m_settings.GetLayout());
    return kind && kind->side == side;
}

ReportStyle CQuickReportPane::GetReportStyle(ReportSide side) const
{
    // Dereferencing is possible because Shows is true only for a layout with a report kind, which
    // rules out the early nullopt in GetShownLayout.
    return Shows(side) ? GetQuickReportStyle(*GetShownLayout(), m_isSummary) : ReportStyle();
}

ReportRowOptions CQuickReportPane::GetRowOptions() const
{
    return {m_filter, m_isSummary, GetShownLayout() == QuickLayout::StockOrderSummary};
}

void CQuickReportPane::ShowControls()
{
    const bool showsFills = Shows(ReportSide::Fills);
    ShowDlgItem(IDC_FILTER, !showsFills);
    EnableDlgItem(IDC_FILTER, GetSelectedMarket() != ReportMarket::Overseas);
    ShowDlgItem(IDC_CANCEL_TICKED, !showsFills);
    m_selectButton.SetWindowText(LoadString(showsFills ? IDS_SHOW : IDS_SELECT));
    m_selectButton.SetMenu(showsFills ? MakeMenu({IDS_SUMMARY, IDS_EACH_FILL}) : MakeSelectMenu());
}

void CQuickReportPane::ArrangeControls()
{
    CRect room = GetClientRect();
    ArrangeToolRow(*this, room, {IDC_ACCOUNT, IDC_FILTER, IDC_QUERY, IDC_SELECT, IDC_CANCEL_TICKED, IDC_STATE});
    GetReport(Shows(ReportSide::Fills) ? ReportSide::Fills : ReportSide::Orders).MoveWindow(room);
}

bool CQuickReportPane::ListsAccount(const NyTP_ACCOUNT_INFO& account) const
{
    const std::optional<ReportMarket> market = GetPreferredMarket();
    if (!market)
        return false;
    // The stock order summary keeps to accounts of its own market even in a pane made with
    // OfAllMarkets.
    const bool keepsToIt =
        m_listed == Accounts::OfItsMarket || m_settings.GetLayout() == QuickLayout::StockOrderSummary;
    return keepsToIt ? IsAccountOf(*market, account.kind) : CTradeReportPaneImpl::ListsAccount(account);
}

std::optional<ReportMarket> CQuickReportPane::GetPreferredMarket() const
{
    const auto kind = ReportKindOf(m_settings.GetLayout());
    return kind ? std::optional(kind->market) : std::nullopt;
}

void CQuickReportPane::OnMarketChosen()
{
    // If no layout can be derived for the market, the stored one is written back unchanged.
    m_settings.SetLayout(GetShownLayout().value_or(m_settings.GetLayout()));
}

// Shows all orders again for a new user. The former user's filter might hide orders of the new one, who might then send
// them a second time.
void CQuickReportPane::OnOtherUser()
{
    CTradeReportPaneImpl::OnOtherUser();
    GetDlgItemAs<CComboBox>(IDC_FILTER)->SetCurSel(static_cast<int>(OrderFilter::All));
    // SetCurSel sends no CBN_SELCHANGE, so the handler is called directly. Without this call the
    // box would say all orders while the old filter stayed in force.
    OnFilterChosen();
}

BOOL CQuickReportPane::OnInitDialog()
{
    CComboBox& filters = *GetDlgItemAs<CComboBox>(IDC_FILTER);
    for (const UINT text : filterTexts)
        filters.AddString(LoadString(text));
    filters.SetCurSel(static_cast<int>(m_filter));
    return CTradeReportPaneImpl::OnInitDialog();
}

void CQuickReportPane::OnRefresh()
{
    // F5 has no effect without an account, or while a query is still running, so held keys don't
    // pile up queries.
    if (GetSelectedAccount() && !IsQuerying())
        OnQueryButton();
}

void CQuickReportPane::OnFilterChosen()
{
    CDealMgr::nFilterOrder = GetDlgItemAs<CComboBox>(IDC_FILTER)->GetCurSel();
    m_filter = static_cast<OrderFilter>(CDealMgr::nFilterOrder);
    ShowDay();
}

void CQuickReportPane::OnSummaryChosen(UINT command)
{
    m_isSummary = command == IDS_SUMMARY;
    Relayout();
}

void CQuickReportPane::OnUpdateSummary(CCmdUI* item)
{
    // Exactly one of the two items is checked. With m_isSummary false, IDS_EACH_FILL gives false
    // == false and gets the mark.
    item->SetCheck((item->m_nID == IDS_SUMMARY) == m_isSummary);
}

void CQuickReportPane::OnRightClick(XTP_NM_REPORTRECORDITEM* click, LRESULT*)
{
    // Turns the table's own notification into a WM_CONTEXTMENU for the parent, so that the host
    // can show its menu for a click on a row.
    GetParent()->SendMessage(WM_CONTEXTMENU, static_cast<WPARAM>(m_hWnd), PackPoint(click->pt));
}

// Returns the stored layout, changed to the market of the account shown. After news of another account the pane may
// show another market for a while.
std::optional<int> CQuickReportPane::GetShownLayout() const
{
    if (!ReportKindOf(m_settings.GetLayout()))
        return std::nullopt;
    return LayoutInMarket(m_settings.GetLayout(), GetSelectedMarket());
}
