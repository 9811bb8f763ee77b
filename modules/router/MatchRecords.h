#pragma once

#include "modules/trade/BrokerLink.h"

// Converts the new reports in `update` to the order router's text records: type "10" for securities, "11" for futures
// and options.
std::vector<CString> MatchRecordsOf(const AccountUpdate& update, cstr accountNumber);
