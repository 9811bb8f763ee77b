// Starts and ends the login module, logs in and out, and delivers notices. Any thread may call, unless a comment says
// otherwise.
#pragma once

#include "modules/login/LoginTypes.h"

#include <functional>
#include <optional>

class ILoginServer;

// To start the module, call these functions in this order. Each call of VELSAddIP adds a server to the result of
// VELSGetVELSInfo. Without any, the result contains only the server given to VELSInitData2.
BOOL VELSInitData2();                                      // with the login server of GetServers
BOOL VELSInitData2(std::shared_ptr<ILoginServer> server);  // with any other login server
// The first argument has the form "address//path"
void VELSAddIP(cstr addressAndPath, cstr name, cstr extra, BOOL isBackup);
BOOL VELSPInit(HWND window);  // `window` gets all notices, except the results of a VELSLogin that names another window
int VELSGetNewID(cstr applicationId);
BOOL VELSRegister(cstr applicationId, int id);

// To end the module, call these functions in this order. Nothing is posted after VELSPFini.
void VELSPFini();
void VELSFiniData();

std::vector<LoginServerEntry> VELSGetVELSInfo();
int VELSApCount();  // number of registered programs that use the module

// VELSDefaultLogin reads the values that an earlier login has granted from its stored result, without logging in. It
// does nothing while a user is logged in or a login is in progress.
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

// Whether the client is logged out, logging in or logged in, as a ConnState. The client sets it; the module only stores
// it.
int VELSGetConnState();
void VELSSetConnState(int state);
int VELSGetAppInitState();
void VELSAppInitState(int state);

// Sends a VelsCall code with a text to one program or, with "" and -1, to all. They get it as VelsNotify::Call, and so
// does the caller.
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

// VELSVersionCheck posts VelsNotify::Version, and then Configuration if the server has newer configuration files.
// VELSMessageCheck posts SystemMessages. When such a notice arrives, VELSGetUpdateInfo returns the components, files or
// messages that it is about.
void VELSVersionCheck();
void VELSMessageCheck();
void VELSMessageConfirm(UINT sequence);
std::vector<UpdateGroup> VELSGetUpdateInfo();
std::string VELSGetFileKey();  // PEM key for the signatures of downloads; may be empty
