// Values that the last login has granted. Any thread may ask, also before a login; unknown values are empty.
#pragma once

#include "modules/login/LoginTypes.h"

// Returns a value that the login has granted. `item` is a LoginItem. `key` matters only for items that have several
// values. VELSGetLoginInfo and VELSGetUserInfo return the same.
CString VELSGetLoginInfo(int item, cstr key = {});
CString VELSGetUserInfo(int item, cstr key = {});
void VELSSetLoginInfo(int item, cstr text);
void VELSSetUserInfo(int item, cstr text, cstr key = {});

// Adds what the login server has left out. Values that it has granted stay.
void VELSCompleteLogin(const LoginGrant& further);

// Returns a named value. Upper and lower case in the name make no difference.
CString VELSGetUserExtraValue(cstr name);
CString VELSGetExtraValue(cstr name);

// Adds the named values that a trade login sends as a text with one tag for each:
// "<RTVer>3</RTVer><MultiUID>5</MultiUID>".
BOOL VELSSetExtra(cstr taggedValues);
BOOL VELSSetTradeExtra(cstr taggedValues);
BOOL VELSSetUserExtra(cstr taggedValues);

std::vector<LoginRight> VELSGetLoginInfoAuth(RightKind kind);
QuoteServers VELSGetNyDSInfo();
CString VELSGetHtmlHost();
TORInfo VELSGetTORInfo();

// Chooses the server group for the next connection, whose servers VELSGetNyDSInfo then returns: the first group, or the
// next one with this name. FALSE: there is
// none, and nothing changes.
BOOL VELSServerGroupDefault();
BOOL VELSServerGroupNext(cstr name);
