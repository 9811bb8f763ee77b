#pragma once

#include "platform/web/WebFetch.h"

struct BrowserPage {
    WebRequest request;
    CString title;  // empty: the page's title
    // The source of a function that is run once, apart from the page's scripts, if the first page is of that server.
    CString firstScript;
    std::vector<CString> arguments;
    bool isPersonal = false;  // shows what only the logged-in user may see
    bool isNotice = false;    // a few lines: small, clear of what orders are given in, one window for each address
};

// Opens a browser window like IEBrowser does.
BOOL OpenBrowser(BrowserPage page);
void ClosePersonalBrowsers();

inline namespace CVelcUtil {

// Opens a browser window of the program; FALSE for what is no web address. The headers (lines "Name: value") go only
// to that address's server. Without a title the window takes the page's.
BOOL IEBrowser(cstr url, cstr headers = "", cstr title = "");

}  // namespace CVelcUtil
