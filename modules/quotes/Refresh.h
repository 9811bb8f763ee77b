#pragma once

#include "platform/core/Types.h"
#include "protocol/feed/Channels.h"

#include <vector>

// Fetches parts of the directory anew, between NyDRefreshBegin and NyDRefreshEnd. The calls wait for
// the server, and answer what has been refreshed. Masks are made of RefreshItem.

BOOL NyDRefreshBegin(const CString& server, const CString& key);  // FALSE: another refresh is open
unsigned NyDRefreshSetting(unsigned mask);
std::vector<int> NyDRefreshSymbol(const std::vector<int>& exchanges);
BOOL NyDRefreshGroup();
void NyDRefreshAbort();  // from any thread: the call that runs returns soon, and the rest fetch nothing
void NyDRefreshEnd();
