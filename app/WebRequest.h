#pragma once

#include "platform/core/String.h"

// How the program names the user to its content server: the same values as headers and as cookies.
struct WebIdentity {
    CString headers;  // lines "Name: value\r\n"
    std::vector<std::pair<CString, CString>> cookies;
};

// An address of the content server that was made while it had no port.
CString WithPresentPort(CString url);

// Nothing before a login, and for an address on any other server: the values hold the session's key.
std::optional<WebIdentity> BuildWebRequestHeaders(cstr url);
