// The engine that runs the scripts of web pages, in processes of its own. Main thread only.
#pragma once

#include "platform/core/String.h"

void AllowWebEngine(bool isAllowed);  // false: all pages are shown as rich text
void StartWebEngine();                // call this at the program's start, so that the first web page need not wait

// Sets the cookies that trusted pages of this server send. Scripts cannot read them.
void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies);
void ForgetWebSession();  // deletes the cookies, and all that pages have stored
