/*
 * Turns lists, sizes, rectangles and counted arrays into attribute text and back. All but the list
 * of texts go through the list of integers, so they share its rules for numbers. Reading is all or
 * nothing: a bad number or a wrong count gives nullopt, not a partial value.
 */
#include "modules/xml/AttrText.h"

#include <fmt/ranges.h>

using Numbers = AttrText<std::vector<int>>;

CString Numbers::Write(const std::vector<int>& values)
{
    return fmt::format("{}", fmt::join(values, ","));
}

std::optional<std::vector<int>> Numbers::Read(cstr text)
{
    std::vector<int> values;
    for (cstr part : Split(text, ',')) {
        const auto value = AttrText<int>::Read(part);
        if (!value)
            return std::nullopt;
        values.push_back(*value);
    }
    return values;
}

CString AttrText<std::vector<CString>>::Write(const std::vector<CString>& values)
{
    std::vector<CString> doubled = values;
    // Doubles bars in a copy before joining, so that a single bar can only be a separator.
    for (CString& value : doubled)
        value.Replace("|", "||");
    return Join(doubled, "|");
}

std::optional<std::vector<CString>> AttrText<std::vector<CString>>::Read(cstr text)
{
    // Empty text is an empty list. Other text starts with one open item, which the loop fills.
    std::vector<CString> values(text.empty() ? 0 : 1);
    // "a||b|c" gives "a|b" and "c": the first bar finds a second one, keeps one and skips the
    // other. A single bar at the end opens an empty last item.
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '|')
            values.back() += text[i];
        else if (text[i + 1] == '|')
            values.back() += text[++i];
        else
            values.emplace_back();
    }
    return values;
}

CString AttrText<CSize>::Write(CSize size)
{
    return Numbers::Write({size.cx, size.cy});
}

std::optional<CSize> AttrText<CSize>::Read(cstr text)
{
    const auto n = Numbers::Read(text).value_or(std::vector<int>());
    // A failed read arrives here as an empty list, so one test of the count covers both cases.
    return n.size() == 2 ? std::optional(CSize(n[0], n[1])) : std::nullopt;
}

CString AttrText<CRect>::Write(const CRect& rect)
{
    return Numbers::Write({rect.left, rect.top, rect.right, rect.bottom});
}

std::optional<CRect> AttrText<CRect>::Read(cstr text)
{
    const auto n = Numbers::Read(text).value_or(std::vector<int>());
    return n.size() == 4 ? std::optional(CRect(n[0], n[1], n[2], n[3])) : std::nullopt;
}

bool CUIntArray2::FromString(cstr text)
{
    clear();
    const auto n = Numbers::Read(text).value_or(std::vector<int>());
    // "3,255,65280,-1" holds four numbers, and the first must be 3. "0" alone is a valid empty
    // list.
    if (n.empty() || n[0] != std::ssize(n) - 1)
        return false;
    assign(n.begin() + 1, n.end());
    return true;
}

CString CUIntArray2::ToString() const
{
    // An empty list is written as "0", without a comma that would start another number.
    return fmt::format("{}{}{}", size(), empty() ? "" : ",", Numbers::Write(*this));
}

std::optional<CUIntArray2> AttrText<CUIntArray2>::Read(cstr text)
{
    CUIntArray2 values;
    return values.FromString(text) ? std::optional(values) : std::nullopt;
}
