/*
 * Runs the login session and tells the client's windows about it. VELSLogin starts RunLogin on a
 * single worker thread, which asks the server, stores the answer in the state and posts the
 * result; EndLogin stops that thread and logs out. The checks for versions, files and messages
 * fetch lists from the server, drop what the client already has and deliver the rest through
 * AnswerCheck. All of them share the state behind TheLoginState, and the server is called while
 * that state is not locked. VELSInitData2 must come first, because it replaces the whole state,
 * including window, registration and callbacks.
 */
#include "modules/login/Login.h"

#include "modules/login/CachedLogin.h"
#include "modules/login/LoginInfo.h"
#include "modules/login/LoginState.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Secret.h"
#include "protocol/servers/Servers.h"

#include <thread>

namespace {

// The return type `auto` drops references, so callers get a copy and not a reference into the
// state after it is unlocked.
template <class Use>
auto WithState(Use use)
{
    return TheLoginState().With(use);
}

std::jthread& LoginWorker()
{
    static std::jthread worker;
    return worker;
}

// Expects the caller to hold the state. The first message raises the flag and posts one check;
// further ones find the flag up and return.
void CheckMessagesSoon(LoginState& state)
{
    if (std::exchange(state.isMessageCheckPosted, true))
        return;
    PostCall(state.window, [] {
        // Lowers the flag before the check asks the server. A message that arrives during the
        // check then posts another one instead of being missed.
        WithState([](LoginState& later) { later.isMessageCheckPosted = false; });
        VELSMessageCheck();
    });
}

// Given to the server as the handler of a login. News about messages, versions and configurations
// becomes a posted check; anything else goes to the module's window as type and code, with the
// text kept for VELSLastError. It only posts here, since the state is locked.
void OnSessionEnded(int type, int code, cstr text)
{
    WithState([&](LoginState& state) {
        if (type == VelsNotify::SystemMessages)
            return CheckMessagesSoon(state);
        if (type == VelsNotify::Version || type == VelsNotify::Configuration)
            return PostCall(state.window, VELSVersionCheck);
        state.lastError = text;
        PostMessage(state.window, WM_LOGIN_EVENT, type, code);
    });
}

// Body of the worker thread. The slow call to the server runs without the lock, and its answer is
// then stored and posted in one locked step.
void RunLogin(std::stop_token stop, const std::shared_ptr<ILoginServer>& server, HWND window, cstr user, cstr password)
{
    const CString applicationId = WithState([](const LoginState& state) { return state.applicationId; });
    LoginAnswer answer = server->LogIn(user, password, applicationId, OnSessionEnded, stop);
    WithState([&](LoginState& state) {
        // VELSAbort requests the stop under the same lock. So a result is either stored and posted
        // completely before the stop, or not at all.
        if (stop.stop_requested())
            return;
        const bool isAccepted = answer.code == VelsResult::Accepted;
        state.loginState = isAccepted ? ConnState::In : ConnState::Out;
        state.lastError = answer.text;
        // The grant is in place before the notice is posted, so the window can read it on arrival.
        // A refused login leaves the earlier grant as it was.
        if (isAccepted)
            state.TakeOver(std::move(answer.grant));
        PostMessage(window, WM_LOGIN_EVENT, VelsNotify::Connection, answer.code);
    });
    // VELSCall locks the state itself, so this comes after the locked step. The empty name and -1
    // address every program.
    if (answer.mustChangePassword && !stop.stop_requested())
        VELSCall("", -1, VelsCall::PasswordChangeDemanded, "");
}

// Logs the user out, or stops a login in progress. False when there was neither.
bool EndLogin()
{
    // Assigning to a jthread requests a stop and waits for the old thread, so RunLogin has
    // returned before the server logs out. Do not call EndLogin with the state locked: RunLogin
    // needs the lock to finish, and the wait would not end.
    LoginWorker() = {};
    if (const auto server = TheLoginServer())
        server->LogOut();
    // The exchange reports the state before the logout, so a second call in a row returns false
    // and VELSLogout posts no second notice.
    return WithState(
        [](LoginState& state) { return std::exchange(state.loginState, ConnState::Out) != ConnState::Out; });
}

// Field 1 of an entry is its version. With "1.9" installed, 1.10 stays while 1.9.0 and 1.8.77 go;
// a component without remaining entries is dropped.
void KeepNewerVersions(std::vector<UpdateGroup>& components, const std::function<CString(cstr)>& installedVersion)
{
    for (UpdateGroup& component : components) {
        const CString installed = installedVersion(component.name);
        std::erase_if(component.entries, [&](const auto& entry) { return !VerStrLarger(entry[1], installed); });
    }
    std::erase_if(components, [](const UpdateGroup& component) { return component.entries.empty(); });
}

// Unlike versions, the times are looked up for each entry. Texts of the form yyyymmddhhmmss have a
// fixed width, so comparing them as text gives the order in time. An equal time counts as present,
// and an empty one lets every dated entry stay.
void KeepNewerFiles(std::vector<UpdateGroup>& groups, const std::function<CString(cstr)>& fileTime)
{
    for (UpdateGroup& group : groups)
        std::erase_if(group.entries, [&](const auto& entry) { return entry[1] <= fileTime(entry[0]); });
    std::erase_if(groups, [](const UpdateGroup& group) { return group.entries.empty(); });
}

// Locks the state, so callers must not hold it. An empty list is delivered too.
void AnswerCheck(int type, std::vector<UpdateGroup> groups)
{
    WithState([&](const LoginState& state) {
        // Sets `updates` only at the moment when the window is told of them. Otherwise another check could replace them
        // before the window has read them.
        PostCall(state.window, [window = state.window, type, groups = std::move(groups)] {
            WithState([&](LoginState& later) { later.updates = groups; });
            // Sends instead of posting, so the window has handled the notice before a later posted
            // call can replace `updates`. The lock is released by then, because the handler reads
            // the list with VELSGetUpdateInfo.
            SendMessage(window, WM_LOGIN_EVENT, type);
        });
    });
}

}  // namespace

