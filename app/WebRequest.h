#pragma once

#include "platform/core/String.h"

// WebIdentity tells the content server who the user is: the same values as HTTP headers and as cookies.
struct WebIdentity {
    CString headers;  // lines "Name: value\r\n"
    std::vector<std::pair<CString, CString>> cookies;
};

// Returns `url` with the content server's present host and port, in case it was made before these were known.
CString WithPresentPort(CString url);

CString GetContentServerUrl();     // "https://host:port"; with "http" only for a server on this machine
bool IsOnContentServer(cstr url);  // macros in `url` must already be replaced

// Returns the headers and cookies that tell the content server who the user is. Nothing before a login, and if `url`
// does not begin with GetContentServerUrl: other servers, and whoever listens on the way, must not get the session's
// key.
std::optional<WebIdentity> BuildWebRequestHeaders(cstr url);
