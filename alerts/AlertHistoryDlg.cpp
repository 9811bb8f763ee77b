/*
 * Shows the triggered alerts of one chosen day and acts on the selected row: it opens the symbol,
 * requests the set-up or passes an order. OnDayChosen rebuilds the list, from the store for its
 * current day and from a file for an earlier one; after that the store adds rows by calling
 * OnAlert. New rows go in at the top while m_shown grows at its end, so the two run in opposite
 * order and a row number has to be mirrored before it indexes m_shown.
 */
#include "alerts/AlertHistoryDlg.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/symbols/SymbolText.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/common/Messages.h"
#include "modules/records/StockAttr.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDD_ALERT_HISTORY = 46101;
constexpr int IDC_SETUP = 1101, IDC_ORDER = 1102, IDC_DAY = 1131, IDC_LIST = 1141;

constexpr UINT IDS_NOT_TRADED = 21101;  // 查無此商品或此商品無法交易
constexpr UINT IDS_PRICE = 46126;       // 成交價
constexpr UINT IDS_ALERT_NAME = 64102;  // 警示名稱
constexpr UINT IDS_SOURCE = 64109;      // 來源
constexpr UINT IDS_TIME = 64123;        // 時間
constexpr UINT IDS_CONDITION = 64124;   // 警示條件
constexpr UINT IDS_SYMBOL = 64135;      // 商品

enum Column { Time, Symbol, Condition, Price, Name, Source };
// Entries must stand in the order of Column, because a position in this table becomes the column
// index that AddRow and OnCustomDraw use.
constexpr struct {
    UINT titleId;
    UINT alignment;
    int width;
} columns[] = {{IDS_TIME, LVCFMT_LEFT, 80},   {IDS_SYMBOL, LVCFMT_LEFT, 180},     {IDS_CONDITION, LVCFMT_LEFT, 130},
               {IDS_PRICE, LVCFMT_RIGHT, 84}, {IDS_ALERT_NAME, LVCFMT_LEFT, 110}, {IDS_SOURCE, LVCFMT_LEFT, 96}};

CString PriceText(const KeloSymbolAlertCenterDataItem& alert)
{
    if (alert.price == NO_DOUBLE)
        return NO_VALUE_TEXT;
    // Only a known symbol can format its own prices; for another one the plain number is shown, so
    // 101.5 appears as "101.5".
    const CStaticKey symbol(alert.symbol);
    return symbol.IsKnown() ? symbol.GetPriceString(symbol.PriceFromDouble(alert.price))
                            : CString(fmt::format("{}", alert.price));
}

}  // namespace

const MessageMap CAlertHistoryDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {ControlEvent{CBN_SELCHANGE, IDC_DAY}, &CAlertHistoryDlg::OnDayChosen},
        {Notification{NM_DBLCLK, IDC_LIST}, &CAlertHistoryDlg::OnOpenSymbol},
        {Notification{LVN_ITEMCHANGED, IDC_LIST}, &CAlertHistoryDlg::EnableButtons},
        {Command{IDC_SETUP}, &CAlertHistoryDlg::OnSetup},
        {Command{IDC_ORDER}, &CAlertHistoryDlg::OnAlertOrder},
        {Notification{NM_CUSTOMDRAW, IDC_LIST}, &CAlertHistoryDlg::OnCustomDraw},
    }};

CAlertHistoryDlg::CAlertHistoryDlg(const IAlertMgr& manager)
    : m_manager(manager)
    , m_store(*GetIKeloSymbolAlertData())
{
}

CAlertHistoryDlg::~CAlertHistoryDlg()
{
    // The registration outlasts the window: after DestroyWindow the store can still call this
    // object until it is deleted, which is why OnAlert and OnReset test m_hWnd first.
    m_store.UnregisterSink(*this);
}

