/*
 * Lets a dialog edit the followed accounts, each of which enters the list from the input fields
 * only after the order router has checked it. Show must run first, since it creates the hidden
 * window that receives the router's answer. OnAdd starts a check and keeps its handle in m_check;
 * OnCheckResult reads the answer, ends the check and posts the outcome, which either lists the
 * account or tells the user why not. While m_check is not 0, adding and deleting are off. The list
 * control itself holds the accounts until Read copies them into a ReportChoice.
 */
#include "news/reports/ReportChoiceControls.h"

#include "app/StockMgrUtil.h"
#include "modules/common/Messages.h"
#include "modules/login/Login.h"
#include "modules/router/Router.h"
#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "services/Session.h"

namespace {

constexpr UINT IDS_NOT_LOGGED_IN = 57602;  // 目前尚未登入，此功能無法使用
constexpr UINT IDS_NOT_ALLOWED = 57603;    // 目前的帳號無法使用這個功能
constexpr UINT IDS_ENTER_ACCOUNT = 57605;  // 請輸入帳號
constexpr UINT IDS_OTHER_ERROR = 57606;    // 其他未知錯誤
constexpr UINT IDS_LISTED = 50274;         // 帳號 重覆輸入
constexpr UINT IDS_NO_SERVER = 50276;      // 無法連接伺服器
constexpr UINT IDC_SECURITIES = 1216, IDC_DERIVATIVES = 1217, IDC_ACCOUNT = 1121, IDC_PASSWORD = 1122;
constexpr UINT IDC_ADD = 1101, IDC_DELETE = 1102, IDC_ACCOUNTS = 26089;
constexpr int ACCOUNT_LENGTH = 7, PASSWORD_LENGTH = 10;

// Statuses without a text of their own get the general message, among them the Unknown that
// OnCheckResult sets when the answer itself has failed.
UINT RefusalOf(int status)
{
    switch (status) {
    case TORStatus::UnknownAccount: return 50300;    // 此帳號不存在
    case TORStatus::WrongPassword: return 50301;     // 密碼輸入錯誤
    case TORStatus::NoRight: return 50302;           // 沒有權限查詢此帳號的資料
    case TORStatus::Locked: return 57604;            // 帳號目前已被鎖定,無法查詢
    case TORStatus::NoRightToAccount: return 50303;  // 無查詢此帳號的權限
    default: return IDS_OTHER_ERROR;
    }
}

}  // namespace

bool CheckOrderRouter(CWnd* owner)
{
    if (VELSIsLogin() && IsOrderRouterAvailable())
        return true;
    // The login is asked again to choose the text: a user who is logged in but has no router is
    // told that his account may not use the function.
    ShowMessageBoxById(owner, VELSIsLogin() ? IDS_NOT_ALLOWED : IDS_NOT_LOGGED_IN);
    return false;
}

const MessageMap CReportChoiceControls::s_messages{
    &CWnd::s_messages,
    {
        {WM_DESTROY, &CReportChoiceControls::OnDestroy},
        {Command{IDC_ADD}, &CReportChoiceControls::OnAdd},
        {Command{IDC_DELETE}, &CReportChoiceControls::OnDelete},
        {WM_ROUTER_EVENT, &CReportChoiceControls::OnCheckResult},
        {Notification{LVN_ITEMCHANGED, IDC_ACCOUNTS}, &CReportChoiceControls::UpdateButtons},
    }};

