#pragma once

#include "protocol/plugin/TSObj.h"

// Asks the plug-in, and then once more when it asks for a follow-up. False unless there is a result by then.
// Not for orders: nothing may follow those by itself.
bool QueryPlugin(Ts::ITSObj& plugin, const Ts::AccountEntry& account, Ts::RequestEcho query, CString& resultXml,
                 Ts::ResultHolder& holder);
