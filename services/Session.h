// Functions about the user's session, for code that need not know the service managers.
#pragma once

#include "platform/core/String.h"

// True when the user logs in to the broker rather than to the quote service.
bool IsTradeLoginEdition();

int GetLoginState();  // returns a ConnState
bool IsLoggedIn();    // true when the user is logged in, and also while a login is under way
cstr GetLoginUser();  // the user who logged in last

// True when windows may open that tell the user something new. After an automatic login on the same day they would show
// nothing new, and could catch the keys of an order that he is typing.
bool HasLoginNews();

bool IsQuoteDataFlowing();

// Logs the user out because he wants it. Asks nothing.
void Logout();
// Ends the session because a server wants it, and tells the user why. His touch orders wait for him.
void EndSession(cstr reason);
// If the user is logged in, asks him and logs out. Otherwise opens the login dialog.
void LoginOrLogout();
// Logs out and in again with the same name and password.
void DoRelogin();

// Returns the state of the order router; 0: the user has none.
int GetOrderRouterState();
bool IsOrderRouterAvailable();
bool HasMatchReports();  // true when the order router reports matches, which not all do
