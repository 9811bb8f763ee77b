// CMgrNyT2: its requests for logins, further IDs, passwords and the sign check.
#include "app/settings/Config.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "services/trade/TradeSvcVelc2.h"

namespace {

constexpr UINT IDS_LOGIN_FAILED = 37047;     // 登入失敗
constexpr UINT IDS_GIVEN_UP = 37062;         // 取消登入
constexpr UINT IDS_TIMED_OUT = 37063;        // 登入逾時
constexpr UINT IDS_NOT_CHANGED = 37196;      // 密碼變更失敗
constexpr UINT IDS_MAY_BE_CHANGED = 20558;   // 沒有收到券商的回覆，密碼可能已經變更 ...
constexpr UINT IDS_NO_CERTIFICATES = 37212;  // 載入外掛憑證模組失敗
constexpr UINT IDS_NOT_STARTED = 37213;      // 憑證模組起始失敗
constexpr UINT IDS_NOT_SIGNED = 37214;       // 憑證模組簽章失敗
// Also tells ReadAnswer what kind of request it deals with: a request that passes this ID as its
// failure text gets the texts for checks, not those for logins, when it times out or is given up.
constexpr UINT IDS_CHECK_NOT_SENT = 37215;   // 送出簽章檢查請求失敗
constexpr UINT IDS_CHECK_GIVEN_UP = 37216;   // 取消檢查
constexpr UINT IDS_CHECK_TIMED_OUT = 37217;  // 檢查逾時
constexpr UINT IDS_CHECK_FAILED = 37222;     // 檢查失敗:[%s]
constexpr UINT IDS_OTHER_PERSON = 38971;     // 登入失敗！請登入相同身分證下的帳號
constexpr UINT IDS_CHANGE_FIRST = 51289;     // 請更改密碼後重新加入
constexpr UINT IDS_NOT_LOGGED_IN = 57602;    // 目前尚未登入，此功能無法使用
constexpr UINT IDS_NO_ACCOUNT = 20530;       // 登入失敗：此身分證號沒有可交易的帳號

constexpr int LONGEST_WAIT_SECS = 120;

// Without a code the description stands alone. With the description "Denied" and the code "E12",
// the result is "Denied(E12)".
CString WithCode(cstr description, cstr code)
{
    return code.empty() ? description : CString(fmt::format("{}({})", description, code));
}

// The trade key and the message key are written as asterisks. Keep it so when fields are added,
// because the log is plain text.
void LogAccount(const AccInfo& account)
{
    TradeLog().Info(
        "[Account] UID:{} TradeID:{} TradeKey:**** ChangePSW:{:d} Credit:{:d} MsgSvr:{} MsgPort:{} MsgID:{} "
        "MsgKey:**** MsgSvrName:{} AccFlag:{} Creater:{}",
        account.uid, account.accountId, account.mustChangePassword, account.hasCredit, account.messageHost,
        account.messagePort, account.messageId, account.messageServerName, account.flag, account.creator);
}

// TellOfAccounts compares this text with the former one to notice a change. Active ID U1 with
// account 7 of kind 1 and account 8 of kind 2 gives "U1 1:7 2:8". The order counts too: the same
// accounts in another order are taken for a change.
CString DescribeAccounts(const ITSObject& service)
{
    CString accounts = CTradeSvcAccountVector::FindService(service.GetConfig().tsid)->GetActiveUID();
    for (const AccInfo& account : service.GetAccounts())
        accounts += fmt::format(" {}:{}", account.kind, account.accountId);
    return accounts;
}

// Only adds to what the service object already holds. A caller that wants to replace the accounts
// must clear them first, as UseAccountsOf does.
void HandToService(const CUserAcc& user, ITSObject& object)
{
    for (const AccInfo& account : user.accounts)
        object.AddAccount(account);
    for (const CAInfo& certificate : user.certificates)
        object.AddCertificate(certificate);
}

}  // namespace

