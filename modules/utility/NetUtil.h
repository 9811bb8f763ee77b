#pragma once

#include "platform/core/String.h"

// Absolute, http or https, with a host.
bool IsValidUrl(cstr text);

// Percent encoding; "+" is read as a blank.
CString UrlEncode(std::string_view text);
CString UrlDecode(CString text);

// The value of a name in "a=1&b=2".
std::optional<CString> GetQueryValue(std::string_view query, std::string_view name);

struct NetworkAdapter {
    CString macAddress;
    CString ipAddress;
};

// Those that are up, without the loopback.
std::vector<NetworkAdapter> GetNetworkAdapters();
