/*
 * Handles what happens to a trade session once it exists: the steps after a login, switching
 * between IDs, adding accounts, and the menu entries for these. The handlers look up the active
 * service anew and check that it is logged in, because a dialog can outlast the session. A login
 * and a switch of the ID both fetch the trade data through FetchTradeData and then set up the
 * certificate. A password that has to be changed at the first login can end in a logout.
 */
#include "trade/accounts/TradeSessionUI.h"

#include "app/FrameMgrInterface.h"
#include "app/UrlMacros.h"
#include "app/commands/ManagerCommands.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/core/ScopeExit.h"
#include "platform/menus/Menu.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/MgrNyT2.h"
#include "services/trade/TradeSvcVelc2.h"
#include "trade/accounts/IDMiniDlg.h"
#include "trade/accounts/IDSetupDlg.h"
#include "trade/accounts/LoginAlertDlg.h"
#include "trade/accounts/LoginIDUpdateDlg.h"
#include "trade/accounts/MultiAccount.h"
#include "trade/accounts/OtherAccountDlgs.h"
#include "trade/accounts/PswDlg.h"
#include "trade/frame/BrokerMessages.h"
#include "trade/mit/TaskMgr.h"
#include "ui/html/Browser.h"

using namespace ManagerCommand;

namespace {

constexpr UINT IDS_ORDERS_UNDER_WAY = 20559;  // 委託傳送中，請於完成後再切換身分證號。
constexpr UINT IDS_CONFIRM_SWITCH = 22606;    // 確定切換身分證號?
constexpr UINT IDS_LOGGED_OUT = 37374;        // 已登出
constexpr UINT IDS_LOGGED_IN = 37376;         // 已登入
constexpr UINT IDS_FIRST_LOGIN_IDS = 47776;  // 以上帳號為首登帳號，請先使用該帳號登入系統更改密碼後再行加入多帳號。...

constexpr UINT IDS_ANNOUNCEMENT = 5080;   // 公告事項
constexpr UINT IDS_CLOSE_WINDOW = 47355;  // 關閉視窗

constexpr int FUTURES_PASSWORD_MESSAGE = 10010, TRADE_MESSAGE = 10018;

int ActiveService()
{
    return GetMgrNyT2().FindTradeServiceIndex(DealMgr()->GetActServiceTSID());
}

bool IsIn(int service)
{
    return GetMgrNyT2().TradeConnState(service) == ConnState::In;
}

// The service must have a user list, since the result is dereferenced unchecked. Callers test IsIn
// first, or have already found a user of the active service.
CTradeSvcAccount& UsersOf(int service)
{
    return *CTradeSvcAccountVector::FindService(GetMgrNyT2().GetTradeServiceId(service));
}

bool AllowsSeveralIds()
{
    return IsIn(ActiveService()) && UsersOf(ActiveService()).GetMultiUID() != 0;
}

// Maps a menu command to a user by position: FirstLoginId + 2 is the third user. Null means there
// is no such user, which also ends the loop in AdjustMenu. The pointer leads into the live list,
// so don't keep it while users may be removed.
const CUserAcc* UserOfCommand(UINT command)
{
    const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindActiveService();
    const std::size_t index = command - FirstLoginId;
    return users && index < users->GetUsers().size() ? &users->GetUsers()[index] : nullptr;
}

bool MustChangePassword(const CUserAcc& user)
{
    return std::ranges::any_of(user.accounts, &AccInfo::mustChangePassword);
}

// Without a message from the broker the URL is empty, and OnUpdateFuturesPasswordPage disables the
// command.
CString FuturesPasswordUrl()
{
    return DealMgr()->GetHtmlTextMessage({}, FUTURES_PASSWORD_MESSAGE).value_or(BrokerMessage()).url;
}

}  // namespace

