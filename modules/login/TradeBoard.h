// The board on which the trade side publishes accounts and holdings for the rest of the program. Any thread; FALSE for
// an unknown service or account.
#pragma once

#include "modules/login/LoginTypes.h"

#include <optional>

BOOL VELSAddTS(const VELS_TSINFO& service);
BOOL VELSAddTSAccount(cstr tsid, const VELS_ACCOUNTINFO& account);
BOOL VELSClearTSAccount(cstr tsid);
std::vector<VELS_ACCOUNTINFO> VELSGetTSAccounts(cstr tsid);

// Setters that post VelsNotify::TradeStatus and Holdings; holdings only when the list has changed.
BOOL VELSSetTSStatus(cstr tsid, BOOL isLoggedIn);
BOOL VELSSetAccountHolding(cstr tsid, cstr accountId, int accountKind, cstr symbols);
