#include "frame/manager/LoginDlgBase.h"

#include "frame/manager/NetworkSettingDlg.h"
#include "modules/login/Login.h"
#include "platform/controls/Edit.h"
#include "platform/resources/Resources.h"
#include "services/VelcMgr.h"
#include "settings/diagnostics/EnvironmentalTesting.h"

namespace {

constexpr int IDC_NETWORK = 6900;
constexpr int IDC_ENVIRONMENT = 6851;

constexpr UINT IDS_DEMO_USER = 20502;     // 示範帳號: %s　密碼: %s
constexpr UINT IDS_SECRETS_LOST = 20506;  // 儲存的帳號或密碼已無法讀取，請重新輸入。
constexpr UINT IDS_GIVEN_UP = 37062;      // 取消登入
constexpr UINT IDS_LEAVE = 37073;         // 離開
constexpr UINT IDS_LOG_IN = 37074;        // 登入
constexpr UINT IDS_GIVE_UP = 37075;       // 放棄

}  // namespace

const MessageMap CLoginDlgBase::s_messages{&CDialog::s_messages,
                                           {
                                               {WM_DESTROY, &CLoginDlgBase::OnDestroy},
                                               {Command{IDC_NETWORK}, &CLoginDlgBase::OnNetworkSettings},
                                               {Command{IDC_ENVIRONMENT}, &CLoginDlgBase::OnEnvironmentTest},
                                           }};

CLoginDlgBase::CLoginDlgBase(UINT templateId, CWnd* owner, Controls controls)
    : CDialog(templateId, owner)
    , m_ids(controls)
{
}

void CLoginDlgBase::FillCredentials(CString user, CString password)
{
    ShowDemoLogin();
    if (const auto demo = VELSGetDemoLogin()) {
        if ((user.empty() || EqualsNoCase(user, demo->user)) && password.empty())
            std::tie(user, password) = std::tie(demo->user, demo->password);
    }
    if (TakeUnreadableSecrets())
        ShowStatus(LoadString(IDS_SECRETS_LOST));
    SetDlgItemText(m_ids.user, user);
    SetDlgItemText(m_ids.password, password);
    m_keptUser = IsDlgButtonChecked(m_ids.keepPassword) ? user : CString();
    GotoDlgCtrl(GetDlgItem(user.empty() ? m_ids.user : m_ids.password));
}

// Ticks the box for keeping the password, if the typed name is that of the user whose password is kept.
void CLoginDlgBase::OnUserTyped()
{
    if (!m_keptUser.empty())
        CheckDlgButton(m_ids.keepPassword, EqualsNoCase(Typed(m_ids.user), m_keptUser));
}

void CLoginDlgBase::StartLogin()
{
    if (const std::optional<NyTP_LOGIN_INFO> entry = ReadEntry()) {
        SetBusy(true);
        GetVelcMgr().session.Start(*entry, this);
    }
}

void CLoginDlgBase::ShowStatus(cstr line)
{
    CEdit& status = *GetDlgItemAs<CEdit>(m_ids.status);
    status.AppendText(status.GetWindowText().empty() ? line : CString('\n' + line));
}

BOOL CLoginDlgBase::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetDlgItemText(IDCANCEL, LoadString(IDS_LEAVE));
    SetBusy(false);
    return FALSE;
}

void CLoginDlgBase::OnOK()
{
    if (m_isBusy)
        GiveUp();
    else
        StartLogin();
}

void CLoginDlgBase::OnCancel()
{
    if (m_isBusy)
        GiveUp();
    else
        CDialog::OnCancel();
}

void CLoginDlgBase::OnDestroy()
{
    if (m_isBusy)
        GiveUp();
    GetUserProfile().Save();
    Default();
}

void CLoginDlgBase::OnEnvironmentTest()
{
    CEnvironmentalTesting(this).DoModal();
}

void CLoginDlgBase::OnNetworkSettings()
{
    EditNetworkSettings(this);
}

void CLoginDlgBase::OnLoginAccepted()
{
    m_isBusy = false;
    OnAccepted();
    EndDialog(IDOK);
}

void CLoginDlgBase::OnLoginFailed(const LoginFailure& failure)
{
    SetBusy(false);
    if (failure.code == VelsResult::UpdateRequired) {
        m_demandToUpdate = failure.isBrokersRefusal ? LoginResultText(failure.code) : failure.reason;
        return EndDialog(IDCANCEL);
    }
    ShowStatus(failure.reason);
    ShowDemoLogin();  // shows the demo user's name and password again, which other messages have pushed out of sight
    GotoDlgCtrl(GetDlgItem(m_ids.password));
    OnRefused(failure);
}

void CLoginDlgBase::ShowDemoLogin()
{
    if (const auto demo = VELSGetDemoLogin())
        ShowStatus(Format(LoadString(IDS_DEMO_USER), demo->user, demo->password));
}

void CLoginDlgBase::GiveUp()
{
    GetVelcMgr().session.End();
    SetBusy(false);
    ShowStatus(LoadString(IDS_GIVEN_UP));
}

void CLoginDlgBase::SetBusy(bool isBusy)
{
    m_isBusy = isBusy;
    SetDlgItemText(IDOK, LoadString(isBusy ? IDS_GIVE_UP : IDS_LOG_IN));
    if (isBusy)
        GetDlgItem(IDOK)->SetFocus();
    for (const int id : {m_ids.user, m_ids.password, IDC_NETWORK, IDC_ENVIRONMENT, static_cast<int>(IDCANCEL)})
        EnableDlgItem(id, !isBusy);
}