void CMgrNyT2::HandleConn(int service, NyTP_LOGIN_INFO login, const TakeLogin& take)
{
    // The lambda may refer to local variables, because Await calls it before RequestLogin returns.
    // A failed login is passed on before anything is stored.
    RequestLogin(service, login, [&](const std::optional<ITSResultLogin>& result) {
        if (!result)
            return take(result);
        TradeLog().Info("Primary UID: {}", result->tradeUid);
        CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
        users.SetMainUID(result->tradeUid);
        users.SetActiveUID(result->tradeUid);
        TakeUser(service, *result, login.password, Join::Together);
        // RequestLogin works on its own copy of `login`, so this keeps the caller's choice.
        // Further logins of the session take it from here, and RequestLogin adds the simulation
        // that DealMgr asks for each time.
        m_services[service]->isSimulation = login.isSimulation;
        m_services[service]->isTestAccount = result->isTestAccount;

        VELSSetTradeExtra(result->tradeExtra);
        users.SetMultiUID(ToInt(VELSGetExtraValue("MultiUID")));
        users.LoadUIDFile();
        GetAccountMgr().Load(result->tradeUid);
        GetAccountMgr().SetAccounts(result->tradeUid, result->accounts);
        take(result);
    });
}

// Second step after HandleConn, which has stored the main ID and given its accounts to the
// service. The state becomes In before ShowAccounts, because the call that TellOfAccounts posts
// reports accounts only in that state.
void CMgrNyT2::StartSession(int service, cstr activeUid)
{
    GetUserProfile().LoadReportOptions(GetServiceUID(service));
    SetTradeConnState(service, ConnState::In);
    const CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
    // Another ID replaces the main one before anything is shown. An ID that is not logged in is
    // ignored, and the active one stays.
    if (users.IsUserLoggedIn(activeUid) && !EqualsNoCase(activeUid, users.GetActiveUID()))
        UseAccountsOf(service, activeUid);
    ShowAccounts(service);
}

void CMgrNyT2::LogoutService(int service)
{
    CTradeSvcAccount* const users = CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
    if (!users)
        return;
    // The order matters from here on. A request still being waited for is ended first, the logout
    // requests go out while the users are still listed, and the service object loses its accounts
    // only after HideAccounts has stopped the queries and reports that use them.
    AbortRequest();
    SetTradeConnState(service, ConnState::Out);
    for (const CUserAcc& user : users->GetUsers()) {
        for (const CAInfo& certificate : user.certificates) {
            if (ICAPlugin* plugin = NyTPGetCAObject(certificate.pluginId))
                plugin->Reset();
        }
        if (user.isLoggedIn)
            SendLogoutRequest(service, user.uid);
    }
    // Written while the users are still in the list, which the next call empties.
    users->SaveUIDFile();
    users->RemoveAllUserAcc();
    GetAccountMgr().RemoveAll();
    HideAccounts(service);
    GetTSObject(service)->ClearAccounts();
    NyTClearAllCache(users->GetTSID());
    TellOfAccounts(service);
}

// Renews the login of the main ID within a running session. It is sent as a trade-only login, so
// RequestLogin refuses it once the session has ended and keeps the session's choice of simulation.
bool CMgrNyT2::ReloginService(int service, NyTP_LOGIN_INFO login)
{
    login.isTradeOnly = true;
    std::optional<ITSResultLogin> result;
    RequestLogin(service, login, [&](const auto& answer) { result = answer; });
    if (!result)
        return false;
    const CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
    // The broker decides which ID the login belongs to. If it is not the main one, it is logged
    // out again, unless it was already logged in as a further ID, whose session would otherwise be
    // cut off.
    if (!EqualsNoCase(result->tradeUid, users.GetMainUID())) {
        MainLog().Error("CMgrNyT::HandleConnResult() Relogin different UID account.");
        if (!users.IsUserLoggedIn(result->tradeUid))
            SendLogoutRequest(service, result->tradeUid);
        m_lastError = LoadString(IDS_OTHER_PERSON);
        return false;
    }
    // Must come before TakeUser: stopping the service clears its trading dates, and TakeUser
    // brings the new ones. If the main ID is not the active one, it joins aside, so that the
    // accounts in use stay those of the active ID.
    HideAccounts(service);
    // the password that is already known for this ID
    TakeUser(service, *result, m_services[service]->GetPassword(result->tradeUid),
             EqualsNoCase(result->tradeUid, users.GetActiveUID()) ? Join::Together : Join::Aside);
    // Uses the user's own list instead of the answer's, since TakeUser has left out the accounts
    // that the broker marked as skipped.
    GetAccountMgr().SetAccounts(result->tradeUid, users.FindUserAcc(result->tradeUid)->accounts);
    ShowAccounts(service);
    return true;
}