BOOL VELSInitData2()
{
    const std::shared_ptr<IServers> servers = GetServers();
    return servers && VELSInitData2(servers->OpenLoginServer());
}

// A null server leaves a running module untouched. Otherwise the old session ends first, and a
// fresh state takes the place of the old one.
BOOL VELSInitData2(std::shared_ptr<ILoginServer> server)
{
    if (!server)
        return FALSE;
    VELSFiniData();
    LoginState state;
    // Must come before the server is moved into the state. It makes values such as server
    // addresses readable before any login.
    state.grant = server->GrantBeforeLogin();
    state.server = std::move(server);
    TheLoginState().Exchange(std::move(state));
    return TRUE;
}

void VELSAddIP(cstr addressAndPath, cstr name, cstr extra, BOOL isBackup)
{
    constexpr std::string_view separator = "//";
    LoginServerEntry entry{name, addressAndPath, {}, extra, isBackup != FALSE};
    // Splits at the last separator: "a//b//c" gives the address "a//b" and the path "c". Without a
    // separator the whole text is the address and the path stays empty.
    if (const std::size_t at = addressAndPath.rfind(separator); at != CString::npos) {
        entry.address = addressAndPath.substr(0, at);
        entry.path = addressAndPath.substr(at + separator.size());
    }
    WithState([&](LoginState& state) { state.serverList.push_back(entry); });
}

// Stores the window even when it returns FALSE for want of a server.
BOOL VELSPInit(HWND window)
{
    return WithState([&](LoginState& state) {
        state.window = window;
        return state.server && window;
    });
}

// Numbers start at 1 and do not depend on the name.
int VELSGetNewID(cstr)
{
    return WithState([](LoginState& state) { return ++state.lastId; });
}

// The state has room for one program, so a second registration replaces the first. That is why
// VELSApCount returns 0 or 1.
BOOL VELSRegister(cstr applicationId, int id)
{
    return WithState([&](LoginState& state) {
        state.applicationId = applicationId;
        state.registeredId = id;
        return state.server != nullptr;
    });
}

void VELSPFini()
{
    EndLogin();
    WithState([](LoginState& state) { state.window = nullptr; });
}

// EndLogin needs the server from the state, so it runs before the state is emptied.
void VELSFiniData()
{
    EndLogin();
    TheLoginState().Exchange({});
}

std::vector<LoginServerEntry> VELSGetVELSInfo()
{
    std::vector<LoginServerEntry> list = WithState([](const LoginState& state) { return state.serverList; });
    if (const auto server = TheLoginServer(); server && list.empty())
        list.push_back(server->Describe());
    return list;
}

int VELSApCount()
{
    return WithState([](const LoginState& state) { return state.registeredId < 0 ? 0 : 1; });
}

// While a login exists or is in progress, the text is not read and the result is still TRUE.
BOOL VELSDefaultLogin(cstr resultXml)
{
    return WithState([&](LoginState& state) {
        return state.loginState != ConnState::Out || ReadCachedLogin(resultXml, state.grant);
    });
}

BOOL VELSLogin(HWND window, cstr user, cstr password)
{
    const auto server = TheLoginServer();
    if (!server || !IsWindow(window))
        return FALSE;
    // The result is ignored, so the end of the earlier login is not posted.
    EndLogin();
    // Must happen before the worker starts. A quick RunLogin could otherwise store its result
    // first and have it overwritten with UnderWay.
    WithState([](LoginState& state) {
        state.loginState = ConnState::UnderWay;
        state.lastError.clear();
    });
    LoginWorker() = std::jthread(RunLogin, server, window, user, CSecret(password));
    return TRUE;
}

