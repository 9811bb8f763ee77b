/*
 * Runs a login step by step: the broker first in trade-login editions, then the quote service, the
 * further IDs, the system data and the sessions. Start opens an attempt, each answer leads to the
 * next step, and Finish or Fail closes it. A new Start or End can come in between, so m_attempt
 * numbers the attempts, and waiting code compares it before going on. With a watcher, the user
 * gets reports and the result; without one the login is silent, and Fail asks again by itself if
 * the server was not ready.
 */
#include "services/LoginSequence.h"

#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/SystemData.h"
#include "services/VelcMgr.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/TradeSvcVelc2.h"

namespace {

constexpr UINT IDS_CANNOT_START = 37077;      // 登入設定資訊錯誤
constexpr UINT IDS_CHECKING = 37080;          // 檢查登入帳號及密碼......
constexpr UINT IDS_ACCEPTED = 37081;          // 檢查登入成功
constexpr UINT IDS_RESTART_NEEDED = 59348;    // 帳號權限變更，請重起應用程式。
constexpr UINT IDS_ID_LOGGED_IN = 59383;      // 登入成功
constexpr UINT IDS_ID_FAILED = 59397;         // 登入失敗
constexpr UINT IDS_ID_DROPPED = 59398;        // 此帳號將被剔除，請重新加入
constexpr UINT IDS_DEFAULTS_CLEARED = 59399;  // 請注意，多帳號之預設帳號已全部清除。
constexpr UINT IDS_ID_DROPPED_FORM = 20531;   // %s %s，%s。%s

constexpr int MAIN_SERVICE = 0;

// True if the server has not judged the name and password: it may accept them later.
bool IsServerUnready(int code)
{
    using namespace VelsResult;
    return std::ranges::count(std::array{KeyWrong, SessionKeyRenewed, Maintenance, ServerError, NetworkError}, code)
           > 0;
}

// True if the name and password are refused for good, so that trying again, or another server, would not help.
bool IsFinalRefusal(int code)
{
    return code == VelsResult::WrongUserOrPassword || code == VelsResult::RightsExpired || code == VelsResult::NoRight;
}

// Brings the broker's record into the form that VELSCompleteLogin takes, so that TakeGrant can
// merge it with what the quote service has granted.
LoginGrant GrantOf(const NyTP_QUOTE_ACCOUNT& account)
{
    using namespace LoginItem;
    const std::pair<int, CString> items[] = {
        {Exchanges, account.exchangeRights},        {NewsProviders, account.newsRights},
        {Applications, account.applicationRights},  {DataKey, account.dataKey},
        {PullFrequencies, account.pullFrequencies}, {DefaultExchanges, account.defaultExchanges},
        {PushExchanges, account.pushExchanges},     {RightsChangedAt, account.rightsChangedAt},
        {MessageSequence, account.messageSequence}, {FullUserId, account.fullUserId},
        {AutoLogoutTime, account.autoLogoutTime},
    };
    LoginGrant grant{.rights = account.rights, .servers = account.servers};
    for (const auto& [item, text] : items)
        grant.items[{item, ""}] = text;
    return grant;
}

}  // namespace

void CLoginSequence::Start(const NyTP_LOGIN_INFO& entry, ILoginWatcher* watcher)
{
    MainLog().Info("** Login ** {}", watcher ? "UserAction Mode" : "Silence Mode");
    // Makes answers to earlier attempts stale. If attempt 4 still waits for the broker, this one
    // is 5, and the late answer is dropped because 4 != 5.
    ++m_attempt;
    m_retry.Cancel();
    m_identity.entry = entry;
    m_watcher = watcher;
    GetMgrVels().SetState(ConnState::UnderWay);
    Report(LoadString(IDS_CHECKING));
    // Without a trade login, the name that the user typed goes straight to the quote service.
    // Otherwise the broker is asked first, and his answer supplies the user name for it.
    if (!IsTradeLoginEdition())
        return LogInToQuoteService(m_identity.entry.loginName);
    CDealMgr::bDelayQuery = true;
    GetMgrNyT2().SetTradeConnState(MAIN_SERVICE, ConnState::UnderWay);
    // The attempt is compared first, so that a stale answer neither overwrites m_brokersAnswer nor
    // makes the present attempt fail.
    GetMgrNyT2().HandleConn(MAIN_SERVICE, m_identity.entry, [this, attempt = m_attempt](const auto& answer) {
        if (attempt == m_attempt && TakeBrokersAnswer(answer))
            LogInToQuoteService(answer->tradeUid);
    });
}