// Logs in a further ID. Together adds its accounts to those in use, Aside only stores them with
// the ID, and OnlyCheck tries the password and keeps nothing.
bool CMgrNyT2::HandleConnUID(cstr tsid, cstr uid, cstr password, Join join)
{
    const int service = FindTradeServiceIndex(tsid);
    const bool isMultiMarket = DealMgr()->GetAccountSupportTrade(tsid) & SupportTrade::SubBrokerage;
    std::optional<ITSResultLogin> result;
    RequestLogin(service, {.loginName = uid, .password = password, .isTradeOnly = true, .isMultiMarket = isMultiMarket},
                 [&](const auto& answer) { result = answer; });
    if (!result)
        return false;

    // Refuses a further ID whose password must be changed first, since only the main ID can change it here. For IDs
    // that log in together with the main one, this is checked after the login.
    const bool isRefused =
        join != Join::Together && std::ranges::any_of(result->accounts, &AccInfo::mustChangePassword);
    if (join != Join::OnlyCheck && !isRefused) {
        TakeUser(service, *result, password, join);
        // Before the session is In, the reports are left to StartSession, whose ShowAccounts opens
        // them for all IDs at once.
        if (TradeConnState(service) == ConnState::In)
            ConnectReports(service);
    } else if (!CTradeSvcAccountVector::FindService(tsid)->IsUserLoggedIn(result->tradeUid)) {
        // The broker has accepted this login although it is not kept, so it is ended there. An ID
        // that was logged in before the check keeps its session.
        SendLogoutRequest(service, result->tradeUid);
    }
    if (isRefused)
        m_lastError = LoadString(IDS_CHANGE_FIRST);
    return !isRefused;
}

// Logs out one further ID. The main ID is refused here, since it ends only with the whole session
// in LogoutService.
bool CMgrNyT2::HandleDisconnUID(cstr tsid, cstr uid)
{
    m_lastError.clear();
    const int service = FindTradeServiceIndex(tsid);
    CTradeSvcAccount* const users = CTradeSvcAccountVector::FindService(tsid);
    if (!users || !users->IsUserLoggedIn(uid) || EqualsNoCase(uid, users->GetMainUID()))
        return false;

    // HideAccounts comes first if the accounts are shown: no window may offer an account whose key is no longer valid.
    const bool isShown =
        TradeConnState(service) == ConnState::In
        && std::ranges::count(GetTSObject(service)->GetAccounts(), users->FindUserAcc(uid)->uid, &AccInfo::uid);
    if (isShown)
        HideAccounts(service);
    // Removes just this ID's accounts from the service object, so that accounts of other IDs that
    // joined together with it remain.
    for (const AccInfo& account : users->FindUserAcc(uid)->accounts)
        GetTSObject(service)->RemoveAccount(account);
    SendLogoutRequest(service, users->FindUserAcc(uid)->uid);
    users->LogOutUserAcc(uid);
    if (isShown) {
        ShowAccounts(service);
    } else if (TradeConnState(service) == ConnState::In) {
        // The ID's accounts were not in use, but ConnectReports had opened reports for them as
        // well. They are closed and opened again from the list that no longer has this ID.
        GetMgrMsg().DisconnectService(service);
        ConnectReports(service);
    }
    return true;
}

