// Encodes values for the bodies of requests and for XML, byte by byte. Big5 text is safe: none of its bytes equals a
// special character.
#pragma once

#include "platform/core/String.h"

namespace Ts {

CString UrlEncode(std::string_view value);
CString UrlDecode(std::string_view value);  // a "%" without two hex digits after it stays unchanged

void AppendField(std::string& form, std::string_view name, std::string_view value);

void AppendEscapedXml(std::string& xml, std::string_view text);
CString EscapeXml(std::string_view text);

}  // namespace Ts
