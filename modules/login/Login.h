// Life of the login module, the login itself and the notices. Any thread may call, unless said otherwise.
#pragma once

#include "modules/login/LoginTypes.h"

#include <functional>
#include <optional>

class ILoginServer;

// Start, in this order. Without a server of VELSAddIP, the list holds the embedded one.
BOOL VELSInitData2();                                                       // with the login server of GetServers
BOOL VELSInitData2(std::shared_ptr<ILoginServer> server);                   // with any other login server
void VELSAddIP(cstr addressAndPath, cstr name, cstr extra, BOOL isBackup);  // "address//path"
BOOL VELSPInit(HWND window);  // gets every notice but the result of a login that names another window
int VELSGetNewID(cstr applicationId);
BOOL VELSRegister(cstr applicationId, int id);

// End, in this order. Nothing is posted after VELSPFini.
void VELSPFini();
void VELSFiniData();

std::vector<LoginServerEntry> VELSGetVELSInfo();

// Takes the items of the last session from its result XML. It is no login, and changes nothing during one.
BOOL VELSDefaultLogin(cstr resultXml);

// Main thread. TRUE: started; the result is posted once, as VelsNotify::Connection, to that window only.
// Items, values and rights are ready by then. An earlier login ends silently.
BOOL VELSLogin(HWND window, cstr user, cstr password);
void VELSAbort();  // gives up a login under way; no result is posted any more

// Main thread. If there was a login, that window, unless null, gets VelsResult::LoggedOut. Items and rights stay.
void VELSLogout(HWND window);

BOOL VELSIsLogin();  // while a login runs or holds
BOOL VELSIsLoginUnderWay();
CString VELSLastError();  // the server's words on the last refusal; may be empty
BOOL VELSChangePwd(cstr newPassword);

// A user whom the login dialog may fill in: he needs no set-up. Empty once his password is no longer the well-known
// one.
std::optional<DemoLogin> VELSGetDemoLogin();

// The connection's state, which the module only keeps for the client.
int VELSGetConnState();
void VELSSetConnState(int state);
int VELSGetAppInitState();
void VELSAppInitState(int state);

// Posts a VelsCall code as VelsNotify::Call, also to the caller itself. "" and -1 address every program.
BOOL VELSCall(cstr applicationId, int id, int code, cstr text);

// Takes the record of a posted notice; an unknown or used handle gives VelsNotify::Invalid.
VELS_NOTIFY VELSGetNotify(LPARAM handle);

// Answers of the program to the checks below, on their caller's thread: the installed version of a component ("1.2.30";
// empty: not installed), and the sequence of the newest system message that the user has seen.
void VELSSetVerInfoCallback(std::function<CString(cstr component)> installedVersion);
void VELSSetMsgInfoCallback(std::function<int()> seenSequence);
// The time of a configuration file, as "yyyymmddhhmmss".
void VELSSetCfgInfoCallback(std::function<CString(cstr file)> fileTime);

// The answers come as VelsNotify::Version, Configuration (only when there is one) and SystemMessages;
// VELSGetUpdateInfo then has their lists.
void VELSVersionCheck();
void VELSMessageCheck();
void VELSMessageConfirm(UINT sequence);
std::vector<UpdateGroup> VELSGetUpdateInfo();
std::string VELSGetFileKey();  // PEM key for the signatures of downloads; may be empty