// The queries and reports of the former accounts are stopped before the accounts are exchanged,
// and ShowAccounts then starts them for the new ones, with the settings of the new active ID.
// Returns false, with nothing changed, if the ID is not logged in or the session is not In.
bool CMgrNyT2::SwitchActiveUID(cstr tsid, cstr uid)
{
    const int service = FindTradeServiceIndex(tsid);
    CTradeSvcAccount* const users = CTradeSvcAccountVector::FindService(tsid);
    if (!users || !users->IsUserLoggedIn(uid) || TradeConnState(service) != ConnState::In)
        return false;
    HideAccounts(service);
    UseAccountsOf(service, uid);
    ShowAccounts(service);
    return true;
}

// Requires that the ID is in the user list, because the result of FindUserAcc is used without a
// check; both callers ask IsUserLoggedIn first. It neither hides nor shows anything, which is left
// to the caller.
void CMgrNyT2::UseAccountsOf(int service, cstr uid)
{
    CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
    const CUserAcc& user = *users.FindUserAcc(uid);
    GetTSObject(service)->ClearAccounts();
    HandToService(user, *GetTSObject(service));
    users.SetActiveUID(user.uid);
}

// The test for an empty password is needed because GetPassword returns an empty one for an ID it
// does not know, and the two would match.
bool CMgrNyT2::IsPasswordOf(int service, cstr uid, cstr password) const
{
    return GetTradeService(service) && !password.empty() && GetTradeService(service)->GetPassword(uid) == password;
}

// Sends the password kept for the ID as the old one. After success, the new one must reach each
// place that keeps it: the service, which IsPasswordOf compares with, and either the session or
// the saved list of IDs.
bool CMgrNyT2::ChangePwd(int service, cstr uid, cstr newPassword)
{
    if (!GetTradeService(service))
        return false;
    const NyTP_CHANGEPWD_INFO change{uid, m_services[service]->GetPassword(uid), newPassword};
    const TSRequestPtr request = NyTPRequest_ChangePwd(GetTSObject(service), change);
    TSResultPtr result;
    Await(request, "ChangePwd", IDS_NOT_CHANGED, [&](const TSResultPtr& answer) { result = answer; });
    const auto answer = result ? NyTPResult_ChangePwd(*result) : std::nullopt;
    // With no result, or with a lost connection, it is unknown whether the broker carried out the
    // change. The warning is added to the text from ReadAnswer, so the user learns that either
    // password may now be valid.
    if (const TSResultPtr end = request ? request->GetResult() : nullptr;
        request && (!end || end->GetResultCode() == TradeError::NoConnection))
        m_lastError += "\n" + LoadString(IDS_MAY_BE_CHANGED);
    // The request itself succeeded here, but the broker refused the new password. Its own reason
    // becomes the text for the user.
    if (answer && answer->hasFailed)
        m_lastError = WithCode(answer->description, answer->errorCode);
    if (!answer || answer->hasFailed)
        return false;

    CUserAcc* const user = CTradeSvcAccountVector::FindService(GetTradeServiceId(service))->FindUserAcc(uid);
    if (!user || !user->isLoggedIn)
        return true;  // the session has ended in the meantime, so there is nothing to update
    m_services[service]->KeepPassword(uid, newPassword);
    for (AccInfo& account : user->accounts)
        account.mustChangePassword = false;
    // The session keeps the password of the service's own ID. A further ID has it in the account
    // manager's file, and only if it has an entry there.
    if (EqualsNoCase(uid, GetServiceUID(service))) {
        GetVelcMgr().session.TakeNewPassword(newPassword);
    } else if (CUIDItem* item = GetAccountMgr().FindUIDItem(uid)) {
        item->password = newPassword;
        GetAccountMgr().SaveFile();
    }
    return true;
}