void CLoginSequence::LogInToQuoteService(cstr user)
{
    if (!GetMgrVels().HandleConn(user, m_identity.entry.password))
        Fail({.reason = LoadString(IDS_CANNOT_START)});
}

void CLoginSequence::End()
{
    // Stops the steps of a running login that check the number. Everything known of the user is
    // erased below, so a caller that wants to log in again must take a copy of the identity first.
    ++m_attempt;
    m_retry.Cancel();
    m_watcher = nullptr;
    m_brokersAnswer.reset();
    m_identity = {};
    for (int service = 0; service < GetMgrNyT2().GetTradeServiceCount(); ++service)
        GetMgrNyT2().LogoutService(service);
    CDealMgr::bDelayQuery = false;
    GetMgrNyd().Disconnect();
    GetMgrVels().Disconnect();
}

// Logs out and in again, after a running request to the broker has ended: the request may change the password, which
// the new login needs.
void CLoginSequence::Repeat()
{
    GetMgrNyT2().CallAfterRequest([this] {
        MainLog().Info("Vels Do ReLogin");
        // The login may have ended while the request was running; then there is nothing to repeat.
        if (GetLoginState() != ConnState::In)
            return;
        const Identity user = GetIdentity();
        End();
        // Start replaces only the entry. The further IDs and the active ID put back here survive
        // it, for LogInIdsOfBefore and Finish to use.
        m_identity = user;
        Start(user.entry, nullptr);
    });
}

CLoginSequence::Identity CLoginSequence::GetIdentity() const
{
    const CTradeSvcVelc2* const trade = GetMgrNyT2().GetTradeService(MAIN_SERVICE);
    // Outside a running session the services cannot tell who is logged in, so the remembered
    // identity counts.
    if (GetLoginState() != ConnState::In || !trade)
        return m_identity;
    const CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(trade->GetTSID());
    Identity identity{m_identity.entry, {}, users.GetActiveUID()};
    for (const CUserAcc& user : users.GetUsers()) {
        // Collects IDs that were added by hand during the session. The main ID is left out because
        // Start logs it in, and IDs in the account settings because LogInFurtherIds does.
        if (user.isLoggedIn && user.uid != users.GetMainUID() && !GetAccountMgr().FindUIDItem(user.uid))
            identity.furtherIds[user.uid] = trade->GetPassword(user.uid);
    }
    return identity;
}

void CLoginSequence::Renew()
{
    if (GetLoginState() == ConnState::In)
        m_retry.AskAgain();
}

// Saves the new password at once if the user wants it remembered. The next automatic login would otherwise use the old
// one.
void CLoginSequence::TakeNewPassword(cstr password)
{
    // Repeat logs in with this copy, so it must change even if the profile does not keep the
    // password.
    m_identity.entry.password = password;
    CUserProfile& profile = GetUserProfile();
    if (IsTradeLoginEdition())
        profile.TradeLogin.SetPassword(password);
    else
        profile.Password = password;
    profile.Save();
}

void CLoginSequence::OnQuoteServiceAnswer(int code)
{
    if (code != VelsResult::Accepted)
        return Fail({code, LoginRefusalText(code)});
    // Each step returns false if it has failed or its attempt is no longer the present one, and
    // the rest is skipped. The rights come first, since the later steps build on the accepted
    // login.
    if (TakeGrant() && LogInFurtherIds() && LogInIdsOfBefore())
        Finish();
}

bool CLoginSequence::TakeBrokersAnswer(const std::optional<ITSResultLogin>& answer)
{
    if (!answer) {
        const CMgrNyT2& trade = GetMgrNyT2();
        // No answer has two causes. If the last login code is not Accepted, the broker has refused
        // and his code is passed on. If it still says Accepted, the connection failed, and
        // NetworkError lets a silent login try again.
        const bool isRefusal = trade.GetLastLoginCode() != VelsResult::Accepted;
        Fail({isRefusal ? trade.GetLastLoginCode() : VelsResult::NetworkError, trade.GetLastErrorText(), isRefusal});
        return false;
    }
    // A user without exchange rights is turned away even though the broker accepted the password.
    // Trimming makes a text of blanks count as empty.
    if (Trimmed(answer->quoteAccount.exchangeRights).empty()) {
        TradeLog().Error("CMgrNyT::HandleConnResult() {}(TradeUID:{}) has not any exchange right.",
                         answer->quoteAccount.name, answer->tradeUid);
        Fail({VelsResult::NoRight, LoginResultText(VelsResult::NoRight), true});
        return false;
    }
    m_brokersAnswer = answer;
    return true;
}