// ReLoginOtherAccount and LoginFuturesAccount are given as ranges of one command, since their
// common handler needs the command ID to tell them apart.
const MessageMap CTradeSessionUI::s_messages{
    &CWnd::s_messages,
    {
        {Command{IdSetup}, &CTradeSessionUI::OnIdSetup},
        {Command{MultiAccount}, &CTradeSessionUI::OnMultiAccount},
        {Command{ReLoginOtherAccount, ReLoginOtherAccount}, &CTradeSessionUI::OnOtherAccount},
        {Command{LoginFuturesAccount, LoginFuturesAccount}, &CTradeSessionUI::OnOtherAccount},
        {Command{FuturesPasswordPage}, &CTradeSessionUI::OnFuturesPasswordPage},
        {Command{FirstLoginId, LastLoginId}, &CTradeSessionUI::OnLoginId},
        {UpdateCommand{FirstLoginId, LastLoginId}, &CTradeSessionUI::OnUpdateLoginId},
        {UpdateCommand{IdSetup}, &CTradeSessionUI::OnUpdateIdSetup},
        {UpdateCommand{MultiAccount}, &CTradeSessionUI::OnUpdateNeedsLogin},
        {UpdateCommand{ReLoginOtherAccount}, &CTradeSessionUI::OnUpdateNeedsLogin},
        {UpdateCommand{LoginFuturesAccount}, &CTradeSessionUI::OnUpdateNeedsLogin},
        {UpdateCommand{FuturesPasswordPage}, &CTradeSessionUI::OnUpdateFuturesPasswordPage},
    }};

CTradeSessionUI::CTradeSessionUI(std::function<CWnd*()> dialogOwner)
    : m_dialogOwner(std::move(dialogOwner))
{
    // The window is the target of the calls posted in OnSessionStarted.
    CreateMessageWindow();
}

void CTradeSessionUI::AdjustMenu(CMenu& menu)
{
    for (MenuItem& item : menu.Items()) {
        // Runs for the parent menu: the sub-menu is recognised by its first entry, and the item
        // that opens it is shown or hidden.
        if (item.subMenu && item.subMenu->GetMenuItemID(0) == IdSetupItem)
            item.visible = AllowsSeveralIds();
    }
    if (menu.GetMenuItemID(0) != IdSetupItem)
        return;
    // Here the sub-menu itself is opening. Everything after its first entry is built anew each
    // time, so the list follows logins and logouts.
    menu.Items().erase(menu.Items().begin() + 1, menu.Items().end());
    menu.AppendMenu(MF_SEPARATOR);
    for (UINT id = FirstLoginId; const CUserAcc* user = UserOfCommand(id); ++id) {
        const CString state = LoadString(user->isLoggedIn ? IDS_LOGGED_IN : IDS_LOGGED_OUT);
        menu.AppendMenu(MF_STRING, id, fmt::format("{} ({})", user->GetDispUID(), state));
    }
}

void CTradeSessionUI::OnSessionStarted(int service, bool isRelogin)
{
    // Read at once and carried along, so that the later steps use the answer as it was at the
    // login.
    const bool hasNews = HasLoginNews();
    // RunStepsAfterLogin is posted twice, so that the first pages appear before it waits for answers from the broker.
    PostCall(m_hWnd, [=, this] { PostCall(m_hWnd, [=, this] { RunStepsAfterLogin(service, isRelogin, hasNews); }); });
}

// The uid is taken by value: OnLoginId passes a field of an entry in the user list, and the text
// must last while the dialogs below are open.
void CTradeSessionUI::SwitchActiveUID(cstr tsid, CString uid)
{
    const int service = GetMgrNyT2().FindTradeServiceIndex(tsid);
    // Choosing the ID that is already active ends here, before any question is asked or data are
    // fetched again.
    if (!IsIn(service) || !UsersOf(service).FindUserAcc(uid) || EqualsNoCase(uid, UsersOf(service).GetActiveUID()))
        return;
    // The ID can't be changed while orders are under way: their outcomes would be shown in the other ID's windows.
    if (OrdersUnderWay().IsAnyUnderWay())
        return void(ShowMessageBoxById(Owner(), IDS_ORDERS_UNDER_WAY));
    // An ID that is logged out has to log in first. Cancelling this leaves the active ID as it
    // was.
    if (!UsersOf(service).IsUserLoggedIn(uid) && CIDMiniDlg(Owner(), tsid, uid).DoModal() != IDOK)
        return;
    // Another ID has other accounts, so the present touch orders would be lost: ask first.
    if (CWnd* const modal = CWnd::GetInnermostModal();
        AreTouchOrdersWaiting() && !AskToDropTouchOrders(modal ? modal : Owner(), LoadString(IDS_CONFIRM_SWITCH)))
        return;
    if (!GetMgrNyT2().SwitchActiveUID(GetMgrNyT2().GetTradeServiceId(service), uid))
        return;  // switching fails if the session has ended while the user was being asked
    // Only after the switch has succeeded: pages opened for the former ID are closed, then data
    // and certificate are renewed for the new one.
    ClosePersonalBrowsers();
    FetchTradeData(false);
    m_certificates.SetupCA(service, Owner());
}