// Has the certificate's plugin sign a text and lets the broker check the signature. Each step that
// fails ends the check with its reason in m_lastError.
bool CMgrNyT2::SignCheck(int service, const CAInfo& certificate)
{
    const auto fail = [&](cstr reason) {
        m_lastError = Format(LoadString(IDS_CHECK_FAILED), reason);
        return false;
    };
    ICAPlugin* const plugin = NyTPGetCAObject(certificate.pluginId);
    if (!plugin || !plugin->Init(certificate.parameter))
        return fail(LoadString(plugin ? IDS_NOT_STARTED : IDS_NO_CERTIFICATES));
    const Result<CString> signature = plugin->Sign(certificate, certificate.initialSignText);
    // Prefers the plugin's own text for the error. A text ID of 0 means that it gave none, so the
    // general one is used.
    if (!signature)
        return fail(LoadString(signature.error().textId ? signature.error().textId : IDS_NOT_SIGNED));

    // The text sent must be the very one that was signed above, or the signature would not match
    // it.
    const NyTP_CASIGNCHECK check{certificate.signer, certificate.initialSignText, *signature,
                                 plugin->QueryStatus(certificate, 0).serialNumber};
    TSResultPtr result;
    Await(NyTPRequest_CASignCheck(GetTSObject(service), check), "SignCheck", IDS_CHECK_NOT_SENT,
          [&](const TSResultPtr& answer) { result = answer; });
    // ReadAnswer has left the reason in m_lastError. `fail` formats it into the new text before it
    // assigns m_lastError, so passing the member itself works.
    if (!result)
        return fail(m_lastError);
    m_lastError = NyTPResult_CASignCheck(*result).value_or("");
    return m_lastError.empty();
}

// Sends a request, waits for its end and calls `take` exactly once before returning, with the
// answer or with null. Callers rely on this when they let `take` fill a local variable and read it
// on the next line.
void CMgrNyT2::Await(const TSRequestPtr& request, const char* operation, UINT failureTextId,
                     const std::function<void(const TSResultPtr&)>& take)
{
    bool isTaken = false;
    const auto end = [&](std::optional<int> status) {
        // The flag is set before `take` runs, so an end reported again while `take` is still
        // working has no effect.
        if (!std::exchange(isTaken, true))
            take(ReadAnswer(request, status, operation, failureTextId));
    };
    int status = CRequestTracker::Answered;
    // A null request, or one whose Call returns a negative number, never gets to Wait. It then
    // ends without a status, which ReadAnswer reads as not sent. If Wait has already delivered the
    // answer through its callback, the last line does nothing.
    const bool hasWaited =
        request && request->Call(m_tracker.GetNotifyParam()) >= 0
        && m_tracker.Wait(*request, LONGEST_WAIT_SECS, &status, [&] { end(CRequestTracker::Answered); });
    end(hasWaited ? std::optional(status) : std::nullopt);
}

// Returns the broker's answer. If there is none, or if it reports an error, returns null and sets the text for the
// user.
TSResultPtr CMgrNyT2::ReadAnswer(const TSRequestPtr& request, std::optional<int> status, const char* operation,
                                 UINT failureTextId)
{
    // A missing status is unequal to Answered, so the request is not touched here when it is null.
    const TSResultPtr result = status == CRequestTracker::Answered ? request->GetResult() : nullptr;
    m_lastError.clear();
    if (result && result->GetResultCode() == 0)
        return result;

    const bool isCheck = failureTextId == IDS_CHECK_NOT_SENT;
    if (result) {
        MainLog().Error("CMgrNyT::{}() GetResultCode() is {}", operation, result->GetResultCode());
        m_lastError = CDealMgr::GetErrorText(result.get());
    } else if (status) {
        // The wait ended without a result. Any status but TimedOut gets the text for a request
        // that was given up.
        MainLog().Error("CMgrNyT::{}() RequestTracker.Wait return {}", operation, *status);
        m_lastError = LoadString(status == CRequestTracker::TimedOut ? (isCheck ? IDS_CHECK_TIMED_OUT : IDS_TIMED_OUT)
                                                                     : (isCheck ? IDS_CHECK_GIVEN_UP : IDS_GIVEN_UP));
    } else {
        MainLog().Error("CMgrNyT::{}() Call fail.", operation);
        m_lastError = LoadString(failureTextId);
        if (request)
            request->Cancel();
    }
    return nullptr;
}

