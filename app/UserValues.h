// Rights and values of the login, in the forms that menus, pages and web content ask for.
#pragma once

#include "platform/core/String.h"

// Returns a value of the login: `key` is "EXCHAUTH", "REALTIMEEXCHAUTH", "USERIDFULL", "FEATURES" ... Empty for an
// unknown key, and before a login.
CString GetUserValue(cstr key);

// Returns a fact about the program: `key` is "APPVERSION", "APPID", "UserDataPath" ... Empty for an unknown key.
CString GetAppInfo(cstr key);

// IsUIFuncAllowed and IsFuncAllowed remove ";FUNC:name" from the end of a command, and return whether the user may use
// that function. IsFuncAllowed also looks at the user's features.
bool IsUIFuncAllowed(CString& command);
bool IsFuncAllowed(CString& command);
bool HasUIFunc(cstr name);

// Returns the number of the exchange that provides the data for `exchange`; 0: no other one does.
int MapExchangeId(cstr exchange);

// True if the user may see the exchange's data, as of the last LoadExchAuthSet. Callable from any thread.
bool IsExchAuthorized(int exchange);
void LoadExchAuthSet();

// True once the system data have been refreshed in this run, which the first login starts.
bool GetAppInitFlag();
