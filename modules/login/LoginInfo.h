// Values that the last login has granted. Any thread may ask, also before a login; unknown values are empty.
#pragma once

#include "modules/login/LoginTypes.h"

// VELSGetLoginInfo and VELSGetUserInfo read the same table by LoginItem. `key` counts only for items that have one.
CString VELSGetLoginInfo(int item, cstr key = {});
CString VELSGetUserInfo(int item, cstr key = {});
void VELSSetLoginInfo(int item, cstr text);
void VELSSetUserInfo(int item, cstr text, cstr key = {});

// Named values, without their tags; names are matched without regard to case.
CString VELSGetUserExtraValue(cstr name);
CString VELSGetExtraValue(cstr name);

// A trade login hands its values over as texts with one tag a name: "<RTVer>3</RTVer><MultiUID>5</MultiUID>".
BOOL VELSSetExtra(cstr taggedValues);
BOOL VELSSetTradeExtra(cstr taggedValues);
BOOL VELSSetUserExtra(cstr taggedValues);

std::vector<LoginRight> VELSGetLoginInfoAuth(RightKind kind);
QuoteServers VELSGetNyDSInfo();
CString VELSGetHtmlHost();
TORInfo VELSGetTORInfo();

// Choose a server group, by name or any other one. FALSE: there is none, and the client stays where it is.
BOOL VELSServerGroupDefault();
BOOL VELSServerGroupNext(cstr name);
