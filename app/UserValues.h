// Rights and values of the login, in the forms that menus, pages and web content ask for.
#pragma once

#include "platform/core/String.h"

// "EXCHAUTH", "REALTIMEEXCHAUTH", "USERIDFULL", "FEATURES" ...; empty for an unknown key and before a login.
CString GetUserValue(cstr key);

// "APPVERSION", "APPID", "UserDataPath" ...; empty for an unknown key.
CString GetAppInfo(cstr key);

// Take ";FUNC:name" off the end of a command and answer whether the user may use that function. IsFuncAllowed also
// counts the user's features.
bool IsUIFuncAllowed(CString& command);
bool IsFuncAllowed(CString& command);
bool HasUIFunc(cstr name);

// The exchange whose data stand in for another's; 0: none.
int MapExchangeId(cstr exchange);

// Is the user entitled to the exchange's data? From any thread, as of the last LoadExchAuthSet.
bool IsExchAuthorized(int exchange);
void LoadExchAuthSet();

// Has the first refresh of this run, which follows the first login, ended?
bool GetAppInitFlag();
