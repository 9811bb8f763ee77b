// Rights and values of the login, in the forms that menus, pages and web content ask for.
#pragma once

#include "platform/core/String.h"

// Returns a value of the login: `key` is "EXCHAUTH", "REALTIMEEXCHAUTH", "USERIDFULL", "FEATURES" ... Empty for an
// unknown key, and before a login.
CString GetUserValue(cstr key);

// Returns the name of the set of symbols that the login grants, or the common one.
CString GetDataSet();

// Returns a fact about the program: `key` is "APPVERSION", "APPID", "UserDataPath" ... Empty for an unknown key.
CString GetAppInfo(cstr key);

// IsUIFuncAllowed and IsFuncAllowed remove ";FUNC:name" from the end of a command, and return whether the user may use
// that function. IsFuncAllowed also looks at the user's features.
bool IsUIFuncAllowed(CString& command);
bool IsFuncAllowed(CString& command);
bool HasUIFunc(cstr name);

// Returns the number of the exchange whose data the user gets in place of those of `exchange`; 0 if he gets its own.
int MapExchangeId(cstr exchange);

// True if the user may see the exchange's data, as of the last LoadExchAuthSet. Callable from any thread.
bool IsExchAuthorized(int exchange);
void LoadExchAuthSet();

// True once the quote service's system data were loaded in this run of the program. The first login does this.
bool GetAppInitFlag();
