/*
 * Shows the state of the quote line, the servers in use and the counts of received data, and lets
 * the user check a server or change the server group. The counts are polled by a timer that runs
 * while the dialog is shown. State and servers are read when it is shown and when its owner calls
 * OnLineStateChanged. m_targets ties the rows of the server list to the addresses that m_check
 * tests, and results come back as WM_CHECKED.
 */
#include "settings/connection/CommStatusDlg.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/ComboBox.h"
#include "services/ServerGroups.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_STATUS = 374;
constexpr int IDC_CONNECTED_AT = 7030, IDC_STATE = 7031, IDC_DATA_TIME = 7032, IDC_FRAMES = 7033, IDC_BYTES = 7034;
constexpr int IDC_ERRORS = 7035, IDC_ADDRESS = 7036, IDC_OUTPUT = 7037, IDC_TARGETS = 7039, IDC_CHECK = 7040;
constexpr int IDC_LOGIN_SERVER = 7041, IDC_PUSH_SERVER = 7042, IDC_PULL_SERVER = 7043, IDC_DATABASE = 7044;
constexpr int IDC_WEB_SERVER = 7045, IDC_GROUP = 7046, IDC_CHANNEL = 7047, IDC_CHANGE_GROUP = 26205;

constexpr UINT IDS_GIVE_UP = 37075;       // 放棄
constexpr UINT IDS_CHECK = 20724;         // 檢查
constexpr UINT IDS_ENTER_TARGET = 37179;  // 請輸入目標位址
constexpr UINT IDS_CHECK_RUNS = 37180;    // 檢查執行中...
// The first of five consecutive texts, in the order in which ShowServers fills its targets: 20725
// is for the push server, 20729 for the login server.
constexpr UINT IDS_FIRST_SERVER = 20725;  // 即時資訊伺服器A, B, 資料庫伺服器, 網頁伺服器, 登入伺服器

constexpr UINT REFRESH_TIMER = 430, REFRESH_MS = 500;

// Returns "127.0.0.1" for "127.0.0.1:8080".
CString HostOf(cstr address)
{
    return address.Contains(":") ? GetSubstringBefore(address, ":") : address;
}

}  // namespace

const MessageMap CCommStatusDlg::s_messages{&CXTResizeDialog::s_messages,
                                            {
                                                {WM_SHOWWINDOW, &CCommStatusDlg::OnShowWindow},
                                                {WM_TIMER, &CCommStatusDlg::OnTimer},
                                                {WM_DESTROY, &CCommStatusDlg::OnDestroy},
                                                {CLineCheck::WM_CHECKED, &CCommStatusDlg::OnChecked},
                                                {Command{IDC_CHECK}, &CCommStatusDlg::OnCheck},
                                                {Command{IDC_CHANGE_GROUP}, &CCommStatusDlg::OnChangeGroup},
                                            }};

BOOL CCommStatusDlg::Create(CWnd* owner)
{
    return CXTResizeDialog::Create(IDD_STATUS, owner);
}

BOOL CCommStatusDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_OUTPUT, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_CHANGE_GROUP, SZ_BOTTOM_LEFT, SZ_BOTTOM_LEFT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    SetDlgItemText(IDC_ADDRESS, GetLocalIP().empty() ? CString("Undefined") : GetLocalIP());
    ShowServers();
    ShowState();
    ShowCounts();
    return TRUE;
}

// Starts and stops the polling, so that a hidden dialog needs no timer. Servers and state are read
// again at each showing, since nothing else refreshes them while the line's state stays the same.
void CCommStatusDlg::OnShowWindow(BOOL shown, UINT)
{
    if (!shown) {
        KillTimer(REFRESH_TIMER);
        return;
    }
    ShowServers();
    ShowState();
    SetTimer(REFRESH_TIMER, REFRESH_MS);
}

void CCommStatusDlg::OnTimer(UINT_PTR)
{
    ShowCounts();
}

void CCommStatusDlg::OnDestroy()
{
    // The check reports to m_hWnd, so it is given up before the window is gone.
    m_check.GiveUp();
    CXTResizeDialog::OnDestroy();
}

void CCommStatusDlg::OnLineStateChanged()
{
    // The owner keeps this object after its window has been destroyed, so calls can come when
    // there is nothing to update.
    if (!m_hWnd)
        return;
    ShowServers();
    ShowState();
    // Flowing data is the sign that an announced change of group is done. Complete is also called
    // when no change was announced.
    if (m_line.line == QuoteLine::DataFlowing)
        m_changeMessage.Complete();
}