// Creates the window at a place where it covers no order form, since it may open while the user is typing an order.
BOOL CAlertHistoryDlg::Create(CWnd* frame)
{
    // OnInitDialog runs within this call and loads the stored placement, so the move below must
    // come afterwards to have the last word.
    if (!CXTResizeDialog::Create(IDD_ALERT_HISTORY, frame))
        return FALSE;
    if (frame)
        MoveClearOfOrders(*this, MonitorFromRect(frame->GetWindowRect()).workArea);
    return TRUE;
}

void CAlertHistoryDlg::ShowToday()
{
    if (GetChosenDay() != m_store.GetDay()) {
        // Entry 0 is the store's day, as OnReset puts it first. Selecting it from code sends no
        // CBN_SELCHANGE, so OnDayChosen has to be called by hand.
        m_days.SetCurSel(0);
        OnDayChosen();
    }
    m_list.EnsureVisible(0);
}

BOOL CAlertHistoryDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    // GetChosenAlert looks at the first selected row only, which is enough because the list allows
    // a single selection.
    m_list.ModifyStyle(0, LVS_SINGLESEL | LVS_NOSORTHEADER);
    for (int index = 0; const auto& column : columns)
        m_list.InsertColumn(index++, LoadString(column.titleId), column.alignment, column.width);
    SetResize(IDC_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int button : {IDC_SETUP, IDC_ORDER, int{IDCANCEL}})
        SetResize(button, SZ_TOP_RIGHT, SZ_TOP_RIGHT);
    LoadPlacement("AlertHistory");

    m_store.RegisterSink(*this);
    OnReset();
    // OnReset returns early while the store is offline, and then nothing else would set the
    // initial state of the order button.
    EnableButtons();
    return TRUE;
}

void CAlertHistoryDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_DAY, m_days);
    DDX_Control(exchange, IDC_LIST, m_list);
}

void CAlertHistoryDlg::OnDayChosen()
{
    // Rows and m_shown are emptied together, as GetAlertAt relies on one alert for each row.
    m_list.DeleteAllItems();
    m_shown.clear();
    if (GetChosenDay() == m_store.GetDay()) {
        for (const SharedAlert& alert : m_store.GetHistory())
            AddRow(alert);
    } else {
        for (KeloSymbolAlertCenterDataItem& alert :
             LoadAlertHistory(m_manager.GetDataFolder(), GetChosenDay(), m_manager.GetUser()))
            AddRow(std::make_shared<const KeloSymbolAlertCenterDataItem>(std::move(alert)));
    }
    EnableButtons();
}

void CAlertHistoryDlg::OnOpenSymbol()
{
    const SharedAlert alert = GetChosenAlert();
    if (IMainFrame* frame = GetMainFrame(this); frame && alert && SymbolExists(alert->symbol))
        frame->OpenSymbolInActiveView(alert->symbol, FALSE);
}

// Asks the manager window to open the alert set-up. The request is posted: a logout may destroy this window while the
// set-up is open.
void CAlertHistoryDlg::OnSetup()
{
    const SharedAlert alert = GetChosenAlert();
    // With no row selected the symbol is empty, and the set-up then opens with the focus in its
    // symbol field.
    PostOwned(GetFrameMgr()->GetManagerWindow().m_hWnd, WM_SETUP_ALERT,
              AlertSetupRequest{alert ? alert->symbol : CString(), {}});
}

void CAlertHistoryDlg::OnAlertOrder()
{
    const SharedAlert alert = GetChosenAlert();
    // Every direction except Short passes 'B', including Any, and a missing price is passed as 0.
    // A Short alert at 101.5 passes 'S' and 101.5.
    IOrderEntry* const orders = GetOrderEntry();
    if (orders && alert
        && !orders->PlaceSideOrder(alert->symbol, alert->direction == AlertDirection::Short ? 'S' : 'B',
                                   alert->price == NO_DOUBLE ? 0 : alert->price))
        ShowMessageBoxById(this, IDS_NOT_TRADED);
}

void CAlertHistoryDlg::OnCustomDraw(NMLVCUSTOMDRAW* cell)
{
    const SharedAlert alert = GetAlertAt(cell->iItem);
    // Only the condition cell is coloured, and an alert with direction Any keeps the list's own
    // text colour.
    if (alert && cell->iSubItem == Condition && alert->direction != AlertDirection::Any)
        cell->clrText = CColorSet::OfTrend(alert->direction == AlertDirection::Long, GetTheme().up, GetTheme().down);
}

