#pragma once

#include "platform/core/String.h"

// True when a host, with or without its port, names this machine: "localhost", "[::1]" or an address of 127.0.0.0/8.
inline bool IsLoopbackHost(cstr host)
{
    const std::size_t colon = host.find(':', host.starts_with('[') ? host.find(']') : 0);
    if (colon != CString::npos && !ParseNumber<unsigned>(host.substr(colon + 1)))
        return false;
    const CString name = host.substr(0, colon);
    const std::vector<CString> numbers = Split(name, '.');
    const auto isByte = [](cstr text) { return ParseNumber<unsigned char>(text).has_value(); };
    return EqualsNoCase(name, "localhost") || name == "[::1]"
           || (numbers.size() == 4 && numbers[0] == "127" && std::ranges::all_of(numbers, isByte));
}
