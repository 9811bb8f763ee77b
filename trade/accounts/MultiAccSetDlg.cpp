#include "trade/accounts/MultiAccSetDlg.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/MgrNyT2.h"
#include "trade/accounts/BrokerPages.h"
#include "trade/accounts/CertificateDlg.h"

namespace {

constexpr UINT IDD_ADD_LOGIN_ID = 26040;
constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_ADD = 1101, IDC_REMOVE = 1102, IDC_TABLE = 665;

constexpr UINT IDS_CANCEL = 47791;           // 取消
constexpr UINT IDS_REMOVED = 47799;          // 已移除帳號 %s
constexpr UINT IDS_ADD = 47800;              // 新增
constexpr UINT IDS_ADDED = 47817;            // 已加入帳號 %s
constexpr UINT IDS_IS_LISTED = 47818;        // 帳號 %s 已經存在
constexpr UINT IDS_CHANGE_PASSWORD = 51289;  // 請更改密碼後重新加入
constexpr UINT IDS_ENTER_PASSWORD = 59388;   // 請輸入密碼
constexpr UINT IDS_ENTER_ACCOUNT = 59394;    // 請輸入帳號
constexpr UINT IDS_ID = 63670, IDS_NAME = 63671;
constexpr UINT IDS_SETTINGS = 63673;    // 設定
constexpr UINT IDS_TICK_FIRST = 63674;  // 請先勾選要移除的帳號

constexpr const char* PASSWORD_TOO_OLD = "SP000103";  // error code of the broker: the password is too old

enum ColumnIndex { CheckColumn = 0, SettingsColumn = 3 };

const CTradeSvcAccount& Users()
{
    return *CTradeSvcAccountVector::FindActiveService();
}

}  // namespace

const MessageMap CMultiAccSetDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_ADD}, &CMultiAccSetDlg::OnAddAccount},
        {Command{IDC_REMOVE}, &CMultiAccSetDlg::OnDeleteAccount},
        {Notification{XTP_NM_REPORT_HYPERLINK, IDC_TABLE}, &CMultiAccSetDlg::OnSettingsLink},
    }};

CMultiAccSetDlg::CMultiAccSetDlg(CWnd* owner)
    : CDialog(IDD_ADD_LOGIN_ID, owner)
{
}

BOOL CMultiAccSetDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_table.Create(*this, IDC_TABLE, {{0, 36}, {IDS_ID, 110}, {IDS_NAME, 110}, {0, 46}});
    FillList();
    return TRUE;
}

// OK also adds the account that was typed last. The dialog stays open when that account is refused.
void CMultiAccSetDlg::OnOK()
{
    const HWND self = m_hWnd;
    const CString uid = ToUpper(Trimmed(GetDlgItemText(IDC_ID)));
    const bool isTyped = !uid.empty() || !GetDlgItemText(IDC_PASSWORD).empty();
    if (isTyped)
        OnAddAccount();
    if (IsWindow(self) && (!isTyped || GetAccountMgr().FindUIDItem(uid)))
        CDialog::OnOK();
}

// Cancelling only closes the dialog: accounts that were added or removed stay so.
void CMultiAccSetDlg::OnCancel()
{
    if (m_isBusy)
        GetMgrNyT2().AbortRequest();
    else
        CDialog::OnCancel();
}

void CMultiAccSetDlg::OnAddAccount()
{
    if (m_isBusy)
        return GetMgrNyT2().AbortRequest();
    const CString uid = ToUpper(Trimmed(GetDlgItemText(IDC_ID))), password = Trimmed(GetDlgItemText(IDC_PASSWORD));
    if (uid.empty() || password.empty()) {
        Tell(LoadString(uid.empty() ? IDS_ENTER_ACCOUNT : IDS_ENTER_PASSWORD));
        return GotoDlgCtrl(GetDlgItem(uid.empty() ? IDC_ID : IDC_PASSWORD));
    }
    if (GetAccountMgr().FindUIDItem(uid))
        Tell(Format(LoadString(IDS_IS_LISTED), uid));
    else
        Add(uid, password);
    SetDlgItemText(IDC_ID, {});
    SetDlgItemText(IDC_PASSWORD, {});
    GotoDlgCtrl(GetDlgItem(IDC_ID));
}

void CMultiAccSetDlg::OnDeleteAccount()
{
    std::vector<CString> ticked;
    for (int row = 0; row < std::ssize(m_uids); ++row) {
        if (m_table.IsChecked(row, CheckColumn))
            ticked.push_back(m_uids[row]);
    }
    if (ticked.empty())
        return Tell(LoadString(IDS_TICK_FIRST));
    for (cstr uid : ticked)
        m_hasChanged |= GetAccountMgr().DelUIDItem(uid);
    FillList();
    Tell(Format(LoadString(IDS_REMOVED), Join(ticked, " ")), MB_ICONINFORMATION);
}

void CMultiAccSetDlg::OnSettingsLink(NMHDR* notice, LRESULT*)
{
    const CUserAcc* const user = Users().FindUserAcc(m_uids[CAccountTable::RowOf(notice)]);
    if (user && !user->certificates.empty() && !m_isBusy)
        CCertificateDlg(this, user->certificates.front()).DoModal();
}

void CMultiAccSetDlg::Add(cstr uid, cstr password)
{
    SetBusy(true);
    const bool isRight = GetMgrNyT2().HandleConnUID(Users().GetTSID(), uid, password, CMgrNyT2::Join::OnlyCheck);
    SetBusy(false);
    if (isRight) {
        GetAccountMgr().AddUIDItem(uid, password);
        m_hasChanged = true;
        FillList();
        return Tell(Format(LoadString(IDS_ADDED), uid), MB_ICONINFORMATION);
    }
    const CString reason = GetMgrNyT2().GetLastErrorText();
    const bool isTooOld = reason.Contains(PASSWORD_TOO_OLD);
    Tell(isTooOld ? CString(reason + "\n" + LoadString(IDS_CHANGE_PASSWORD)) : reason);
    if (isTooOld)
        OpenBrokerPage(BrokerPage::Password, {.accountId = uid, .uid = uid});
}

void CMultiAccSetDlg::Tell(cstr text, UINT icon)
{
    TradeLog().Info("Multi Account - CMultiAccSetDlg: {}", text);
    ShowMessageBox(this, text, icon);
}

void CMultiAccSetDlg::FillList()
{
    m_table.ResetContent();
    m_uids.clear();
    for (const CUIDItem& item : GetAccountMgr().GetUIDItems()) {
        if (!item.IsInUse())
            continue;
        const CUserAcc* const user = Users().FindUserAcc(item.uid);
        CXTPReportRecord& row = m_table.AddRow({"", item.uid, user ? NameOfUser(user->displayUid) : "", ""});
        if (!EqualsNoCase(item.uid, Users().GetMainUID()))
            CAccountTable::MakeCheckBox(row, CheckColumn, false);
        if (user && !user->certificates.empty())
            CAccountTable::MakeLink(row, SettingsColumn, LoadString(IDS_SETTINGS));
        m_uids.push_back(item.uid);
    }
    m_table.Populate();
    SetBusy(false);
}

void CMultiAccSetDlg::SetBusy(bool isBusy)
{
    m_isBusy = isBusy;
    SetDlgItemText(IDC_ADD, LoadString(isBusy ? IDS_CANCEL : IDS_ADD));
    EnableDlgItem(IDOK, !isBusy);
    EnableDlgItem(IDC_REMOVE, !isBusy && m_uids.size() > 1);
}
