/*
 * Logs the user in and out through the login module, and turns its notices into texts, commands
 * and session changes. HandleConn only sends a login and sets m_awaitsAnswer; the answer comes
 * later as a window message, which OnConnectionResult checks and hands to the session.
 * TakeLoginResult then applies what the login grants. InitPre must add the configured servers
 * before AttachModule reads the module's list, which m_selected indexes.
 */
#include "services/MgrVels.h"

#include "app/FrameMgrInterface.h"
#include "app/UserValues.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "platform/resources/Resources.h"
#include "services/CachedLogin.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_DEFAULT_DATA_SET = 10018;
constexpr UINT IDS_LOGIN_FAILED = 37047;     // 登入失敗
constexpr UINT IDS_MAINTENANCE = 37224;      // 系統維護時間
constexpr UINT IDS_UPDATE_REQUIRED = 20512;  // 必須更新程式才能登入

// A code that is not listed gets the general failure text, and IsServerFault counts it as the
// server's fault, so a new entry here affects both.
const std::map<int, UINT> resultTexts{
    {VelsResult::WrongUserOrPassword, 37048},  // 帳號ID或是密碼錯誤
    {VelsResult::RightsExpired, 37049},        // 權限已經過期
    {VelsResult::Duplicate, 37050},            // 帳號重複登入
    {VelsResult::RightsChanged, 37051},        // 帳號權限變更
    {VelsResult::KeyWrong, 37052},             // NyDKey不正確
    {VelsResult::SessionKeyRenewed, 37053},    // SessionKey更新
    {VelsResult::Maintenance, IDS_MAINTENANCE},
    {VelsResult::UpdateRequired, IDS_UPDATE_REQUIRED},
    {VelsResult::AutomaticLogout, 37210},  // 系統自動登出
    {VelsResult::NoRight, 37026},          // 權限不足
    {VelsResult::ServerError, 37054},      // 伺服器錯誤
    {VelsResult::NetworkError, 37046},     // 網路錯誤
};

// commandsByCall: the command that the application manager runs for a VelsCall, such as opening the alert settings.
const std::map<int, UINT> commandsByCall{
    {VelsCall::AlertSettings, 1930},
    {VelsCall::AlertPrompts, 1931},
    {VelsCall::SystemNotices, 1922},
    {VelsCall::CommunicationStatus, 1920},
    {VelsCall::UserDetails, 1921},
    {VelsCall::ChangePassword, 1927},
    {VelsCall::PasswordChangeDemanded, 1927},
    {VelsCall::ReportSettings, 1911},
    {VelsCall::VersionUpdate, ManagerCommand::VersionUpdate},
    {VelsCall::ToComponent, ManagerCommand::Help},
};

// Stores the name of the data set that the login grants. True if the symbols that are already loaded belong to another
// set.
bool TakeDataSet()
{
    const CString granted = GetDataSet();
    // Read before the save below replaces it. If no name is stored, the default set counts as the
    // earlier one, so a first login that grants the default needs no restart.
    const CString before = GetUserReg().Load("Settings", "DataSet", LoadString(IDS_DEFAULT_DATA_SET));
    GetUserReg().Save("Settings", "DataSet", granted);
    return granted != before && GetAppInitFlag();
}

// Sets how order reports are announced. The first of the two `digits` is stored as ReportFlags, the second as
// ReportSound.
void SetActReportOptions(cstr digits)
{
    // Tests whether there is a number, not its value, so "00" is accepted. "10" stores 1 and 0,
    // while "1" and "100" change nothing.
    if (digits.size() != 2 || !ParseNumber<unsigned>(digits))
        return;
    VELSSetLoginInfo(LoginItem::ReportFlags, digits.Left(1));
    VELSSetLoginInfo(LoginItem::ReportSound, digits.Right(1));
    GetUserProfile().Save();
}

void TellQuoteModuleOfLogin()
{
    NyDSetAuth({VELSGetLoginInfo(LoginItem::DataKey), VELSGetLoginInfo(LoginItem::Exchanges),
                VELSGetLoginInfo(LoginItem::NewsProviders), VELSGetLoginInfo(LoginItem::Applications)});
    if (const auto moment = Split(VELSGetLoginInfo(LoginItem::ServerTime), '-'); moment.size() == 2)
        NyDSetServerTime(ToInt(moment[0]), ToInt(moment[1]));
    GetMgrNyd().SetPullFrequencies(VELSGetLoginInfo(LoginItem::Exchanges),
                                   VELSGetLoginInfo(LoginItem::PullFrequencies));

    std::vector<CString> substitutes;
    for (cstr code : Split(VELSGetLoginInfo(LoginItem::Exchanges), ',', EmptyParts::Skip)) {
        // A code that maps to 0 is left out: if A maps to 0, B to 7 and C to 9, the module gets
        // "B:7;C:9".
        if (const int number = MapExchangeId(code))
            substitutes.push_back(fmt::format("{}:{}", code, number));
    }
    NyDSetExch(Join(substitutes, ";"));
}

}  // namespace

