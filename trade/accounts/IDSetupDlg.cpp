#include "trade/accounts/IDSetupDlg.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/MgrNyT2.h"
#include "trade/accounts/IDMiniDlg.h"
#include "trade/mit/TaskMgr.h"

namespace {

constexpr UINT IDD_LOGIN_IDS = 218;
constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_ACTIVE = 1151, IDC_LIST = 26089;
constexpr int IDC_LOGIN_NEW = 1101, IDC_CLOSE = 1102, IDC_UP = 1103, IDC_DOWN = 1104;
constexpr int IDC_DELETE = 1105, IDC_LOGIN = 1106, IDC_LOGOUT = 1107;

constexpr UINT IDS_IS_LOGGED_IN = 20542;  // 此帳號已經登入
constexpr UINT IDS_LINE_IN = 20543;       // %s (已登入)
constexpr UINT IDS_LINE_OUT = 20544;      // %s (未登入)
constexpr UINT IDS_ASK_LOGOUT = 20545;    // 登出後,將切換至%s\n請問是否要登出這個帳號
constexpr UINT IDS_ASK_DELETE_LIVE = 20546;  // 選定的帳號目前已登入,刪除這個帳號會同時登出,請問是否要繼續?
constexpr UINT IDS_ASK_DELETE = 20547;      // 請問是否要刪除這個帳號
constexpr UINT IDS_LOGOUT_FAILED = 20548;   // 登出失敗
constexpr UINT IDS_CONFIRM_LOGOUT = 37024;  // 確定登出?
constexpr UINT IDS_ENTER_ID = 59387;        // 請輸入身分證號
constexpr UINT IDS_ENTER_PASSWORD = 59388;  // 請輸入密碼

}  // namespace

const MessageMap CIDSetupDlg::s_messages{&CDialog::s_messages,
                                         {
                                             {Command{IDC_LOGIN_NEW}, &CIDSetupDlg::OnOK},
                                             {Command{IDC_CLOSE}, &CIDSetupDlg::OnCancel},
                                             {Command{IDC_LOGIN}, &CIDSetupDlg::OnLoginID},
                                             {Command{IDC_LOGOUT}, &CIDSetupDlg::OnLogoutID},
                                             {Command{IDC_DELETE}, &CIDSetupDlg::OnDeleteID},
                                             {Command{IDC_UP, IDC_DOWN}, &CIDSetupDlg::OnMove},
                                             {ControlEvent{LBN_SELCHANGE, IDC_LIST}, &CIDSetupDlg::UpdateButtons},
                                         }};

CIDSetupDlg::CIDSetupDlg(CWnd* owner, CTradeSvcAccount& users, std::function<void(cstr)> switchActiveUid)
    : CDialog(IDD_LOGIN_IDS, owner)
    , m_users(users)
    , m_switchActiveUid(std::move(switchActiveUid))
{
}

BOOL CIDSetupDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_list.SubclassDlgItem(IDC_LIST, this);
    RefreshList({});
    return TRUE;
}

void CIDSetupDlg::OnOK()
{
    const CString uid = ToUpper(Trimmed(GetDlgItemText(IDC_ID))), password = Trimmed(GetDlgItemText(IDC_PASSWORD));
    const UINT problem = uid.empty()                   ? IDS_ENTER_ID
                         : password.empty()            ? IDS_ENTER_PASSWORD
                         : m_users.IsUserLoggedIn(uid) ? IDS_IS_LOGGED_IN
                                                       : 0;
    if (problem) {
        ShowMessageBoxById(this, problem);
    } else if (CIDMiniDlg(this, m_users.GetTSID(), uid, password).DoModal() == IDOK) {
        SetDlgItemText(IDC_ID, {});
        SetDlgItemText(IDC_PASSWORD, {});
        m_switchActiveUid(uid);
        return RefreshList(uid);
    }
    GotoDlgCtrl(GetDlgItem(problem == IDS_ENTER_PASSWORD ? IDC_PASSWORD : IDC_ID));
}

