#include "ui/html/PageTitle.h"

#include "app/WebRequest.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Encoding.h"
#include "platform/web/WebFetch.h"

namespace {

// Control characters, and marks that break a line or turn its direction: a title could hide the host with them.
bool IsControl(char32_t character)
{
    return character < 0x20 || (character >= 0x7F && character < 0xA0) || character == 0x200E || character == 0x200F
           || (character >= 0x2028 && character <= 0x202E) || (character >= 0x2066 && character <= 0x2069);
}

}  // namespace

CString ForeignHostOf(cstr url)
{
    return IsSameServer(url, GetContentServerUrl()) ? CString() : HostOf(url);
}

CString TitleOfPage(cstr url, cstr title)
{
    std::u32string shown = ToUtf32(title);
    std::erase_if(shown, IsControl);
    const CString host = ForeignHostOf(url);
    return host + (host.empty() ? "" : " - ") + (shown.empty() ? GetSubstringBefore(url, "?") : ToUtf8(shown));
}
