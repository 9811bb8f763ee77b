/*
 * Runs the message centre: a list of report cards with three filter buttons, a menu for the kinds
 * of reports that give alerts, and a button that clears the list. The cards call back when their
 * counts change, and the captions of the filter buttons are then rewritten. Show places the window
 * once and brings it up without activating it. The alert options are read from ReportOptions at
 * each use and stored after a click, so the dialog holds no copy that could become outdated.
 */
#include "trade/messages/WinActReportDlg.h"

#include "modules/common/Messages.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "trade/messages/ReportOptions.h"

namespace {

constexpr UINT IDD_MESSAGE_CENTRE = 26250, IDB_BUTTONS = 26251;
// UpdateCounts adds the button's place to this id, so the three captions must keep consecutive ids
// in the order of `filters`.
constexpr UINT IDS_ALL = 64650;            // 全部, then 委託 and 成交
constexpr UINT IDS_ORDER_REPORTS = 64653;  // 委託回報
constexpr UINT IDS_FILL_REPORTS = 64654;   // 成交回報
constexpr UINT IDS_CONFIRM_CLEAR = 64655;  // 確定是否要刪除全部的訊息？
constexpr int IDC_CARDS = 650;

constexpr int buttonPictureWidth = 24, leastHeight = 235;
// Has the order of the buttons IDC_ALL, IDC_ORDERS and IDC_FILLS, because OnFilter and
// UpdateCounts use a button's place as index. nullopt stands for all reports.
constexpr std::optional<ActReportData::Type> filters[] = {std::nullopt, ActReportData::Order, ActReportData::Fill};

}  // namespace

const MessageMap CWinActReportDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {WM_GETMINMAXINFO, &CWinActReportDlg::OnGetMinMaxInfo},
        {Command{IDC_ALL, IDC_FILLS}, &CWinActReportDlg::OnFilter},
        {Command{IDC_OPTIONS}, &CWinActReportDlg::OnOptions},
        {Command{IDC_DELETE_ALL}, &CWinActReportDlg::OnDeleteAll},
        {Command{IDS_ORDER_REPORTS, IDS_FILL_REPORTS}, &CWinActReportDlg::ToggleReportKind},
        {UpdateCommand{IDS_ORDER_REPORTS, IDS_FILL_REPORTS}, &CWinActReportDlg::OnUpdateReportKind},
    }};

CWinActReportDlg::CWinActReportDlg(std::function<void(const COrder&)> showDetail)
{
    // Both callbacks are set before Create, since OnInitDialog runs inside it and already sets a
    // filter on the cards.
    m_cards.m_onChosen = std::move(showDetail);
    m_cards.m_onCountsChanged = [this] { UpdateCounts(); };
    Create(IDD_MESSAGE_CENTRE);
}

void CWinActReportDlg::Show(const CWnd* over)
{
    // std::exchange returns the old value, so this block runs at the first call only, and later
    // the window stays where the user has moved it.
    if (!std::exchange(m_isPositioned, true)) {
        // Keeps the message centre above all other windows.
        SetWindowPos(&wndTopMost, 0, 0, m_width, leastHeight, SWP_NOMOVE | SWP_NOACTIVATE);
        MoveClearOfOrders(*this,
                          over ? MonitorFromRect(over->GetWindowRect()).workArea : GetMonitors().front().workArea);
    }
    // A window already in view keeps the filter that the user has chosen.
    if (!IsWindowVisible() || IsIconic()) {
        OnFilter(IDC_ALL);  // the filter of last time could hide the message that opens the window
        ShowWindow(SW_SHOWNOACTIVATE);
    }
}

BOOL CWinActReportDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    m_btnOption.InitBitmap(IDB_BUTTONS, buttonPictureWidth, 0);
    m_btnDeleteAll.InitBitmap(IDB_BUTTONS, buttonPictureWidth, 1);
    SetResize(&m_cards, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    // The width from the dialog template becomes the fixed width, which OnGetMinMaxInfo enforces
    // from now on.
    m_width = GetWindowRect().Width();
    OnFilter(IDC_ALL);
    // FALSE keeps Windows from giving the focus to a control.
    return FALSE;
}

void CWinActReportDlg::DoDataExchange(CDataExchange* exchange)
{
    // Relies on the ids of the filter buttons being consecutive from IDC_ALL.
    for (int id = IDC_ALL; CXTButton & button : m_filterButtons)
        DDX_Control(exchange, id++, button);
    DDX_Control(exchange, IDC_OPTIONS, m_btnOption);
    DDX_Control(exchange, IDC_DELETE_ALL, m_btnDeleteAll);
    DDX_Control(exchange, IDC_CARDS, m_cards);
}

void CWinActReportDlg::OnGetMinMaxInfo(MINMAXINFO* limits)
{
    // Windows asks for the limits during creation too, before OnInitDialog has read the width. A
    // limit of 0 must not be set then.
    if (m_width == 0)
        return;
    // Equal least and greatest widths leave only the height for the user to change.
    limits->ptMinTrackSize = {m_width, leastHeight};
    limits->ptMaxTrackSize.x = m_width;
}

void CWinActReportDlg::OnFilter(UINT button)
{
    for (UINT id = IDC_ALL; CXTButton & filter : m_filterButtons)
        filter.SetCheck(id++ == button);
    // IDC_ORDERS, for example, gives 1102 - 1101 = 1, the filter for orders.
    m_cards.SetFilter(filters[button - IDC_ALL]);
}

void CWinActReportDlg::OnOptions()
{
    CMenu menu;
    // The command ids are also the string ids of the menu texts, and the message map uses them as
    // a range.
    for (const UINT command : {IDS_ORDER_REPORTS, IDS_FILL_REPORTS})
        menu.AppendMenu(MF_STRING, command, LoadString(command));
    const CRect button = m_btnOption.GetWindowRect();
    menu.TrackPopupMenu(TPM_RIGHTBUTTON, button.left, button.bottom, this);
}

void CWinActReportDlg::OnDeleteAll()
{
    // Clears only up to this message: those that arrive while the question is open have not been read.
    const auto newest = m_cards.GetNewest();
    if (ShowMessageBoxById(this, IDS_CONFIRM_CLEAR, MB_OKCANCEL) == IDOK)
        m_cards.ClearFrom(newest);
}

void CWinActReportDlg::ToggleReportKind(UINT command)
{
    ReportOptions options = ReportOptions::Get();
    if (!options.alerts)
        // While alerts are off, the menu shows both kinds of reports as off. So this click must switch on only the
        // clicked kind.
        options.ofOrders = options.ofFills = false;
    bool& kind = command == IDS_ORDER_REPORTS ? options.ofOrders : options.ofFills;
    kind = !kind;
    // Switching off the last kind switches off alerts as well, and switching one on brings them
    // back.
    options.alerts = options.ofOrders || options.ofFills;
    options.Store();
}

void CWinActReportDlg::OnUpdateReportKind(CCmdUI* item)
{
    const ReportOptions options = ReportOptions::Get();
    item->SetCheck(options.alerts && (item->m_nID == IDS_ORDER_REPORTS ? options.ofOrders : options.ofFills));
}

void CWinActReportDlg::UpdateCounts()
{
    for (std::size_t place = 0; place < m_filterButtons.size(); ++place) {
        const CString caption = LoadString(IDS_ALL + static_cast<UINT>(place));
        const int count = m_cards.GetCount(filters[place]);
        // Without messages the caption stands alone; with three it reads like "全部 3".
        m_filterButtons[place].SetWindowText(count == 0 ? caption : Format("%s %d", caption, count));
    }
}
