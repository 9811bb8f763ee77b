#pragma once

#include "platform/core/String.h"

// How the program names the user to its content server: the same values as headers and as cookies.
struct WebIdentity {
    CString headers;  // lines "Name: value\r\n"
    std::vector<std::pair<CString, CString>> cookies;
};

// Addresses that were made before the content server's port was known get the present host and port.
CString WithPresentPort(CString url);

// Returns nothing before a login, and for addresses on other servers, which must not get the session's key.
std::optional<WebIdentity> BuildWebRequestHeaders(cstr url);
