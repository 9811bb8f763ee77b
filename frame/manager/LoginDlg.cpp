#include "frame/manager/LoginDlg.h"

#include "app/settings/VersionInfo.h"
#include "modules/common/Messages.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_LOGIN = 371;
constexpr int IDC_DISCLAIMER = 1121;
constexpr int IDC_USER = 6510;
constexpr int IDC_PASSWORD = 6511;
constexpr int IDC_SERVER = 6514;
constexpr int IDC_AUTO_LOGIN = 6515;
constexpr int IDC_STATUS = 6516;

constexpr UINT IDS_SERVER_ADDRESS = 20503;  // 伺服器位址: %s
constexpr UINT IDS_TRY_BACKUP = 20504;      // 登入備援主機伺服器?
constexpr UINT IDS_ENTRY_MISSING = 37069;   // 輸入帳號密碼錯誤
constexpr UINT IDS_DISCLAIMER = 43785;

using AutoLogin = CUserProfile::AutoLogin;

}  // namespace

const MessageMap CLoginDlg::s_messages{&CLoginDlgBase::s_messages,
                                       {
                                           {WM_DESTROY, &CLoginDlg::OnDestroy},
                                           {ControlEvent{EN_CHANGE, IDC_USER}, &CLoginDlg::OnUserTyped},
                                           {ControlEvent{CBN_SELCHANGE, IDC_SERVER}, &CLoginDlg::OnServerChange},
                                       }};

CLoginDlg::CLoginDlg(CWnd* owner, Automatic automatic)
    : CLoginDlgBase(IDD_LOGIN, owner, {IDC_USER, IDC_PASSWORD, IDC_STATUS, IDC_AUTO_LOGIN})
    , m_automatic(automatic)
{
}

std::optional<NyTP_LOGIN_INFO> CLoginDlg::ReadEntry()
{
    for (const int field : {IDC_USER, IDC_PASSWORD}) {
        if (Typed(field).empty()) {
            ShowMessageBoxById(this, IDS_ENTRY_MISSING);
            GotoDlgCtrl(GetDlgItem(field));
            return std::nullopt;
        }
    }
    ShowStatus(Format(LoadString(IDS_SERVER_ADDRESS), GetMgrVels().GetSelectedServer().address));
    return NyTP_LOGIN_INFO{Typed(IDC_USER), Typed(IDC_PASSWORD)};
}

void CLoginDlg::OnAccepted()
{
    GetUserProfile().Name = Typed(IDC_USER);
    GetUserProfile().Password = Typed(IDC_PASSWORD);
}

void CLoginDlg::OnRefused(const LoginFailure& failure)
{
    if (!IsServerFault(failure.code) || m_untriedBackups.empty() || !AskUser(this, LoadString(IDS_TRY_BACKUP)))
        return;
    GetMgrVels().SelectServer(m_untriedBackups.back());
    m_untriedBackups.pop_back();
    m_server.SetCurSel(-1);
    StartLogin();
}

BOOL CLoginDlg::OnInitDialog()
{
    CLoginDlgBase::OnInitDialog();
    SetWindowText(GetAppTitle());
    m_server.SubclassDlgItem(IDC_SERVER, this);
    SetDlgItemText(IDC_DISCLAIMER, LoadString(IDS_DISCLAIMER));
    FillServerBox();

    const CUserProfile& profile = GetUserProfile();
    const bool isAutomatic = profile.AutoPro != AutoLogin::Off;
    CheckDlgButton(IDC_AUTO_LOGIN, isAutomatic);
    FillCredentials(profile.Name, isAutomatic ? profile.Password : CString());
    EnableDlgItem(IDC_AUTO_LOGIN, profile.AutoPro != AutoLogin::Deployed);
    EnableDlgItem(IDC_PASSWORD, profile.AutoPro != AutoLogin::Deployed || profile.Password.empty());
    if (m_automatic == Automatic::AsChosen && isAutomatic && !profile.Password.empty())
        PostMessage(WM_COMMAND, IDOK);
    return FALSE;
}

void CLoginDlg::OnDestroy()
{
    CUserProfile& profile = GetUserProfile();
    if (profile.AutoPro != AutoLogin::Deployed)
        profile.AutoPro = IsDlgButtonChecked(IDC_AUTO_LOGIN) ? AutoLogin::On : AutoLogin::Off;
    CLoginDlgBase::OnDestroy();
}

void CLoginDlg::OnServerChange()
{
    if (m_server.GetCurSel() >= 0)
        GetMgrVels().SelectServer(static_cast<int>(m_server.GetItemData(m_server.GetCurSel())));
}

void CLoginDlg::FillServerBox()
{
    const CMgrVels& login = GetMgrVels();
    const bool hasBackupsOnly = std::ranges::all_of(login.GetServers(), &LoginServerEntry::isBackup);
    for (int index = 0; const LoginServerEntry& server : login.GetServers()) {
        if (server.isBackup && !hasBackupsOnly) {
            m_untriedBackups.push_back(index);
        } else {
            const int item = m_server.AddString(server.name.empty() ? server.address : server.name);
            m_server.SetItemData(item, index);
            if (item == 0 || index == login.GetSelectedIndex())
                m_server.SetCurSel(item);
        }
        ++index;
    }
    OnServerChange();
    m_server.EnableWindow(login.MayUserChooseServer());
}