// Every way out calls `take`; on failure it gets no value, and m_lastError holds the text for the
// user.
void CMgrNyT2::RequestLogin(int service, NyTP_LOGIN_INFO login, const TakeLogin& take)
{
    // Stays Accepted when no answer arrives. Any other code therefore means that the broker itself
    // refused the login.
    m_lastLoginCode = VelsResult::Accepted;
    if (login.isTradeOnly) {
        if (GetServiceUID(service).empty()) {  // the session has ended while the dialog was open
            m_lastError = LoadString(IDS_NOT_LOGGED_IN);
            return take(std::nullopt);
        }
        // The last login decides where all orders go: one that is not simulated would make the session's orders real.
        login.isSimulation = m_services[service]->isSimulation;
    }
    // Can only turn simulation on: a login that is already simulated stays so, whatever DealMgr
    // answers.
    login.isSimulation |= DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::LogsInAsSimulated);
    Await(NyTPRequest_Login(GetTSObject(service), login), "HandleConn", IDS_LOGIN_FAILED,
          [&](const TSResultPtr& result) { take(ReadLogin(service, login, result)); });
}

std::optional<ITSResultLogin> CMgrNyT2::ReadLogin(int service, const NyTP_LOGIN_INFO& login, const TSResultPtr& result)
{
    std::optional<ITSResultLogin> answer = result ? NyTPResult_Login(*result) : std::nullopt;
    if (!answer) {
        // The broker may have accepted a login that was given up here, so the ID is logged out.
        const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
        // An ID that is already logged in is spared, since a failed second login must not end its
        // running session.
        if (users && !users->IsUserLoggedIn(login.loginName))
            SendLogoutRequest(service, login.loginName);
        return std::nullopt;
    }

    m_lastLoginCode = answer->loginCode;
    if (answer->loginCode != VelsResult::Accepted) {
        MainLog().Error("CMgrNyT::HandleConnResult() Login fail:LoginCode={} ErrCode={} Desc={}", answer->loginCode,
                        answer->errorCode, answer->description);
        m_lastError = WithCode(answer->description.empty() ? LoginResultText(answer->loginCode) : answer->description,
                               answer->errorCode);
        return std::nullopt;
    }
    // An accepted login is of use only with an ID and at least one account. A test login may come
    // without accounts, but not without an ID.
    if (answer->tradeUid.Trim().empty() || (answer->accounts.empty() && !answer->isTestAccount)) {
        MainLog().Error("CMgrNyT::HandleConnResult() The login has no ID, or no account.");
        // The logout needs some ID, so the name used for the login stands in when the answer has
        // none.
        SendLogoutRequest(service, answer->tradeUid.empty() ? login.loginName : answer->tradeUid);
        m_lastError = LoadString(IDS_NO_ACCOUNT);
        return std::nullopt;
    }
    return answer;
}

// Stores an accepted login: its key, accounts, certificates, password and trading dates. Only with
// Join::Together do the accounts also reach the service object; otherwise they wait in the user
// list until UseAccountsOf fetches them.
void CMgrNyT2::TakeUser(int service, const ITSResultLogin& login, cstr password, Join join)
{
    CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(GetTradeServiceId(service));
    CUserAcc& user = users.AddUserAcc(login.tradeUid, {});
    user.isLoggedIn = true;
    user.authKey = login.authKey;
    for (const AccInfo& account : login.accounts) {
        if (account.isSkipped) {
            Host().TellUser(account.skipMessage);
            continue;
        }
        LogAccount(account);
        user.AddAccInfo(account);
        user.displayUid = account.displayUid;
    }
    // The ID may have logged in before. Without this, its certificates would be listed twice after
    // a new login.
    user.certificates.clear();
    for (const CAInfo& certificate : login.certificates) {
        TradeLog().Info("[CA] Type:{} Require:{:d} CLSID:{} Signer: {} SignerKey: ****", certificate.type,
                        certificate.isRequired, certificate.pluginId, certificate.signer);
        user.AddCAInfo(certificate);
    }
    if (join == Join::Together)
        HandToService(user, *GetTSObject(service));
    m_services[service]->KeepPassword(user.uid, password);
    m_services[service]->HandleLoginTDate(login);
}

