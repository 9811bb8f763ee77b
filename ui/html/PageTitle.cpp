#include "ui/html/PageTitle.h"

#include "app/WebRequest.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "platform/web/WebFetch.h"

namespace {

constexpr UINT IDS_UNSAFE = 46832;  // 不安全

// Control characters, and marks that break a line or turn its direction: a title could hide the host with them.
bool IsControl(char32_t character)
{
    return character < 0x20 || (character >= 0x7F && character < 0xA0) || character == 0x200E || character == 0x200F
           || (character >= 0x2028 && character <= 0x202E) || (character >= 0x2066 && character <= 0x2069);
}

// Returns the end of a long host, which tells whose it is. A tab has room for the beginning of a title only, and there
// "bank.example.com.evil.net" would pass for the bank.
CString ShortHost(cstr host)
{
    constexpr std::size_t longestWhole = std::size("255.255.255.255") - 1;
    const std::size_t end = host.find_last_not_of('.') + 1;
    std::size_t start = host.rfind('.', end - 1);
    // Below a country, as in "bank.com.tw", the last two names may belong to everyone.
    const int names = end - start - 1 == 2 ? 3 : 2;
    for (int name = 1; name < names && start != CString::npos && start > 0; ++name)
        start = host.rfind('.', start - 1);
    return host.size() <= longestWhole || start == CString::npos ? CString(host) : "…" + host.substr(start + 1);
}

}  // namespace

CString ForeignHostOf(cstr url)
{
    return IsSameServer(url, GetContentServerUrl()) ? CString() : HostOf(url);
}

CString MarkOfPage(cstr url)
{
    const bool isOpen = StartsWithNoCase(url, "http:") && !IsLoopbackUrl(url) && !ForeignHostOf(url).empty();
    return isOpen ? " " + LoadString(IDS_UNSAFE) : "";
}

CString TitleOfPage(cstr url, cstr title)
{
    std::u32string shown = ToUtf32(title);
    std::erase_if(shown, IsControl);
    const CString host = ShortHost(ForeignHostOf(url));
    return host + MarkOfPage(url) + (host.empty() ? "" : " - ")
           + (shown.empty() ? GetSubstringBefore(url, "?") : ToUtf8(shown));
}
