#pragma once

#include "platform/core/String.h"

// How the program names the user to its content server: the same values as headers and as cookies.
struct WebIdentity {
    CString headers;  // lines "Name: value\r\n"
    std::vector<std::pair<CString, CString>> cookies;
};

// Returns `url` with the content server's present host and port, in case it was made before these were known.
CString WithPresentPort(CString url);

// Returns what names the user in a request to `url`. Nothing before a login, and for addresses on other servers, which
// must not get the session's key.
std::optional<WebIdentity> BuildWebRequestHeaders(cstr url);
