// Publishes the accounts and holdings of the trade services for the rest of the program. Any thread may call. FALSE for
// an unknown service or account.
#pragma once

#include "modules/login/LoginTypes.h"

#include <optional>

BOOL VELSAddTS(const VELS_TSINFO& service);
BOOL VELSAddTSAccount(cstr tsid, const VELS_ACCOUNTINFO& account);
BOOL VELSClearTSAccount(cstr tsid);
std::vector<VELS_ACCOUNTINFO> VELSGetTSAccounts(cstr tsid);

// VELSSetTSStatus posts VelsNotify::TradeStatus; VELSSetAccountHolding posts VelsNotify::Holdings if the holdings have
// changed.
BOOL VELSSetTSStatus(cstr tsid, BOOL isLoggedIn);
BOOL VELSSetAccountHolding(cstr tsid, cstr accountId, int accountKind, cstr symbols);