void CReportChoiceControls::Show(const ReportChoice& choice)
{
    // Only the first call creates the window and sets up the fields; later calls just refill them.
    // If the creation fails, m_hWnd stays null and the next call tries again.
    if (!m_hWnd && CreateMessageWindow(&m_dialog)) {
        GetStockMgr()->AddNotifyWnd(m_hWnd);
        m_dialog.GetDlgItemAs<CEdit>(IDC_ACCOUNT)->SetLimitText(ACCOUNT_LENGTH);
        m_dialog.GetDlgItemAs<CEdit>(IDC_PASSWORD)->SetLimitText(PASSWORD_LENGTH);
        GetList().SetView(LVS_LIST);
    }
    const std::vector<int> types = choice.GetDisTypes();
    // GetDisTypes returns both types when none is chosen, so a new choice shows both boxes
    // checked.
    m_dialog.CheckDlgButton(IDC_SECURITIES, std::ranges::count(types, ReportChoice::Securities) > 0);
    m_dialog.CheckDlgButton(IDC_DERIVATIVES, std::ranges::count(types, ReportChoice::Derivatives) > 0);
    GetList().DeleteAllItems();
    for (cstr account : choice.GetAccounts()) {
        // An account that the login does not allow is left out here, so a later Read while logged
        // in drops it from the choice, too.
        if (IsSalesAuthorized(account))
            GetList().InsertItem(GetList().GetItemCount(), account);
    }
    UpdateButtons();
}

// Reads the report types and accounts into `choice`. Without a login the list of accounts is empty, and the accounts in
// `choice` are kept.
void CReportChoiceControls::Read(ReportChoice& choice) const
{
    // If neither box is checked the vector stays empty, which GetDisTypes takes as both types.
    choice.m_disTypes.clear();
    if (m_dialog.IsDlgButtonChecked(IDC_SECURITIES))
        choice.m_disTypes.push_back(ReportChoice::Securities);
    if (m_dialog.IsDlgButtonChecked(IDC_DERIVATIVES))
        choice.m_disTypes.push_back(ReportChoice::Derivatives);
    if (VELSIsLogin())
        choice.SetAccounts(GetListedAccounts());
}

// Returns true when the key has been used up. Escape is taken only while a check is under way,
// which it ends; at other times it is left to the caller.
bool CReportChoiceControls::TakeKey(const MSG& message)
{
    const auto isKey = [&](UINT kind, UINT key) { return message.message == kind && message.wParam == key; };
    const bool isInAccount =
        GetFocus() == m_dialog.GetDlgItem(IDC_ACCOUNT) && !m_dialog.GetDlgItemText(IDC_ACCOUNT).empty();
    // Alt with a letter arrives as WM_SYSKEYDOWN. From a filled account field, Return or Alt+A
    // first leads to the password field if that is empty, and otherwise starts the check. In an
    // empty account field these keys are not taken.
    const bool asksToAdd = isKey(WM_KEYDOWN, VK_RETURN) || isKey(WM_SYSKEYDOWN, 'A');
    if (asksToAdd && isInAccount && m_dialog.GetDlgItemText(IDC_PASSWORD).empty())
        m_dialog.GotoDlgCtrl(m_dialog.GetDlgItem(IDC_PASSWORD));
    else if (asksToAdd && (isInAccount || GetFocus() == m_dialog.GetDlgItem(IDC_PASSWORD)))
        OnAdd();
    else if (isKey(WM_SYSKEYDOWN, 'D'))
        OnDelete();
    else if (isKey(WM_KEYDOWN, VK_ESCAPE) && m_check != 0)
        EndCheck();
    else
        return false;
    return true;
}

void CReportChoiceControls::OnDestroy()
{
    // m_check is cleared before the release, so that an answer that still comes in no longer
    // matches in OnCheckResult.
    TORRelease(std::exchange(m_check, 0));
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CWnd::OnDestroy();
}

void CReportChoiceControls::OnAdd()
{
    // Only one check can run at a time, because m_check and m_checkedAccount have room for just
    // one.
    if (m_check != 0 || !CheckOrderRouter(&m_dialog))
        return;
    m_checkedAccount = Trimmed(m_dialog.GetDlgItemText(IDC_ACCOUNT));
    // Pads a number with zeros to the seven digits that the list uses: 12345 becomes 0012345. Text
    // that is no positive number stays as typed and is left to the router to judge.
    if (const int number = ParseNumber<int>(m_checkedAccount).value_or(0); number > 0)
        m_checkedAccount = fmt::format("{:0{}}", number, ACCOUNT_LENGTH);
    m_dialog.SetDlgItemText(IDC_ACCOUNT, m_checkedAccount);
    if (m_checkedAccount.empty())
        return void(ShowMessageBoxById(&m_dialog, IDS_ENTER_ACCOUNT));
    // The answer comes later as WM_ROUTER_EVENT with this handle. 0 means that no check has begun;
    // then the buttons stay on and the user is told.
    m_check = TORVerify({m_checkedAccount, GetLoginUser(), m_dialog.GetDlgItemText(IDC_PASSWORD)});
    UpdateButtons();
    if (m_check == 0)
        ShowMessageBoxById(&m_dialog, IDS_NO_SERVER);
}

