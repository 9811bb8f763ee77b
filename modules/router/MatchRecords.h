#pragma once

#include "modules/trade/BrokerLink.h"

// The news of an update as records of type "10" (securities) or "11" (futures and options), under that account number.
std::vector<CString> MatchRecordsOf(const AccountUpdate& update, cstr accountNumber);
