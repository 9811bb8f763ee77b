// The user's session, for whoever has no business with the managers themselves.
#pragma once

#include "platform/core/String.h"

// True when the user logs in to the broker rather than to the quote service.
bool IsTradeLoginEdition();

int GetLoginState();  // a ConnState
bool IsLoggedIn();    // true also while a login is under way
cstr GetLoginUser();  // user of the last login

// False after an automatic login on the same day: its windows would say nothing new, and take the next key of an order
// that is being typed.
bool HasLoginNews();

bool IsQuoteDataFlowing();

// Logs out without a question.
void Logout();
// Logs out and tells the user why.
void EndSession(cstr reason);
// Runs the user's command: opens the login dialog, or asks and logs out.
void LoginOrLogout();
// Logs out and in again with the same name and password.
void DoRelogin();

// The state of the order router; 0: the user has none.
int GetOrderRouterState();
bool IsOrderRouterAvailable();
bool HasMatchReports();  // not every router tells of matches