void CReportChoiceControls::OnDelete()
{
    CListCtrl& list = GetList();
    // Without a selection this is -1, for which DeleteItem fails, and the method ends below. The
    // test of m_check comes first there, so nothing is deleted during a check.
    const int selected = list.GetNextItem(-1, LVNI_SELECTED);
    if (m_check != 0 || !list.DeleteItem(selected))
        return;
    list.SetFocus();
    // Selects the row that has moved into the gap, or the last one. If row 2 of three is deleted,
    // two are left, and min(2, 1) selects row 1.
    if (list.GetItemCount() > 0)
        list.SelectItem(std::min(selected, list.GetItemCount() - 1));
    UpdateButtons();
}

// OnCheckResult gets the order router's answer about an account. The user is told a little later, because a message box
// opened here would hold up the event for all other windows.
void CReportChoiceControls::OnCheckResult(WPARAM result, LPARAM handle)
{
    // The event reaches other windows as well, so only the handle of the own check counts. The
    // test for 0 keeps out an event with handle 0 while no check is running.
    if (handle != m_check || m_check == 0)
        return;
    // The status must be read before EndCheck, which releases the handle.
    int status = result == 0 ? TORGetInterfaceVerify(handle) : TORStatus::Unknown;
    // The login does not allow this account, so its reports would not be shown.
    if (status == TORStatus::Good && !IsSalesAuthorized(m_checkedAccount))
        status = TORStatus::NoRightToAccount;
    EndCheck();
    PostCall(m_hWnd, [this, status] {
        if (status == TORStatus::Good)
            AddCheckedAccount();
        else
            ShowMessageBoxById(&m_dialog, RefusalOf(status));
    });
}

// Runs after each change of m_check and, through LVN_ITEMCHANGED, whenever the selection changes,
// so Delete is on only while there is something to delete.
void CReportChoiceControls::UpdateButtons()
{
    m_dialog.EnableDlgItem(IDC_ADD, m_check == 0);
    m_dialog.EnableDlgItem(IDC_DELETE, m_check == 0 && GetList().GetSelectedCount() > 0);
}

void CReportChoiceControls::AddCheckedAccount()
{
    // Both sides are padded to seven digits, so a plain comparison finds duplicates. In that case
    // the fields keep their contents for the user to correct.
    if (std::ranges::count(GetListedAccounts(), m_checkedAccount) > 0)
        return void(ShowMessageBoxById(&m_dialog, IDS_LISTED));
    GetList().InsertItem(GetList().GetItemCount(), m_checkedAccount);
    m_dialog.SetDlgItemText(IDC_ACCOUNT, "");
    m_dialog.SetDlgItemText(IDC_PASSWORD, "");
}

void CReportChoiceControls::EndCheck()
{
    TORRelease(std::exchange(m_check, 0));
    UpdateButtons();
    // After an answer or Escape the user goes on in the account field, to correct it or to enter
    // the next one.
    m_dialog.GotoDlgCtrl(m_dialog.GetDlgItem(IDC_ACCOUNT));
}

std::vector<CString> CReportChoiceControls::GetListedAccounts() const
{
    std::vector<CString> accounts;
    for (int index = 0; index < GetList().GetItemCount(); ++index)
        accounts.push_back(GetList().GetItemText(index));
    return accounts;
}

// The dialog's controls must exist by the time this is called, as the pointer is dereferenced at
// once.
CListCtrl& CReportChoiceControls::GetList() const
{
    return *m_dialog.GetDlgItemAs<CListCtrl>(IDC_ACCOUNTS);
}