// Adds a new alert if the current day is shown. An alert whose `sequence` is not above the number of rows is in the
// list already.
void CAlertHistoryDlg::OnAlert(const SharedAlert& alert)
{
    // With 5 rows shown, an alert with sequence 5 is skipped and one with sequence 6 is added.
    if (m_hWnd && GetChosenDay() == m_store.GetDay() && alert->sequence > std::ssize(m_shown))
        AddRow(alert);
}

// Fills the list again after a reset of the store. Mostly the same alerts come again, so the chosen day and row stay
// chosen.
void CAlertHistoryDlg::OnReset()
{
    if (!m_hWnd || !m_store.IsOnline())  // after a logout the list stays as it is until the next login
        return;
    // Stays 0 when the current day is chosen, so that the list moves on to the store's new day
    // instead of sticking to the date that has just passed.
    const int pastDay = m_days.GetCurSel() > 0 ? GetChosenDay() : 0;
    // Taken before OnDayChosen clears m_shown; the shared pointer keeps the alert alive for the
    // search below.
    const SharedAlert chosen = GetChosenAlert();
    std::vector<int> days = ListAlertHistoryDays(m_manager.GetDataFolder());
    // The current day may or may not have a file already. Removing it and inserting it at the
    // front makes it appear exactly once, as entry 0, which ShowToday and `pastDay` depend on.
    std::erase(days, m_store.GetDay());
    days.insert(days.begin(), m_store.GetDay());
    m_days.ResetContent();
    for (const int day : days)
        m_days.AddString(CTime(day, 0).Format("%Y/%m/%d"), day);
    // If the past day is no longer listed, FindItemData gives a negative index and the current day
    // is chosen instead.
    m_days.SetCurSel(std::max(m_days.FindItemData(pastDay), 0));
    OnDayChosen();
    if (!chosen)
        return;
    // Compares contents, not pointers, since a refilled list can hold new objects for the same
    // alerts. The tuple only refers to the alert's members, so the alert must outlive it.
    const auto keyOf = [](const SharedAlert& alert) {
        return std::tie(alert->triggerDate, alert->triggerClock, alert->symbol, alert->message);
    };
    // Turns the position in m_shown into a row: of 5 alerts, the one at index 3 is 2 before the
    // end and so stands in row 1.
    if (const auto found = std::ranges::find(m_shown, keyOf(chosen), keyOf); found != m_shown.end())
        m_list.SelectItem(static_cast<int>(m_shown.end() - found) - 1);
}

void CAlertHistoryDlg::AddRow(SharedAlert alert)
{
    m_list.InsertItem(0, FormatAlertTime(alert->triggerClock));
    m_list.SetItemText(0, Symbol, GetSymbolDisplayText(alert->symbol, ShownId::Yes));
    m_list.SetItemText(0, Condition, alert->message);
    m_list.SetItemText(0, Price, PriceText(*alert));
    // A name that only repeats the condition text is left blank.
    m_list.SetItemText(0, Name, alert->sensorName == alert->message ? CString() : alert->sensorName);
    m_list.SetItemText(0, Source, GetSourceName(alert->source));
    // Comes last because the lines above still read the alert. Appending here matches inserting at
    // row 0, provided that callers pass alerts oldest first.
    m_shown.push_back(std::move(alert));
}

void CAlertHistoryDlg::EnableButtons()
{
    EnableDlgItem(IDC_ORDER, GetOrderEntry() && GetChosenAlert());
}

SharedAlert CAlertHistoryDlg::GetAlertAt(int row) const
{
    // Row 0 is the last element: with 3 alerts, row 0 gives index 2 and row 3 gives null. The -1
    // that GetNextItem returns without a selection gives null, too.
    return row >= 0 && row < std::ssize(m_shown) ? m_shown.rbegin()[row] : nullptr;
}