void VELSAbort()
{
    const bool isUnderWay = WithState([](const LoginState& state) {
        // Requests the stop inside the lock, which settles the race with RunLogin: if the login
        // was completed first, the state is no longer UnderWay and the session stays.
        LoginWorker().request_stop();
        return state.loginState == ConnState::UnderWay;
    });
    if (isUnderWay)
        EndLogin();
}

void VELSLogout(HWND window)
{
    if (EndLogin())
        PostMessage(window, WM_LOGIN_EVENT, VelsNotify::Connection, VelsResult::LoggedOut);
}

BOOL VELSIsLogin()
{
    return WithState([](const LoginState& state) { return state.loginState != ConnState::Out; });
}

BOOL VELSIsLoginUnderWay()
{
    return WithState([](const LoginState& state) { return state.loginState == ConnState::UnderWay; });
}

CString VELSLastError()
{
    return WithState([](const LoginState& state) { return state.lastError; });
}

// Success clears the last error; a failure stores the server's detail there.
BOOL VELSChangePwd(cstr newPassword)
{
    const auto server = TheLoginServer();
    const Result<> changed = server ? server->ChangePassword(newPassword) : Error();
    WithState([&](LoginState& state) { state.lastError = changed ? CString() : changed.error().detail; });
    return changed.has_value();
}

std::optional<DemoLogin> VELSGetDemoLogin()
{
    const auto server = TheLoginServer();
    return server ? server->Demo() : std::nullopt;
}

int VELSGetConnState()
{
    return WithState([](const LoginState& state) { return state.clientConnState; });
}

void VELSSetConnState(int connState)
{
    WithState([&](LoginState& state) { state.clientConnState = connState; });
}

int VELSGetAppInitState()
{
    return WithState([](const LoginState& state) { return state.appInitState; });
}

void VELSAppInitState(int initState)
{
    WithState([&](LoginState& state) { state.appInitState = initState; });
}

BOOL VELSCall(cstr applicationId, int id, int code, cstr text)
{
    return WithState([&](LoginState& state) {
        const bool isForUs =
            (applicationId.empty() || applicationId == state.applicationId) && (id == -1 || id == state.registeredId);
        // A call for another program, or CloseOthers, reports success without a notice, since
        // there is no other registered program to reach.
        if (!isForUs || code == VelsCall::CloseOthers)
            return TRUE;
        return state.Post({VelsNotify::Call, code, text});
    });
}

VELS_NOTIFY VELSGetNotify(LPARAM handle)
{
    return WithState([&](LoginState& state) { return state.notices.Take(handle).value_or(VELS_NOTIFY()); });
}

void VELSSetVerInfoCallback(std::function<CString(cstr)> installedVersion)
{
    WithState([&](LoginState& state) { state.installedVersion = std::move(installedVersion); });
}

void VELSSetMsgInfoCallback(std::function<int()> seenSequence)
{
    WithState([&](LoginState& state) { state.seenSequence = std::move(seenSequence); });
}

void VELSSetCfgInfoCallback(std::function<CString(cstr)> fileTime)
{
    WithState([&](LoginState& state) { state.fileTime = std::move(fileTime); });
}

void VELSVersionCheck()
{
    const auto server = TheLoginServer();
    if (!server)
        return;
    std::vector<UpdateGroup> components = server->Versions();
    // Takes a copy of the callback so that the client's function runs while the state is unlocked.
    // Without a callback, everything the server offers is reported.
    if (const auto installedVersion = WithState([](const LoginState& state) { return state.installedVersion; }))
        KeepNewerVersions(components, installedVersion);
    // Posted even when nothing is newer, so a check has an answer; the configuration files below
    // are announced only if some remain.
    AnswerCheck(VelsNotify::Version, std::move(components));

    std::vector<UpdateGroup> files = server->Configurations();
    if (const auto fileTime = WithState([](const LoginState& state) { return state.fileTime; }))
        KeepNewerFiles(files, fileTime);
    if (!files.empty())
        AnswerCheck(VelsNotify::Configuration, std::move(files));
}

void VELSMessageCheck()
{
    const auto seenSequence = WithState([](const LoginState& state) { return state.seenSequence; });
    // Without a callback, asks for messages after number 0.
    if (const auto server = TheLoginServer())
        AnswerCheck(VelsNotify::SystemMessages, server->SystemMessages(seenSequence ? seenSequence() : 0));
}

void VELSMessageConfirm(UINT sequence)
{
    VELSSetLoginInfo(LoginItem::MessageSequence, std::to_string(sequence));
}

std::vector<UpdateGroup> VELSGetUpdateInfo()
{
    return WithState([](const LoginState& state) { return state.updates; });
}

std::string VELSGetFileKey()
{
    const auto server = TheLoginServer();
    return server ? server->FileKey() : std::string();
}