// Stores the rights and values that the login has granted, before any window hears of the login. The broker's named
// values replace those of the quote service; his record only adds what the service has left out.
bool CLoginSequence::TakeGrant()
{
    if (m_brokersAnswer) {
        VELSCompleteLogin(GrantOf(m_brokersAnswer->quoteAccount));
        VELSSetExtra(m_brokersAnswer->extra);
        VELSSetTradeExtra(m_brokersAnswer->tradeExtra);
        VELSSetUserExtra(m_brokersAnswer->userExtra);
        for (const auto& [application, address] : m_brokersAnswer->quoteAccount.helpPaths)
            VELSSetUserInfo(LoginItem::HelpAddress, address, application);
        // Read after the merge, so this is the service's key if it sent one, and otherwise the
        // broker's.
        NyTSetAuth(VELSGetLoginInfo(LoginItem::DataKey));
    }
    const CString serverTime = VELSGetLoginInfo(LoginItem::ServerTime);
    // Must be computed before m_snapshot is overwritten. The first eight characters are compared,
    // so times that begin with 20250102 and 20250103 count as different days, and a first login
    // differs from the empty snapshot.
    const bool isOfSameDay = serverTime.Left(8) == m_snapshot.serverTime.Left(8);
    m_snapshot = {m_brokersAnswer ? m_brokersAnswer->tradeUid : m_identity.entry.loginName, serverTime,
                  m_watcher || !isOfSameDay};
    GetMgrVels().AnnounceLoginResult(VelsResult::Accepted);

    switch (GetMgrVels().TakeLoginResult()) {
    case CMgrVels::Outcome::NoRights: Fail({VelsResult::NoRight, LoginResultText(VelsResult::NoRight)}); return false;
    case CMgrVels::Outcome::RestartNeeded:
        // A silent login needs no message here, because Fail shows the same text in the login
        // prompt.
        if (m_watcher)
            GetVelcMgr().GetHost().TellUser(LoadString(IDS_RESTART_NEEDED));
        Fail({VelsResult::RightsChanged, LoadString(IDS_RESTART_NEEDED)});
        return false;
    case CMgrVels::Outcome::Ready: break;
    }
    Report(LoadString(IDS_ACCEPTED));
    return true;
}

bool CLoginSequence::LogInFurtherIds()
{
    // A copy, because LogInFurtherId can delete items from the account manager during the loop.
    const std::vector<CUIDItem> items = GetAccountMgr().GetUIDItems();
    // An error in the account file costs the user his further IDs but not the login, so the result
    // is true.
    if (const UINT errorId = GetAccountMgr().GetFileError(); errorId != 0 && items.size() > 1) {
        MainLog().Info("Multi Account - LoginOtherUID(): {}", LoadString(errorId));
        GetVelcMgr().GetHost().TellUser(LoadString(errorId));
        return true;
    }
    const int attempt = m_attempt;
    for (const CUIDItem& item : items) {
        // The user of this login is skipped, being logged in already. Once the attempt is over,
        // the remaining items are passed by without a call.
        if (attempt == m_attempt && !EqualsNoCase(item.uid, m_snapshot.user))
            LogInFurtherId(item.uid, item.password);
    }
    return attempt == m_attempt;
}

bool CLoginSequence::LogInIdsOfBefore()
{
    CMgrNyT2& trade = GetMgrNyT2();
    const int attempt = m_attempt;
    // Walks over a copy, since an End during a call erases m_identity. An ID that fails is only
    // reported, and the next one is tried.
    for (const auto& [uid, password] : std::map(m_identity.furtherIds)) {
        const bool isIn =
            trade.HandleConnUID(trade.GetTradeServiceId(MAIN_SERVICE), uid, password, CMgrNyT2::Join::Aside);
        if (attempt != m_attempt)
            return false;
        if (!isIn)
            GetVelcMgr().GetHost().TellUser(uid + " " + LoadString(IDS_ID_FAILED) + "\n" + trade.GetLastErrorText());
    }
    return true;
}

