// Starts and ends the login module, logs in and out, and delivers notices. Any thread may call, unless a comment says
// otherwise.
#pragma once

#include "modules/login/LoginTypes.h"

#include <functional>
#include <optional>

class ILoginServer;

// To start the module, call these functions in this order. VELSAddIP is optional: without it, the server list contains
// the embedded server.
BOOL VELSInitData2();                                      // with the login server of GetServers
BOOL VELSInitData2(std::shared_ptr<ILoginServer> server);  // with any other login server
// The first argument has the form "address//path"
void VELSAddIP(cstr addressAndPath, cstr name, cstr extra, BOOL isBackup);
BOOL VELSPInit(HWND window);  // gets all notices, except the result of a VELSLogin that names another window
int VELSGetNewID(cstr applicationId);
BOOL VELSRegister(cstr applicationId, int id);

// To end the module, call these functions in this order. Nothing is posted after VELSPFini.
void VELSPFini();
void VELSFiniData();

std::vector<LoginServerEntry> VELSGetVELSInfo();

// Reads the values of the last session from its stored result. Does not log in, and has no effect during a login.
BOOL VELSDefaultLogin(cstr resultXml);

// For the main thread. TRUE: the login has begun. The result is posted to `window` only, once, as
// VelsNotify::Connection; all items, values and rights can be read by then. An earlier login ends without a notice.
BOOL VELSLogin(HWND window, cstr user, cstr password);
void VELSAbort();  // cancels a login in progress; its result is not posted

// For the main thread. If a user was logged in, `window` gets VelsResult::LoggedOut, unless it is null. Items and
// rights stay readable.
void VELSLogout(HWND window);

BOOL VELSIsLogin();  // also TRUE while a login is in progress
BOOL VELSIsLoginUnderWay();
CString VELSLastError();  // the server's words on the last refusal; may be empty
BOOL VELSChangePwd(cstr newPassword);

// The demo user, whose name and password the login dialog can fill in. Empty once his password has been changed.
std::optional<DemoLogin> VELSGetDemoLogin();

// The client's connection state. The module only stores it.
int VELSGetConnState();
void VELSSetConnState(int state);
int VELSGetAppInitState();
void VELSAppInitState(int state);

// Posts VelsNotify::Call with this code and text, also to the caller itself. "" and -1 address every program.
BOOL VELSCall(cstr applicationId, int id, int code, cstr text);

// Returns the posted notice and forgets it. An unknown or used handle gives VelsNotify::Invalid.
VELS_NOTIFY VELSGetNotify(LPARAM handle);

// Sets the functions that tell VELSVersionCheck and VELSMessageCheck what the user already has: the installed version
// of a component ("1.2.30"; empty: not installed), and the number of the newest system message that he has seen. They
// are called on the thread that runs the check.
void VELSSetVerInfoCallback(std::function<CString(cstr component)> installedVersion);
void VELSSetMsgInfoCallback(std::function<int()> seenSequence);
// Sets `fileTime`, which returns the time of the user's configuration file as "yyyymmddhhmmss".
void VELSSetCfgInfoCallback(std::function<CString(cstr file)> fileTime);

// Each check posts its result: VelsNotify::Version, Configuration (only if a file is newer) or SystemMessages.
// VELSGetUpdateInfo then returns the list.
void VELSVersionCheck();
void VELSMessageCheck();
void VELSMessageConfirm(UINT sequence);
std::vector<UpdateGroup> VELSGetUpdateInfo();
std::string VELSGetFileKey();  // PEM key for the signatures of downloads; may be empty
