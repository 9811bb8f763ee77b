#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

inline namespace CVelcUtil {

// Opens a browser window of the program; FALSE for what is no web address. The headers (lines "Name: value") go only
// to that address's server. Without a title the window takes the page's.
BOOL IEBrowser(cstr url, cstr headers = "", cstr title = "");

}  // namespace CVelcUtil
