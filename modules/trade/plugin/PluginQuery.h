#pragma once

#include "protocol/plugin/TSObj.h"

// Sends a query, and a second one if the plug-in asks for a follow-up. True when there is a result. Not for orders,
// which must never be sent again automatically.
bool QueryPlugin(Ts::ITSObj& plugin, const Ts::AccountEntry& account, Ts::RequestEcho query, CString& resultXml,
                 Ts::ResultHolder& holder);