// SendLogoutRequest logs the ID out at the broker, after the orders that are under way. It does not wait for the
// answer.
void CMgrNyT2::SendLogoutRequest(int service, cstr uid)
{
    // The password is forgotten even if the request below fails, so IsPasswordOf no longer accepts
    // it.
    m_services[service]->KeepPassword(uid, {});
    const TSRequestPtr request = NyTPRequest_Logout(GetTSObject(service), {uid, uid});
    if (!request || request->CallNoWait() < 0)
        MainLog().Error("CMgrNyT::SendLogoutRequest() CallNoWait fail.");
}

// Makes the service's accounts available to the whole program.
void CMgrNyT2::ShowAccounts(int service)
{
    const CString tsid = GetTradeServiceId(service);
    const CTradeSvcAccount& users = *CTradeSvcAccountVector::FindService(tsid);
    // Settings are loaded by the active and the main ID, so the active ID must be set before this
    // method is called.
    DealMgr()->LoadSetting(GetConfig().GetUserDataFolder(), GetConfig().GetPersonFolder(users.GetActiveUID()),
                           GetConfig().GetPersonFolder(users.GetMainUID()));
    DealMgr()->UpdateAccount();
    TradeHub()->SetTradeUser(tsid, users.GetActiveUID());
    // HideAccounts must have run since the last start, because StartProcTradeData adds a holdings
    // query for each account without looking for one that is already there.
    m_services[service]->StartProcTradeData();
    ConnectReports(service);
    TellOfAccounts(service);
}

// Opens the order reports for every ID that is logged in. IDs that are not in use may still have open orders.
void CMgrNyT2::ConnectReports(int service)
{
    const CString tsid = GetTradeServiceId(service);
    const SpecialMessageSetting& special = DealMgr()->GetMsgSpecialRefSetting(tsid);
    // The message ID is passed on only if the setting has a key width other than 0.
    GetMgrMsg().ConnectService(service, CTradeSvcAccountVector::FindService(tsid)->GetAccounts(),
                               special.keyWidth != 0 ? special.messageId : CString());
}

// Counterpart of ShowAccounts. It leaves the accounts in the service object and does not tell the
// windows, so the caller can exchange accounts in between.
void CMgrNyT2::HideAccounts(int service)
{
    DealMgr()->UpdateAccount();
    m_services[service]->StopProcTradeData();
    GetMgrMsg().DisconnectService(service);
}

// Tells the windows which accounts there are, but not at once, and not during a login, which may bring the same
// accounts back.
void CMgrNyT2::TellOfAccounts(int service)
{
    // The state is read when the posted call runs, not now. A change that is undone by then is not
    // announced as a loss.
    PostCall(m_hWnd, [=, this] {
        CTradeSvcVelc2* const trade = GetTradeService(service);
        const bool areThere = trade && TradeConnState(service) == ConnState::In;
        if (!trade || (!areThere && GetLoginState() == ConnState::UnderWay))
            return;
        const auto tell = [&](TradeAccounts news) {
            trade->areAccountsTold = news != TradeAccounts::Gone;
            SendToListeners(WM_TRADE_ACCOUNTS, static_cast<WPARAM>(news), ToParam(trade->GetTSID().c_str()));
        };
        // Without accounts the former text is kept, so the next login can be compared with it. For
        // example, after "U1 1:7" a logout sends Gone; if the same accounts return, Back follows,
        // and if "U2 1:9" comes, Others. A direct switch between the two sends Gone and then
        // Others.
        const CString accounts = areThere ? DescribeAccounts(*trade->GetTSObject()) : trade->lastAccounts;
        const bool areOthers = std::exchange(trade->lastAccounts, accounts) != accounts;
        if (trade->areAccountsTold && (!areThere || areOthers))
            tell(TradeAccounts::Gone);
        if (areThere)
            tell(areOthers ? TradeAccounts::Others : TradeAccounts::Back);
    });
}
