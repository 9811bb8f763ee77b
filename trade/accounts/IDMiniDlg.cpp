#include "trade/accounts/IDMiniDlg.h"

#include "modules/common/Messages.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/MgrNyT2.h"

namespace {

constexpr UINT IDD_LOGIN_ID = 225;
constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_STATUS = 1123;

constexpr UINT IDS_IS_LOGGED_IN = 20542;    // 此帳號已經登入
constexpr UINT IDS_LOGGING_IN = 20549;      // 登入中...
constexpr UINT IDS_CANCEL = 20550;          // 取消(&C)
constexpr UINT IDS_CLOSE = 47051;           // 關閉(&C)
constexpr UINT IDS_LOGGED_IN = 59383;       // 登入成功
constexpr UINT IDS_ENTER_ID = 59387;        // 請輸入身分證號
constexpr UINT IDS_ENTER_PASSWORD = 59388;  // 請輸入密碼

}  // namespace

CIDMiniDlg::CIDMiniDlg(CWnd* owner, CString tsid, CString uid, CString password)
    : CDialog(IDD_LOGIN_ID, owner)
    , m_tsid(std::move(tsid))
    , m_uid(std::move(uid))
    , m_password(std::move(password))
{
}

BOOL CIDMiniDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetDlgItemText(IDC_ID, m_uid);
    // A damaged accounts file may contain a wrong password, so the stored one is not filled in.
    const bool offersStored = m_password.empty() && GetAccountMgr().GetFileError() == 0;
    SetDlgItemText(IDC_PASSWORD, offersStored ? GetAccountMgr().GetUIDPassword(m_uid) : m_password);
    EnableDlgItem(IDC_ID, m_uid.empty());
    GotoDlgCtrl(GetDlgItem(m_uid.empty() ? IDC_ID : IDC_PASSWORD));
    if (!m_password.empty())
        PostMessage(WM_COMMAND, IDOK);
    return FALSE;
}

void CIDMiniDlg::OnOK()
{
    if (m_isBusy)
        return;
    m_uid = ToUpper(Trimmed(GetDlgItemText(IDC_ID)));
    const CString password = Trimmed(GetDlgItemText(IDC_PASSWORD));
    const CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(m_tsid);
    if (m_uid.empty())
        return Refuse(IDC_ID, LoadString(IDS_ENTER_ID));
    if (password.empty())
        return Refuse(IDC_PASSWORD, LoadString(IDS_ENTER_PASSWORD));
    if (EqualsNoCase(m_uid, users.GetMainUID()))
        return Refuse(IDC_ID, LoadString(IDS_IS_LOGGED_IN));
    if (!users.IsUserLoggedIn(m_uid))
        return LogIn(password);
    ShowMessageBoxById(this, IDS_IS_LOGGED_IN);
    EndDialog(IDOK);
}

void CIDMiniDlg::OnCancel()
{
    if (m_isBusy)
        GetMgrNyT2().AbortRequest();
    else
        CDialog::OnCancel();
}

void CIDMiniDlg::LogIn(cstr password)
{
    SetBusy(true);
    const bool isIn = GetMgrNyT2().HandleConnUID(m_tsid, m_uid, password, CMgrNyT2::Join::Aside);
    SetBusy(false);
    if (isIn) {
        SetDlgItemText(IDC_STATUS, LoadString(IDS_LOGGED_IN));
        ShowMessageBoxById(this, IDS_LOGGED_IN, MB_ICONINFORMATION);
        return EndDialog(IDOK);
    }
    SetDlgItemText(IDC_PASSWORD, {});
    Refuse(IDC_PASSWORD, GetMgrNyT2().GetLastErrorText());
    if (!m_password.empty())
        EndDialog(IDCANCEL);
}

void CIDMiniDlg::Refuse(int field, cstr reason)
{
    SetDlgItemText(IDC_STATUS, reason);
    ShowMessageBox(this, reason);
    GotoDlgCtrl(GetDlgItem(field));
}

void CIDMiniDlg::SetBusy(bool isBusy)
{
    m_isBusy = isBusy;
    SetDlgItemText(IDC_STATUS, isBusy ? LoadString(IDS_LOGGING_IN) : CString());
    SetDlgItemText(IDCANCEL, LoadString(isBusy ? IDS_CANCEL : IDS_CLOSE));
    EnableDlgItem(IDOK, !isBusy);
}
