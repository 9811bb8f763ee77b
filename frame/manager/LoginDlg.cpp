#include "frame/manager/LoginDlg.h"

#include "frame/manager/NetworkSettingDlg.h"
#include "modules/common/Messages.h"
#include "modules/login/Login.h"
#include "services/SystemData.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_LOGIN = 371;
constexpr int IDC_DISCLAIMER = 1121;
constexpr int IDC_USER = 6510;
constexpr int IDC_PASSWORD = 6511;
constexpr int IDC_SERVER = 6514;
constexpr int IDC_AUTO_LOGIN = 6515;
constexpr int IDC_STATUS = 6516;
constexpr int IDC_NETWORK = 6900;

constexpr UINT IDS_DEMO_USER = 20502;       // 示範帳號: %s　密碼: %s
constexpr UINT IDS_SERVER_ADDRESS = 20503;  // 伺服器位址: %s
constexpr UINT IDS_TRY_BACKUP = 20504;      // 登入備援主機伺服器?
constexpr UINT IDS_ENTRY_MISSING = 37069;   // 輸入帳號密碼錯誤
constexpr UINT IDS_LEAVE = 37073;           // 離開
constexpr UINT IDS_LOG_IN = 37074;          // 登入
constexpr UINT IDS_GIVE_UP = 37075;         // 放棄
constexpr UINT IDS_CANNOT_START = 37077;    // 登入設定資訊錯誤
constexpr UINT IDS_CHECKING = 37080;        // 檢查登入帳號及密碼......
constexpr UINT IDS_ACCEPTED = 37081;        // 檢查登入成功
constexpr UINT IDS_DISCLAIMER = 43785;
constexpr UINT IDS_RESTART_NEEDED = 59348;  // 帳號權限變更，請重起應用程式。

using AutoLogin = CUserProfile::AutoLogin;

}  // namespace

const MessageMap CLoginDlg::s_messages{&CDialog::s_messages,
                                       {
                                           {WM_DESTROY, &CLoginDlg::OnDestroy},
                                           {Command{IDC_NETWORK}, &CLoginDlg::OnNetworkSettings},
                                           {ControlEvent{CBN_SELCHANGE, IDC_SERVER}, &CLoginDlg::OnServerChange},
                                           {WM_LOGIN_EVENT, &CLoginDlg::OnLoginEvent},
                                       }};

CLoginDlg::CLoginDlg(CWnd* owner, Automatic automatic)
    : CDialog(IDD_LOGIN, owner)
    , m_automatic(automatic)
{
}

BOOL CLoginDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_user.SubclassDlgItem(IDC_USER, this);
    m_password.SubclassDlgItem(IDC_PASSWORD, this);
    m_status.SubclassDlgItem(IDC_STATUS, this);
    m_server.SubclassDlgItem(IDC_SERVER, this);
    SetDlgItemText(IDCANCEL, LoadString(IDS_LEAVE));
    SetDlgItemText(IDC_DISCLAIMER, LoadString(IDS_DISCLAIMER));
    FillServerBox();
    SetBusy(false);
    FillCredentials();
    return FALSE;
}

void CLoginDlg::OnOK()
{
    if (m_isBusy)
        GiveUp();
    else
        StartLogin();
}

void CLoginDlg::OnCancel()
{
    if (m_isBusy)
        GiveUp();
    else
        CDialog::OnCancel();
}

void CLoginDlg::OnDestroy()
{
    if (m_isBusy)
        GiveUp();
    CUserProfile& profile = GetUserProfile();
    if (profile.AutoPro != AutoLogin::Deployed)
        profile.AutoPro = IsDlgButtonChecked(IDC_AUTO_LOGIN) ? AutoLogin::On : AutoLogin::Off;
    profile.Save();
    Default();
}

void CLoginDlg::OnNetworkSettings()
{
    EditNetworkSettings(this);
}

void CLoginDlg::OnServerChange()
{
    if (m_server.GetCurSel() >= 0)
        GetMgrVels().SelectServer(static_cast<int>(m_server.GetItemData(m_server.GetCurSel())));
}

void CLoginDlg::OnLoginEvent(int type, int code)
{
    if (type != VelsNotify::Connection || !m_isBusy)
        return;
    SetBusy(false);
    GetMgrVels().AnnounceLoginResult(code);
    if (code == VelsResult::Accepted)
        OnAccepted();
    else
        OnRefused(code);
}