// Logs in with a further ID. If the broker refuses the ID, it is removed from the user's settings. If only the
// connection fails, it stays there.
void CLoginSequence::LogInFurtherId(cstr uid, cstr password)
{
    CMgrNyT2& trade = GetMgrNyT2();
    const int attempt = m_attempt;
    const bool isIn =
        trade.HandleConnUID(trade.GetTradeServiceId(MAIN_SERVICE), uid, password, CMgrNyT2::Join::Together);
    // Another login has begun or this one has ended, so its outcome must not touch the settings or
    // bother the user.
    if (attempt != m_attempt)
        return;

    CString text = uid + " " + LoadString(isIn ? IDS_ID_LOGGED_IN : IDS_ID_FAILED);
    if (isIn) {
        Report(text);
    } else if (IsFinalRefusal(trade.GetLastLoginCode())) {
        // For the ID A1 the form gives "A1 登入失敗，此帳號將被剔除，請重新加入。" followed by the notice that the
        // default accounts are cleared. The loop below does that for all three types, whichever ID
        // they belonged to, and SaveFile makes both changes last.
        text = Format(LoadString(IDS_ID_DROPPED_FORM), uid, LoadString(IDS_ID_FAILED), LoadString(IDS_ID_DROPPED),
                      LoadString(IDS_DEFAULTS_CLEARED));
        GetAccountMgr().DelUIDItem(uid);
        for (const char* type : {"S", "F", "H"})
            GetAccountMgr().SetDefAccount(type, {});
        GetAccountMgr().SaveFile();
    } else {
        text += "\n" + trade.GetLastErrorText();
    }
    TradeLog().Info("Multi Account - LoginOtherUID(): {}", text);
    if (!isIn)
        GetVelcMgr().GetHost().TellUser(text);
}

void CLoginSequence::Finish()
{
    CMgrVels& login = GetMgrVels();
    // System data is fetched until it has succeeded once; later logins skip this. A failure is
    // only recorded in the init state and does not stop the login, so the next one tries again.
    if (!m_hasSystemData) {
        const int attempt = m_attempt;
        login.SetAppInitState(AppInitState::Refreshing);
        m_hasSystemData = m_watcher ? GetVelcMgr().GetHost().RunFirstRefresh() : FetchSystemData();
        login.SetAppInitState(m_hasSystemData ? AppInitState::Done : AppInitState::Failed);
        // The fetch can take long enough for the user to log out or start again; then this attempt
        // must not announce success.
        if (attempt != m_attempt)
            return;
    }
    // Must be read before the next statement clears m_watcher. The watcher is cleared before it is
    // called, so it hears of success once, and a later failure takes the silent path.
    const bool isRelogin = !m_watcher;
    if (ILoginWatcher* watcher = std::exchange(m_watcher, nullptr))
        watcher->OnLoginAccepted();
    login.SetState(ConnState::In);
    GetMgrNyd().ConnectAfterLogin();
    // An answer is present only after a login through the broker, so other editions start no trade
    // session. activeId brings back the ID that was in use before a Repeat.
    if (std::exchange(m_brokersAnswer, std::nullopt)) {
        GetMgrNyT2().StartSession(MAIN_SERVICE, m_identity.activeId);
        GetVelcMgr().GetHost().OnTradeSessionStarted(MAIN_SERVICE, isRelogin);
    }
    login.VersionCheck();
    login.MessageCheck();
}

void CLoginSequence::Fail(const LoginFailure& failure)
{
    // The pointer is kept in a local, since End clears the member. End runs before the callback,
    // so that a new Start made from it is not undone.
    if (ILoginWatcher* const watcher = m_watcher) {
        End();
        return watcher->OnLoginFailed(failure);
    }
    MainLog().Error("The login has ended: {}", failure.reason);
    const Identity user = GetIdentity();
    End();
    // With NetworkError or Maintenance the identity is put back and the login is tried again. With
    // WrongUserOrPassword it stays erased, and only the prompt is shown.
    if (IsServerUnready(failure.code)) {
        m_identity = user;
        // The login stays under way: a logout would close what the user has open.
        GetMgrVels().SetState(ConnState::UnderWay);
        m_retry.AskAgain();
    }
    GetVelcMgr().GetHost().ShowLoginPrompt(failure.reason);
}

void CLoginSequence::LogInAgain()
{
    // Repeat first ends the session and carries its further IDs over. If nobody is in, as after a
    // failed silent login, the kept entry is enough, and m_identity still holds the further IDs.
    if (GetLoginState() == ConnState::In)
        Repeat();
    else
        Start(m_identity.entry, nullptr);
}

void CLoginSequence::Report(cstr line) const
{
    if (m_watcher)
        m_watcher->OnLoginStep(line);
}
