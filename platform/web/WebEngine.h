// The script engine as a whole. Where it cannot start it ends the process that tried, so another process tries first;
// until that has succeeded, and where it has not, none of the engine is loaded. Main thread only.
#pragma once

#include "platform/core/String.h"

void AllowWebEngine(bool isAllowed);  // false: all pages are shown as rich text
void StartWebEngineProbe();           // ahead of need; the first page would start it otherwise

// For trusted pages of that server. Scripts cannot read them.
void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies);
void ForgetWebSession();  // deletes the cookies, and all that pages have stored