void CLoginDlg::FillServerBox()
{
    const CMgrVels& login = GetMgrVels();
    for (int index = 0; const LoginServerEntry& server : login.GetServers()) {
        if (server.isBackup) {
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

void CLoginDlg::FillCredentials()
{
    const CUserProfile& profile = GetUserProfile();
    const bool isAutomatic = profile.AutoPro != AutoLogin::Off;
    CString user = profile.Name;
    CString password = isAutomatic ? profile.Password : CString();
    if (m_automatic == Automatic::AsChosen && !password.empty())
        PostMessage(WM_COMMAND, IDOK);

    if (const auto demo = VELSGetDemoLogin()) {
        ShowStatus(Format(LoadString(IDS_DEMO_USER), demo->user, demo->password));
        if ((user.empty() || user == demo->user) && password.empty())
            std::tie(user, password) = std::tie(demo->user, demo->password);
    }
    m_user.SetWindowText(user);
    m_password.SetWindowText(password);
    CheckDlgButton(IDC_AUTO_LOGIN, isAutomatic);
    GetDlgItem(IDC_AUTO_LOGIN)->EnableWindow(profile.AutoPro != AutoLogin::Deployed);
    GotoDlgCtrl(user.empty() ? &m_user : &m_password);
}

void CLoginDlg::StartLogin()
{
    const CString user = Trimmed(m_user.GetWindowText());
    const CString password = Trimmed(m_password.GetWindowText());
    if (user.empty() || password.empty()) {
        ShowMessageBoxById(this, IDS_ENTRY_MISSING);
        return GotoDlgCtrl(user.empty() ? &m_user : &m_password);
    }
    ShowStatus(Format(LoadString(IDS_SERVER_ADDRESS), GetMgrVels().GetSelectedServer().address));
    SetBusy(GetMgrVels().HandleConn(user, password, this));
    ShowStatus(LoadString(m_isBusy ? IDS_CHECKING : IDS_CANNOT_START));
}

void CLoginDlg::GiveUp()
{
    VELSAbort();
    GetMgrVels().Disconnect();
    // An answer that was already on its way must not be taken for that of the next try.
    for (MSG answer; PeekMessage(&answer, m_hWnd, WM_LOGIN_EVENT, WM_LOGIN_EVENT, PM_REMOVE);) {
    }
    SetBusy(false);
}

void CLoginDlg::OnAccepted()
{
    CMgrVels& login = GetMgrVels();
    CUserProfile& profile = GetUserProfile();
    profile.Name = Trimmed(m_user.GetWindowText());
    profile.Password = Trimmed(m_password.GetWindowText());
    switch (login.TakeLoginResult()) {
    case CMgrVels::Outcome::NoRights: return ShowStatus(LoginResultText(VelsResult::NoRight));
    case CMgrVels::Outcome::RestartNeeded: return ShowStatus(LoadString(IDS_RESTART_NEEDED));
    case CMgrVels::Outcome::Ready: break;
    }

    ShowStatus(LoadString(IDS_ACCEPTED));
    if (!profile.SystemRefreshDone) {
        profile.SystemRefreshDone = FetchSystemData();
        login.SetAppInitState(profile.SystemRefreshDone ? AppInitState::Done : AppInitState::Failed);
    }
    EndDialog(IDOK);
    login.SetState(ConnState::In);
    GetMgrNyd().Connect();
    login.VersionCheck();
}

void CLoginDlg::OnRefused(int code)
{
    ShowStatus(LoginRefusalText(code));
    GetMgrVels().Disconnect();
    GotoDlgCtrl(&m_password);
    if (IsServerFault(code))
        OfferBackupServer();
}

void CLoginDlg::OfferBackupServer()
{
    if (m_untriedBackups.empty() || !AskUser(this, LoadString(IDS_TRY_BACKUP)))
        return;
    GetMgrVels().SelectServer(m_untriedBackups.back());
    m_untriedBackups.pop_back();
    m_server.SetCurSel(-1);
    StartLogin();
}

void CLoginDlg::SetBusy(bool busy)
{
    m_isBusy = busy;
    SetDlgItemText(IDOK, LoadString(busy ? IDS_GIVE_UP : IDS_LOG_IN));
    if (busy)
        GetDlgItem(IDOK)->SetFocus();
    for (const int id : {IDC_USER, IDC_PASSWORD, IDC_NETWORK, static_cast<int>(IDCANCEL)})
        GetDlgItem(id)->EnableWindow(!busy);
}

void CLoginDlg::ShowStatus(cstr line)
{
    m_status.AppendText(m_status.GetWindowText().empty() ? line : CString('\n' + line));
}
