/*
 * Collects typed characters into a search text that starts anew after a pause of more than one
 * second.
 */
#include "platform/controls/TypedStart.h"

#include "platform/core/Encoding.h"

int CTypedStart::FindRow(int from, UINT character, const std::function<int(int after, cstr start)>& find)
{
    constexpr std::chrono::seconds pause(1);
    const auto now = std::chrono::steady_clock::now();
    if (now - std::exchange(m_typedAt, now) > pause)
        m_text.clear();
    const bool goesOn = !m_text.empty();
    const CString key = ToUtf8(static_cast<char32_t>(character));
    m_text += key;
    // Starting at `from - 1` lets the present row match the longer text. If nothing matches, the
    // new character starts over alone.
    if (const int row = find(goesOn ? from - 1 : from, m_text); row >= 0 || !goesOn)
        return row;
    m_text = key;
    return find(from, key);
}
