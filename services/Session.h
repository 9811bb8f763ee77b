// The user's session, for whoever has no business with the managers themselves.
#pragma once

#include "platform/core/String.h"

// Does the user log in to the broker rather than to the quote service?
bool IsTradeLoginEdition();

int GetLoginState();  // a ConnState
bool IsLoggedIn();    // also while a login is under way
cstr GetLoginUser();  // of the last login

// What a login tells its user stands in windows. Those of an automatic one would take the next digit of an order,
// and on the same day say nothing new.
bool HasLoginNews();

bool IsQuoteDataFlowing();

// Without a question.
void Logout();
// The same, and tells the user why.
void EndSession(cstr reason);
// What the user's commands do: opens the login dialog, or asks and logs out.
void LoginOrLogout();
// Out and in again with the same name and password.
void DoRelogin();

// 0: the user has no order router.
int GetOrderRouterState();
bool IsOrderRouterAvailable();
bool HasMatchReports();  // not every router tells of matches