void CCommStatusDlg::ShowState()
{
    SetDlgItemText(IDC_STATE, TextOf(m_line.line));
    SetDlgItemText(IDC_CHANNEL, ChannelTextOf(m_line));
    // A default CTime means that no data has flowed yet, and the field stays empty.
    SetDlgItemText(IDC_CONNECTED_AT,
                   m_line.connectedAt == CTime() ? CString() : m_line.connectedAt.Format("%Y/%m/%d %H:%M:%S"));
    EnableDlgItem(IDC_CHANGE_GROUP, IsLoggedIn() && !OtherServerGroupIDs().empty());
}

void CCommStatusDlg::ShowServers()
{
    const LoginServerEntry& login = GetMgrVels().GetSelectedServer();
    const QuoteServers servers = VELSGetNyDSInfo();
    const CString groupId = CurrentServerGroupID(), groupName = CurrentServerGroupName();
    SetDlgItemText(IDC_LOGIN_SERVER, login.name + " - " + login.address);
    // A group "3" with the name "East" is shown as "3[East]", and without a name as "3".
    SetDlgItemText(IDC_GROUP, groupId + (groupName.empty() ? "" : "[" + groupName + "]"));

    // The order of these rows, with the login server added last, must match the texts from
    // IDS_FIRST_SERVER on. Otherwise the list shows addresses under the wrong names.
    const std::pair<int, CString> addresses[] = {{IDC_PUSH_SERVER, servers.push},
                                                 {IDC_PULL_SERVER, servers.pull},
                                                 {IDC_DATABASE, servers.database},
                                                 {IDC_WEB_SERVER, servers.html}};
    std::vector<CString> targets;
    for (const auto& [field, address] : addresses) {
        SetDlgItemText(field, address);
        targets.push_back(HostOf(address));
    }
    targets.push_back(HostOf(login.address));
    // Stores the new addresses and compares the old ones with them. If they are equal, the list is
    // left alone, so that a mere change of state does not rebuild it under the user's hands.
    // `targets` is copied and not moved, as it is still needed below.
    if (std::exchange(m_targets, targets) == targets)
        return;
    auto* const list = GetDlgItemAs<CComboBox>(IDC_TARGETS);
    // Must be read before ResetContent, which clears the selection. Without a selection GetCurSel
    // gives -1, which becomes 0, the push server.
    const int chosen = std::max(list->GetCurSel(), 0);
    list->ResetContent();
    for (size_t index = 0; index < targets.size(); ++index)
        list->AddString(LoadString(IDS_FIRST_SERVER + static_cast<UINT>(index)) + " " + targets[index]);
    list->SetCurSel(chosen);
}

void CCommStatusDlg::ShowCounts()
{
    const FrameSummary summary = NyDGetFrameSummary();
    SetDlgItemText(IDC_FRAMES, std::to_string(summary.frames));
    SetDlgItemText(IDC_BYTES, std::to_string(summary.bytes));
    SetDlgItemText(IDC_ERRORS, std::to_string(summary.errors));
    // Until data has come, the field keeps its text instead of showing a meaningless time.
    if (summary.lastDataTime != CTime())
        SetDlgItemText(IDC_DATA_TIME, summary.lastDataTime.Format("%H:%M:%S"));
}

void CCommStatusDlg::OnCheck()
{
    // The button has two roles: while a check runs, a click gives it up, and otherwise it starts
    // one.
    if (m_check.IsRunning()) {
        m_check.GiveUp();
        return ShowCheckButton();
    }
    const auto* const list = GetDlgItemAs<CComboBox>(IDC_TARGETS);
    // The selected row is also the index in m_targets, as both are filled together. No selection
    // and a server without an address both lead to the request to enter a target.
    const CString target = list->GetCurSel() < 0 ? CString() : m_targets[list->GetCurSel()];
    if (target.empty()) {
        velShowMessage(this, IDS_ENTER_TARGET, MB_ICONEXCLAMATION | MB_TOPMOST);
        return;
    }
    SetDlgItemText(IDC_OUTPUT, list->GetWindowText() + "\n" + LoadString(IDS_CHECK_RUNS) + "\n");
    m_check.Start(m_hWnd, target);
    ShowCheckButton();
}

void CCommStatusDlg::OnChecked(std::unique_ptr<LineCheckResult> result)
{
    // The message of a check that was given up can still be on its way. Take refuses such a run,
    // so its text does not end up in the output of a newer check.
    if (!m_check.Take(result->run))
        return;
    GetDlgItemAs<CEdit>(IDC_OUTPUT)->AppendText(result->text);
    ShowCheckButton();
}

void CCommStatusDlg::ShowCheckButton()
{
    SetDlgItemText(IDC_CHECK, LoadString(m_check.IsRunning() ? IDS_GIVE_UP : IDS_CHECK));
}

void CCommStatusDlg::OnChangeGroup()
{
    CChangeServerGroupDlg dialog(this, m_line);
    // The message is announced only after OK, and stays open until OnLineStateChanged sees data
    // flowing.
    if (AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }))
        m_changeMessage.Announce(this, dialog.GetChosenGroupId());
}