void CTradeSessionUI::OnIdSetup()
{
    const int service = ActiveService();
    // The guard is declared in the condition, so it lives until the dialog has closed. Its check
    // runs only if several IDs are allowed.
    if (CSingleDBChecker guard; AllowsSeveralIds() && guard.Check(Owner())) {
        CTradeSvcAccount& users = UsersOf(service);
        // The callback refers to local variables, which is possible because RunModal returns
        // before they go out of scope.
        CIDSetupDlg dialog(Owner(), users, [&](cstr uid) { SwitchActiveUID(users.GetTSID(), uid); });
        GetFrameMgr()->RunModal(dialog);
    }
}

void CTradeSessionUI::OnMultiAccount()
{
    if (CSingleDBChecker guard; IsIn(ActiveService()) && guard.Check(Owner())) {
        CMultiAccount dialog(Owner());
        GetFrameMgr()->RunModal(dialog);
        // The logout waits until the dialog has closed.
        if (dialog.NeedsLogout())
            Logout();
    }
}

void CTradeSessionUI::OnOtherAccount(UINT command)
{
    const int service = ActiveService();
    CSingleDBChecker guard;
    if (!IsIn(service) || !guard.Check(Owner()))
        return;
    const INT_PTR answer = command == LoginFuturesAccount ? CLoginfutureDlg(Owner(), service).DoModal()
                                                          : DUZReLoginDlg(Owner(), service).DoModal();
    // The account just added may itself need a new password, so the check made after a login is
    // repeated. The session may have ended in the meantime.
    if (answer == IDOK && IsIn(service))
        CheckFirstLoginAccounts(service);
}

void CTradeSessionUI::OnFuturesPasswordPage()
{
    OpenBrowser({.request = {ExpandUrlMacros(FuturesPasswordUrl())}, .isPersonal = true});
}

void CTradeSessionUI::OnLoginId(UINT command)
{
    if (const CUserAcc* user = UserOfCommand(command))
        SwitchActiveUID(DealMgr()->GetActServiceTSID(), user->uid);
}

void CTradeSessionUI::OnUpdateLoginId(CCmdUI* item)
{
    const CUserAcc* const user = UserOfCommand(item->m_nID);
    item->Enable(user != nullptr);
    // Without a user the right side is not evaluated, and UsersOf is not called for a service that
    // may have no list.
    item->SetCheck(user && user->uid == UsersOf(ActiveService()).GetActiveUID());
}

void CTradeSessionUI::OnUpdateNeedsLogin(CCmdUI* item)
{
    item->Enable(IsIn(ActiveService()));
}

void CTradeSessionUI::OnUpdateIdSetup(CCmdUI* item)
{
    item->Enable(AllowsSeveralIds());
}

void CTradeSessionUI::OnUpdateFuturesPasswordPage(CCmdUI* item)
{
    item->Enable(!FuturesPasswordUrl().empty());
}

