#pragma once

#include "platform/core/Types.h"
#include "protocol/feed/Channels.h"

#include <vector>

// Fetches parts of the symbol directory again. Call these functions between NyDRefreshBegin and NyDRefreshEnd: they
// wait for the server and return what they have fetched. `mask` is a combination of RefreshItem values.

BOOL NyDRefreshBegin(const CString& server, const CString& key);  // FALSE: another refresh is open
unsigned NyDRefreshSetting(unsigned mask);
std::vector<int> NyDRefreshSymbol(const std::vector<int>& exchanges);
BOOL NyDRefreshGroup();
void NyDRefreshAbort();  // for any thread: ends the fetch that is running, and makes later ones do nothing
void NyDRefreshEnd();