void CIDSetupDlg::OnLoginID()
{
    const CString uid = ChosenUid();
    if (CIDMiniDlg(this, m_users.GetTSID(), uid).DoModal() == IDOK)
        m_switchActiveUid(uid);
    RefreshList(uid);
}

void CIDSetupDlg::OnLogoutID()
{
    const CString uid = ChosenUid();
    if (AskUser(this, Format(LoadString(IDS_ASK_LOGOUT), m_users.GetMainUID())) && LogOut(uid))
        RefreshList(uid);
}

void CIDSetupDlg::OnDeleteID()
{
    const CString uid = ChosenUid(), above = UidAt(m_list.GetCurSel() - 1);
    const bool isIn = m_users.IsUserLoggedIn(uid);
    if (!AskUser(this, LoadString(isIn ? IDS_ASK_DELETE_LIVE : IDS_ASK_DELETE) + "\n\n" + uid)
        || (isIn && !LogOut(uid)))
        return;
    m_users.RemoveUserAcc(uid);
    RefreshList(above);
}

void CIDSetupDlg::OnMove(UINT button)
{
    const CString uid = ChosenUid();
    if (m_users.SwapUserAcc(uid, UidAt(m_list.GetCurSel() + (button == IDC_UP ? -1 : 1))))
        RefreshList(uid);
}

void CIDSetupDlg::UpdateButtons()
{
    const int chosen = m_list.GetCurSel();
    const bool isIn = m_users.IsUserLoggedIn(ChosenUid());
    EnableDlgItem(IDC_LIST, !m_uids.empty());
    EnableDlgItem(IDC_LOGIN, chosen >= 0 && !isIn);
    EnableDlgItem(IDC_LOGOUT, isIn);
    EnableDlgItem(IDC_DELETE, chosen >= 0);
    EnableDlgItem(IDC_UP, chosen > 0);
    EnableDlgItem(IDC_DOWN, chosen >= 0 && chosen + 1 < m_list.GetCount());
}

// Logs an ID out; false: it stays logged in. If it is the active ID, the main ID becomes active first, so that the
// trade windows are never without accounts.
bool CIDSetupDlg::LogOut(cstr uid)
{
    if (EqualsNoCase(uid, m_users.GetActiveUID()))
        m_switchActiveUid(m_users.GetMainUID());
    if (EqualsNoCase(uid, m_users.GetActiveUID()))
        return false;  // the user refused the change to the main ID, which would have dropped his touch orders
    const bool isShownToo = std::ranges::count(DealMgr()->GetAccounts(m_users.GetTSID()), uid, &AccInfo::uid) > 0;
    if (isShownToo && AreTouchOrdersWaiting() && !AskToDropTouchOrders(this, LoadString(IDS_CONFIRM_LOGOUT)))
        return false;
    const bool isOut = GetMgrNyT2().HandleDisconnUID(m_users.GetTSID(), uid);
    if (isOut && isShownToo && GetMITHost())
        GetMITHost()->OnUserLeft();
    if (!isOut)
        ShowMessageBoxById(this, IDS_LOGOUT_FAILED);
    return isOut;
}

void CIDSetupDlg::RefreshList(cstr chosenUid)
{
    m_list.ResetContent();
    m_uids.clear();
    for (const CUserAcc& user : m_users.GetUsers()) {
        if (user.uid == m_users.GetMainUID())
            continue;
        const int line =
            m_list.AddString(Format(LoadString(user.isLoggedIn ? IDS_LINE_IN : IDS_LINE_OUT), user.GetDispUID()));
        m_uids.push_back(user.uid);
        if (line == 0 || EqualsNoCase(user.uid, chosenUid))
            m_list.SetCurSel(line);
    }
    const CUserAcc* const active = m_users.FindUserAcc(m_users.GetActiveUID());
    SetDlgItemText(IDC_ACTIVE, active ? active->GetDispUID() : CString());
    UpdateButtons();
    GotoDlgCtrl(GetDlgItem(chosenUid.empty() || m_uids.empty() ? IDC_ID : IDC_LIST));
    m_users.SaveUIDFile();
}