// Runs the steps after a login. Each of them may open a dialog during which the session can end, so the next one checks
// IsIn again.
void CTradeSessionUI::RunStepsAfterLogin(int service, bool isRelogin, bool hasNews)
{
    // Asked once, while the session is known to exist. A test account gets neither the data fetch
    // nor the login alert, but the other steps do run for it.
    const bool isTestAccount = IsIn(service) && GetMgrNyT2().GetTradeService(service)->isTestAccount;
    if (IsIn(service) && !isTestAccount)
        // After a repeated login FetchTradeData opens no dialog, which would take the keyboard from an order being
        // typed.
        FetchTradeData(isRelogin);
    // The steps below may still be running since an earlier login. They then go on for this session, and must not start
    // twice.
    if (m_isAskingAfterLogin)
        return;
    // The flag is set back on leaving the function, by whatever way, so a later login can run the
    // steps again.
    const ScopedValue asking(m_isAskingAfterLogin, true);
    if (hasNews && IsIn(service) && !isTestAccount && DealMgr()->GetTradeSetting()->showsLoginAlert)
        LoginAlertDlg(Owner()).DoModal();
    if (hasNews && IsIn(service))
        m_certificates.SetupCA(service, Owner());
    // Does not depend on hasNews: a password that must be changed is asked for after every login.
    if (IsIn(service))
        CheckFirstLoginAccounts(service);
    if (hasNews && IsIn(service))
        ShowBrokerMessage(Owner(), TRADE_MESSAGE, IDS_ANNOUNCEMENT, CAnnounceDlg::Buttons::Close, IDS_CLOSE_WINDOW);
}

void CTradeSessionUI::FetchTradeData(bool isUnseen)
{
    if (isUnseen)
        CLoginIDUpdateDlg::WorkUnseen();
    else
        CLoginIDUpdateDlg(Owner()).DoModal();
    // The session can end during the fetch, and then no view may be told to query.
    if (!IsIn(ActiveService()))
        return;
    // A static flag, so it holds for all views; it is cleared before they are asked to query.
    CDealMgr::bDelayQuery = false;
    TradeHub()->AskViewsToQuery();
    DealMgr()->GetTradeCenter().SetQueryData(TRUE);
}

// Makes the user change a password that the broker wants changed at the first login. Without a new password he is
// logged out.
void CTradeSessionUI::CheckFirstLoginAccounts(int service)
{
    // Further IDs come first. If one was dropped, the user is logged out at once, and the main
    // ID's password is not asked for in this session.
    if (DropFurtherIdsAtFirstLogin(service))
        return Logout();
    // The main ID must be in the user list, as the result of the search is dereferenced unchecked.
    if (!MustChangePassword(*UsersOf(service).FindUserAcc(UsersOf(service).GetMainUID())))
        return;
    // Cancelling logs the user out. After a successful change, the broker's setting decides
    // whether he is logged out as well.
    if (CPswDlg(Owner(), service, CPswDlg::Occasion::FirstLogin).DoModal() != IDOK
        || DealMgr()->GetTradeDefaultSetting().logsInAfterPasswordChange)
        Logout();
}

bool CTradeSessionUI::DropFurtherIdsAtFirstLogin(int service)
{
    CTradeSvcAccount& users = UsersOf(service);
    // The password of a sub-brokerage account does not keep its user from ordering elsewhere.
    const auto isFirstLogin = [](const AccInfo& account) {
        return account.mustChangePassword && account.kind != AccountKind::SubBrokerage;
    };
    // The IDs are collected first, because RemoveUserAcc changes the list this loop goes through.
    // The copies are also needed for the message after the users are gone.
    std::vector<CString> uids;
    for (const CUserAcc& user : users.GetUsers()) {
        if (user.uid != users.GetMainUID() && std::ranges::any_of(user.accounts, isFirstLogin))
            uids.push_back(user.uid);
    }
    if (uids.empty())
        return false;
    for (cstr uid : uids) {
        // Each ID leaves the stored accounts, the connection and the user list. The file is
        // written once, after the last of them.
        GetAccountMgr().DelUIDItem(uid);
        GetMgrNyT2().HandleDisconnUID(users.GetTSID(), uid);
        users.RemoveUserAcc(uid);
    }
    GetAccountMgr().SaveFile();
    ShowMessageBox(Owner(), Join(uids, " ") + "\n" + LoadString(IDS_FIRST_LOGIN_IDS));
    return true;
}

// Looked up for each call and not kept, since the innermost dialog changes as dialogs open and
// close. Without one, the owner supplied at construction is used.
CWnd* CTradeSessionUI::Owner() const
{
    return GetInnermostModal() ? GetInnermostModal() : m_dialogOwner();
}