CString LoginResultText(int code)
{
    // Only maintenance prefers the server's own words here; LoginRefusalText prefers them for
    // every code.
    if (code == VelsResult::Maintenance && !VELSLastError().empty())
        return VELSLastError();
    return LoadString(resultTexts.contains(code) ? resultTexts.at(code) : IDS_LOGIN_FAILED);
}

CString LoginRefusalText(int code)
{
    const CString reason = VELSLastError();
    return reason.empty() ? LoginResultText(code) : reason;
}

bool IsServerFault(int code)
{
    // Relies on the numeric order of VelsResult: a listed code below NoRight concerns the user's
    // login, so another server would not help.
    return code >= VelsResult::NoRight || !resultTexts.contains(code);
}

const MessageMap CMgrVels::s_messages{&CWnd::s_messages, {{WM_LOGIN_EVENT, &CMgrVels::OnLoginEvent}}};

bool CMgrVels::InitPre()
{
    if (!VELSInitData2())
        return false;
    m_configured = CLoginInfo::Load(GetConfig().GetInstallFolder());
    for (const LoginServerEntry& server : m_configured.servers)
        VELSAddIP(server.address + "//" + server.path, server.name, server.extra, server.isBackup);
    return true;
}

bool CMgrVels::AttachModule()
{
    if (!VELSPInit(m_hWnd) || !VELSRegister(APPID, VELSGetNewID(APPID)))
        return false;
    m_servers = VELSGetVELSInfo();
    const int last = GetUserReg().Load("Setting", "LastHostIdx", 0);
    // The list may have changed since the index was stored. With three servers, a stored 3 or -1
    // becomes 0, and a stored 2 is kept unless that server is now a backup. The range is tested
    // before the list is accessed.
    m_selected = last >= 0 && last < std::ssize(m_servers) && !m_servers[last].isBackup ? last : 0;
    VELSDefaultLogin(LoadCachedLogin());
    VELSSetMsgInfoCallback([] { return GetUserProfile().SysMsgSeq; });
    // GetSelectedServer needs at least one server, or its at() would throw.
    return !m_servers.empty();
}

void CMgrVels::TermPre()
{
    VELSLogout(nullptr);
    VELSPFini();
}

void CMgrVels::TermPos()
{
    VELSFiniData();
}

int CMgrVels::GetState() const
{
    return VELSGetConnState();
}

void CMgrVels::SetState(int state)
{
    if (state == GetState())
        return;
    VELSSetConnState(state);
    Host().OnConnStateChanged(state);
}

void CMgrVels::SelectServer(int index)
{
    m_selected = index;
    // A backup server is chosen for this run only; the next start returns to the last regular one.
    if (!GetSelectedServer().isBackup)
        GetUserReg().Save("Setting", "LastHostIdx", index);
}

bool CMgrVels::HandleConn(cstr user, cstr password)
{
    GetUserReg().Save("Settings", "LastServer", GetSelectedServer().address);
    GetUserReg().Save("Settings", "LastPath", GetSelectedServer().path);
    // True means only that the login was sent. If it was not, the flag stays false and no answer
    // is expected.
    m_awaitsAnswer = VELSLogin(m_hWnd, user, password);
    if (!m_awaitsAnswer)
        MainLog().Error("** Login ** Vels HandleConn: VELSLogin() Failed");
    return m_awaitsAnswer;
}

void CMgrVels::AnnounceLoginResult(int code)
{
    const VELS_NOTIFY notice{.kind = VelsNotify::Connection, .code = code};
    SendToListeners(WM_LOGIN_EVENT, notice.kind, reinterpret_cast<LPARAM>(&notice));
}

