/*
 * Lets the user pick another server group, and then reports the progress of the change. The first
 * dialog gathers the other groups, asks for confirmation and calls HandleChangeServerGroup; its
 * chosen ID is set only if that succeeds. The second is a modeless notice: Announce shows it and
 * Complete changes its text and starts the timer that destroys it.
 */
#include "settings/connection/ServerGroupDlg.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "platform/controls/ComboBox.h"
#include "services/ServerGroups.h"

namespace {

constexpr UINT IDD_CHANGE_GROUP = 26206;
constexpr UINT IDD_CHANGING = 26207;
constexpr int IDC_TEXT = 1151, IDC_GROUPS = 26139;

constexpr UINT IDS_CHANGING = 64901;  // 連線機房即將切換至 %s機房，請稍後...
constexpr UINT IDS_CHANGED = 64902;   // 連線機房已切換至 %s機房，謝謝
constexpr UINT IDS_ASK = 64903;       // 是否要從 %s 機房切換至 %s 機房
constexpr UINT IDS_NETWORK_DOWN = 64904;  // 「目前因網路有問題而無法切換機房，請確認您的電腦是否有連接到網際網路」

constexpr UINT THANKS_MS = 1000;

}  // namespace

CChangeServerGroupDlg::CChangeServerGroupDlg(CWnd* parent, const LineRecord& line)
    : CDialog(IDD_CHANGE_GROUP, parent)
    , m_line(line)
{
    const std::vector<CString> ids = OtherServerGroupIDs(), names = OtherServerGroupNames();
    // The two lists are matched by index. If their lengths differ, no group is taken over, and the
    // OK button stays disabled.
    for (size_t index = 0; ids.size() == names.size() && index < ids.size(); ++index)
        m_groups.emplace_back(ids[index], names[index]);
}

BOOL CChangeServerGroupDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetDlgItemText(IDC_TEXT, CurrentServerGroupName());
    auto* const list = GetDlgItemAs<CComboBox>(IDC_GROUPS);
    for (const auto& [id, name] : m_groups)
        list->AddString(name);
    list->SetCurSel(0);
    EnableDlgItem(IDOK, !m_groups.empty());
    GotoDlgCtrl(list);
    // FALSE keeps the focus that was just set on the list; TRUE would let the system move it to
    // the default control.
    return FALSE;
}

void CChangeServerGroupDlg::OnOK()
{
    const int chosen = GetDlgItemAs<CComboBox>(IDC_GROUPS)->GetCurSel();
    // GetCurSel is negative without a selection. The index fits m_groups only while the list keeps
    // the order in which the names were added.
    if (chosen < 0 || chosen >= std::ssize(m_groups))
        return;
    const auto& [id, name] = m_groups[chosen];
    MainLog().Info("CChangeServerGroupDlg::HandleChangeServerGroup() - NextServerGroupID: {}", id);
    // The record is held by reference, so this tests the state at the moment of OK, not that at
    // opening.
    if (IsNetworkDown(m_line)) {
        ShowMessageBoxById(this, IDS_NETWORK_DOWN);
        return EndDialog(IDCANCEL);
    }
    const CString question = Format(LoadString(IDS_ASK), CurrentServerGroupID(), id);
    if (ShowMessageBox(this, question, MB_OKCANCEL | MB_ICONQUESTION) != IDOK || !HandleChangeServerGroup(name))
        return EndDialog(IDCANCEL);
    m_chosenId = id;
    EndDialog(IDOK);
}

const MessageMap CChangeServerGroupMsgDlg::s_messages{&CDialog::s_messages,
                                                      {{WM_TIMER, &CChangeServerGroupMsgDlg::OnTimer}}};

void CChangeServerGroupMsgDlg::Announce(CWnd* parent, cstr groupId)
{
    m_groupId = groupId;
    if (!m_hWnd && !Create(IDD_CHANGING, parent))
        return;
    // A timer left from an earlier Complete would otherwise destroy the window in the middle of
    // the new announcement.
    KillTimer(1);
    SetDlgItemText(IDC_TEXT, Format(LoadString(IDS_CHANGING), groupId));
    CenterWindow();
    ShowWindow(SW_SHOW);
}

void CChangeServerGroupMsgDlg::Complete()
{
    if (!m_hWnd)
        return;
    SetDlgItemText(IDC_TEXT, Format(LoadString(IDS_CHANGED), m_groupId));
    SetTimer(1, THANKS_MS);
}
