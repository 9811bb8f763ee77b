// Values in forms and in XML. Both work on bytes: no byte of a Big5 character is one of their signs.
#pragma once

#include "platform/core/String.h"

namespace Ts {

CString UrlEncode(std::string_view value);
CString UrlDecode(std::string_view value);  // a "%" without its two digits stays

void AppendField(std::string& form, std::string_view name, std::string_view value);

void AppendEscapedXml(std::string& xml, std::string_view text);
CString EscapeXml(std::string_view text);

}  // namespace Ts