CMgrVels::Outcome CMgrVels::TakeLoginResult()
{
    // System messages that the user has read on this machine stay read.
    GetUserProfile().LoadSeenMessages(GetLoginUser());
    // The higher number wins: with 120 stored and 100 from the server, it stays 120.
    GetUserProfile().SysMsgSeq =
        std::max(GetUserProfile().SysMsgSeq, ToInt(VELSGetLoginInfo(LoginItem::MessageSequence)));
    if (GetUserValue("EXCHAUTH").empty())
        return Outcome::NoRights;
    // The flag is never cleared, because TakeDataSet has already stored the new name and would
    // report no difference at the next login, although the old symbols are still loaded.
    m_isRestartNeeded |= TakeDataSet();
    if (m_isRestartNeeded)
        return Outcome::RestartNeeded;
    TellQuoteModuleOfLogin();
    GetVelcMgr().quoteApi.ApplyLimits();
    LoadExchAuthSet();
    SaveCachedLogin();
    if (IsOrderRouterAvailable())
        GetMgrTOR().Connect();
    return Outcome::Ready;
}

void CMgrVels::Disconnect()
{
    // Makes OnConnectionResult ignore an answer that is already on its way.
    m_awaitsAnswer = false;
    VELSAbort();
    VELSLogout(m_hWnd);
    GetMgrTOR().Disconnect();
    m_isPasswordChangeDemanded = false;
    SetState(ConnState::Out);
}

bool CMgrVels::ChangePwd(cstr newPassword)
{
    if (!VELSChangePwd(newPassword))
        return false;
    m_isPasswordChangeDemanded = false;
    // The session gets the new password only after the server has accepted it.
    GetVelcMgr().session.TakeNewPassword(newPassword);
    return true;
}

void CMgrVels::SetAppInitState(int state)
{
    VELSAppInitState(state);
    VELSCall("", -1, VelsCall::AppInitState, "");
}

void CMgrVels::VersionCheck()
{
    VELSVersionCheck();
}

void CMgrVels::MessageCheck()
{
    VELSMessageCheck();
}

void CMgrVels::OnLoginEvent(int type, LPARAM value)
{
    // For this type the value is the result code itself; for the others it is a handle that
    // VELSGetNotify must resolve.
    if (type == VelsNotify::Connection)
        return OnConnectionResult(static_cast<int>(value));

    const VELS_NOTIFY notice = VELSGetNotify(value);
    switch (type) {
    case VelsNotify::DuplicateUser: return EndSession(LoginResultText(VelsResult::Duplicate));
    case VelsNotify::Offline: return EndSession(LoginResultText(VelsResult::Maintenance));
    case VelsNotify::RightsChanged:
    case VelsNotify::KeyWrong: return GetVelcMgr().session.Renew();
    case VelsNotify::Configuration:
    case VelsNotify::Version:
    case VelsNotify::SystemMessages: return Host().OnLoginNews(type);
    }
    if (notice.kind != type)
        return;
    if (type == VelsNotify::Call)
        OnServerCommand(notice);
    SendToListeners(WM_LOGIN_EVENT, type, reinterpret_cast<LPARAM>(&notice));
}

// OnConnectionResult handles the answer to a login, and notices that the session has ended. The answer to a login that
// was given up is ignored.
void CMgrVels::OnConnectionResult(int code)
{
    // Listeners learn of the logout, but m_awaitsAnswer stays as it is, so a new login that is
    // already waiting still gets its answer.
    if (code == VelsResult::LoggedOut)
        return AnnounceLoginResult(code);
    const bool hasSessionEnded = GetState() == ConnState::In && code != VelsResult::Accepted;
    // While logged in, any code but Accepted ends the session, even if no answer is awaited.
    // Otherwise a code counts only if a login is awaited and the module has finished with it.
    if (!hasSessionEnded && (!m_awaitsAnswer || VELSIsLoginUnderWay()))
        return;
    m_awaitsAnswer = false;
    if (code != VelsResult::Accepted)
        AnnounceLoginResult(code);
    GetVelcMgr().session.OnQuoteServiceAnswer(code);
}

void CMgrVels::OnServerCommand(const VELS_NOTIFY& notice)
{
    if (notice.code == VelsCall::PasswordChangeDemanded && IsTradeLoginEdition())
        return;  // in this edition the broker marks the accounts whose password must be changed
    m_isPasswordChangeDemanded |= notice.code == VelsCall::PasswordChangeDemanded;
    // A demanded password change takes this path too, so it sets the flag and also runs its
    // command. The flag lasts until ChangePwd succeeds or Disconnect is called.
    if (commandsByCall.contains(notice.code))
        Host().PostCommand(commandsByCall.at(notice.code));
    else if (notice.code == VelsCall::ShowLogin)
        Host().PostCommand(ManagerCommand::LogIn);
    else if (notice.code == VelsCall::NewPassword && !notice.text.empty())
        ChangePwd(notice.text);
    else if (notice.code == VelsCall::ReportFlags)
        SetActReportOptions(notice.text);
}
