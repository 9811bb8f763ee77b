#pragma once

#include "platform/core/String.h"

// Encodes special characters as "%" and two hex digits.
CString UrlEncode(std::string_view text);

class CUrlEncoder {
public:
    static CString Decode(CString text);  // turns "%20" and "+" into a blank, and other codes into their characters
};

// The value of a name in "a=1&b=2".
std::optional<CString> GetQueryValue(std::string_view query, std::string_view name);

struct NetworkAdapter {
    CString macAddress;
    CString ipAddress;
};

inline namespace CNetUtil {

// True for an absolute http or https address that names a host.
bool IsValidUrl(cstr text);

// The adapters that are up, without the loopback.
std::vector<NetworkAdapter> GetNetworkAdapters();

}  // namespace CNetUtil

inline namespace CVelcUtil {

// The address of the first adapter; empty without one.
CString GetLocalIP();

}  // namespace CVelcUtil
