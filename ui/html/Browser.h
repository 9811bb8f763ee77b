#pragma once

#include "platform/web/WebFetch.h"

struct BrowserPage {
    WebRequest request;
    CString title;  // title of the window; empty: that of the web page
    // A JavaScript function that is run once, separately from the page's own scripts, if the first page comes from the
    // requested server.
    CString firstScript;
    std::vector<CString> arguments;
    bool isPersonal = false;  // shows what only the logged-in user may see
    bool isNotice = false;    // a short message: opens small, beside the order windows, and only once for each address
};

// Opens a window of the program for a web page, like IEBrowser.
BOOL OpenBrowser(BrowserPage page);
void ClosePersonalBrowsers();

inline namespace CVelcUtil {

// Shows a web page in a window of the program; FALSE: `url` is no web address. The headers (lines "Name: value") are
// sent only to the server of `url`. Without a title, the window has that of the page.
BOOL IEBrowser(cstr url, cstr headers = "", cstr title = "");

}  // namespace CVelcUtil
