/*
 * Encodes and decodes form values and escapes XML, one byte at a time. UrlEncode and UrlDecode are
 * inverses, and AppendField builds a form from encoded values.
 */
#include "protocol/envelope/Texts.h"

namespace Ts {
namespace {

bool IsLetterOrDigit(char byte)
{
    // Plain ranges do not depend on the locale, as std::isalnum does; bytes from 0x80 up are
    // neither letter nor digit.
    return (byte >= '0' && byte <= '9') || (byte >= 'A' && byte <= 'Z') || (byte >= 'a' && byte <= 'z');
}

std::optional<char> EscapeAt(std::string_view text)
{
    unsigned char byte = 0;
    // Parsing must reach the end of both digits: "%2x" stops after the 2 and is no escape.
    const bool isEscape = text.size() >= 3 && text[0] == '%'
                          && std::from_chars(text.data() + 1, text.data() + 3, byte, 16).ptr == text.data() + 3;
    return isEscape ? std::optional<char>(byte) : std::nullopt;
}

}  // namespace

CString UrlEncode(std::string_view value)
{
    CString encoded;
    for (const char byte : value) {
        if (IsLetterOrDigit(byte))
            encoded += byte;
        else
            encoded += byte == ' ' ? "+" : fmt::format("%{:02X}", static_cast<unsigned char>(byte));
    }
    return encoded;
}

CString UrlDecode(std::string_view value)
{
    CString decoded;
    while (!value.empty()) {
        const std::optional<char> escaped = EscapeAt(value);
        // The escape takes precedence, so "%2B" gives a plus sign and only a bare "+" gives a
        // space.
        decoded += escaped.value_or(value[0] == '+' ? ' ' : value[0]);
        value.remove_prefix(escaped ? 3 : 1);
    }
    return decoded;
}

void AppendField(std::string& form, std::string_view name, std::string_view value)
{
    // Only the value is encoded; the name goes in as it is.
    form += fmt::format("{}{}={}", form.empty() ? "" : "&", name, UrlEncode(value));
}

void AppendEscapedXml(std::string& xml, std::string_view text)
{
    // Reads only the input, so an "&" just written is not escaped again: "a<b" gives "a&lt;b".
    for (const char byte : text) {
        switch (byte) {
        case '&': xml += "&amp;"; break;
        case '<': xml += "&lt;"; break;
        case '>': xml += "&gt;"; break;
        case '"': xml += "&quot;"; break;
        case '\'': xml += "&apos;"; break;
        default: xml += byte;
        }
    }
}

CString EscapeXml(std::string_view text)
{
    CString escaped;
    AppendEscapedXml(escaped, text);
    return escaped;
}

}  // namespace Ts
