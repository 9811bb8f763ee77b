/*
 * Logs a further account in to a trade service that is already running. The shared OnOK reads the
 * two fields, has the derived dialog turn them into login data with MakeLogin, and sends these
 * with ReloginService. Success leads through OnAccepted to the end of the dialog; a failure shows
 * the error text and leaves it open. One derived dialog builds the login from kind, branch and
 * number, the other from an ID and a password it can store.
 */
#include "trade/accounts/OtherAccountDlgs.h"

#include "modules/common/Messages.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_ACCOUNT_LOGIN = 25161, IDD_FUTURES_LOGIN = 11068;
constexpr int IDC_KIND = 26139, IDC_BRANCH = 26140, IDC_REMEMBER = 1216;

constexpr UINT IDS_DUPLICATE = 37050;       // 帳號重複登入
constexpr UINT IDS_NO_BRANCH = 37092;       // 分公司代碼錯誤
constexpr UINT IDS_SECURITIES = 37497;      // 證券
constexpr UINT IDS_FUTURES = 37498;         // 期權
constexpr UINT IDS_ENTER_PASSWORD = 59388;  // 請輸入密碼
constexpr UINT IDS_ENTER_ACCOUNT = 59394;   // 請輸入帳號

constexpr int ACCOUNT_DIGITS = 7;

}  // namespace

COtherAccountDlg::COtherAccountDlg(UINT templateId, CWnd* owner, int service)
    : CDialog(templateId, owner)
    , m_service(service)
{
}

void COtherAccountDlg::OnOK()
{
    // A disabled OK button marks a login under way. Without this test, a second OnOK during
    // ReloginService would send the login again.
    if (!GetDlgItem(IDOK)->IsWindowEnabled())
        return;
    const CString account = Trimmed(GetDlgItemText(IDC_ACCOUNT)), password = Trimmed(GetDlgItemText(IDC_PASSWORD));
    if (account.empty() || password.empty()) {
        ShowMessageBoxById(this, account.empty() ? IDS_ENTER_ACCOUNT : IDS_ENTER_PASSWORD);
        return GotoDlgCtrl(GetDlgItem(account.empty() ? IDC_ACCOUNT : IDC_PASSWORD));
    }
    const std::optional<NyTP_LOGIN_INFO> login = MakeLogin(account, password);
    if (!login)
        return;
    EnableDlgItem(IDOK, false);
    const bool isIn = GetMgrNyT2().ReloginService(m_service, *login);
    EnableDlgItem(IDOK, true);
    if (isIn) {
        // Runs before EndDialog, because an override may still read the controls, as
        // CLoginfutureDlg does with its check box.
        OnAccepted(password);
        return EndDialog(IDOK);
    }
    ShowMessageBox(this, GetMgrNyT2().GetLastErrorText());
    GotoDlgCtrl(GetDlgItem(IDC_PASSWORD));
}

void COtherAccountDlg::OnCancel()
{
    // A login may still be waiting in OnOK, so the request is given up before the dialog closes.
    GetMgrNyT2().AbortRequest();
    CDialog::OnCancel();
}

const MessageMap DUZReLoginDlg::s_messages{&CDialog::s_messages,
                                           {{ControlEvent{CBN_SELCHANGE, IDC_KIND}, &DUZReLoginDlg::FillBranches}}};

DUZReLoginDlg::DUZReLoginDlg(CWnd* owner, int service)
    : COtherAccountDlg(IDD_ACCOUNT_LOGIN, owner, service)
    , m_branches(GetMgrNyT2().GetTSObject(service)->GetConfig().branches)
{
}

// Makes a login by branch and account number. For the next start, the program still remembers the login data of the
// main account.
std::optional<NyTP_LOGIN_INFO> DUZReLoginDlg::MakeLogin(cstr account, cstr password)
{
    // Pads with zeros on the left: 12345 becomes 0012345. A longer number is not cut. The field
    // then shows the number that is really sent.
    const CString number = fmt::format("{:0>{}}", account.c_str(), ACCOUNT_DIGITS);
    SetDlgItemText(IDC_ACCOUNT, number);
    if (m_branch.GetCurSel() < 0) {
        ShowMessageBoxById(this, IDS_NO_BRANCH);
        return std::nullopt;
    }
    // The list holds only the branches of the chosen kind, so its positions differ from those in
    // m_branches. The item data carry the real index.
    cstr branch = m_branches[m_branch.GetItemData(m_branch.GetCurSel())].code;
    // Known accounts are compared in the form branch-number, while the login below joins both
    // without the hyphen.
    if (std::ranges::count(GetMgrNyT2().GetTSObject(m_service)->GetAccounts(), branch + "-" + number,
                           &AccInfo::accountId)) {
        ShowMessageBoxById(this, IDS_DUPLICATE);
        return std::nullopt;
    }
    return NyTP_LOGIN_INFO{branch + number, password, branch,
                           IsFuturesChosen() ? LoginKind::FuturesAccount : LoginKind::Account};
}

BOOL DUZReLoginDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_kind.SubclassDlgItem(IDC_KIND, this);
    m_branch.SubclassDlgItem(IDC_BRANCH, this);
    m_kind.AddString(LoadString(IDS_SECURITIES));
    m_kind.AddString(LoadString(IDS_FUTURES));
    // The bool serves as the list index: false selects 0, securities, and true selects 1, futures.
    // IsFuturesChosen depends on the same order of the two AddString calls.
    m_kind.SetCurSel(GetUserProfile().TradeLogin.Method == CTradeLoginProfile::ByFuturesAccount);
    FillBranches();
    return TRUE;
}

void DUZReLoginDlg::FillBranches()
{
    m_branch.ResetContent();
    for (std::size_t index = 0; index < m_branches.size(); ++index) {
        const auto& [code, name, accountKind] = m_branches[index];
        if (!code.empty() && accountKind == (IsFuturesChosen() ? AccountKind::Futures : AccountKind::Securities))
            m_branch.AddString(name + "-" + code, index);
    }
    // If no branch fits the kind, nothing can be selected, and MakeLogin then reports the branch
    // as wrong.
    m_branch.SetCurSel(0);
}

CLoginfutureDlg::CLoginfutureDlg(CWnd* owner, int service)
    : COtherAccountDlg(IDD_FUTURES_LOGIN, owner, service)
{
}

std::optional<NyTP_LOGIN_INFO> CLoginfutureDlg::MakeLogin(cstr account, cstr password)
{
    return NyTP_LOGIN_INFO{account, password, {}, LoginKind::FuturesPassword};
}

void CLoginfutureDlg::OnAccepted(cstr password)
{
    CTradeLoginProfile& saved = GetUserProfile().TradeLogin;
    saved.KeepFutOptPass = IsDlgButtonChecked(IDC_REMEMBER);
    // Logging in with the box cleared also wipes a password stored earlier.
    saved.FutOptPass = saved.KeepFutOptPass ? password : CString();
    saved.Save();
}

BOOL CLoginfutureDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    const CTradeLoginProfile& saved = GetUserProfile().TradeLogin;
    SetDlgItemText(IDC_ACCOUNT, GetMgrNyT2().GetServiceUID(m_service));
    SetDlgItemText(IDC_PASSWORD, saved.FutOptPass);
    CheckDlgButton(IDC_REMEMBER, saved.KeepFutOptPass);
    return TRUE;
}
