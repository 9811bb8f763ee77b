/*
 * Implements the text functions: cutting, trimming, replacing, comparing without case, splitting,
 * formatting and reading numbers. The members of CString change the text in place or return a part
 * of it, while the free functions leave their arguments alone. Positions out of range and
 * unreadable numbers give a shorter text or 0, not an exception.
 */
#include "platform/core/String.h"

#include <algorithm>
#include <cmath>

namespace {

// Changes ASCII letters only, whatever the locale, so the bytes of UTF-8 letters stay whole.
char LowerOf(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

char UpperOf(char letter)
{
    return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
}

// Reads the number at the start and ignores what follows: " +12abc" gives 12. from_chars accepts
// neither blanks nor a plus sign, so both are removed first. It leaves `number` at 0 when there
// are no digits or the value doesn't fit.
template <class Number>
Number LeadingNumber(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(CString::BLANKS), text.size()));
    if (text.starts_with('+'))
        text.remove_prefix(1);
    Number number{};
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}  // namespace

CString CString::Right(int count) const
{
    return Mid(GetLength() - std::clamp(count, 0, GetLength()));
}

CString CString::Mid(int first, int count) const
{
    // substr throws for a start beyond the end, hence the clamp. A negative `first` counts as 0
    // without shortening `count`: Mid(-2, 3) of "abcde" is "abc".
    return substr(std::clamp(first, 0, GetLength()), std::max(count, 0));
}

int CString::CompareNoCase(std::string_view other) const
{
    return ::CompareNoCase(*this, other);
}

CString& CString::MakeUpper()
{
    std::ranges::transform(*this, begin(), UpperOf);
    return *this;
}

CString& CString::MakeLower()
{
    std::ranges::transform(*this, begin(), LowerOf);
    return *this;
}

CString& CString::TrimLeft(std::string_view letters)
{
    erase(0, find_first_not_of(letters));
    return *this;
}

CString& CString::TrimRight(std::string_view letters)
{
    // If the text has nothing but `letters`, the search returns npos, and npos + 1 wraps to 0,
    // which erases everything.
    erase(find_last_not_of(letters) + 1);
    return *this;
}

int CString::Replace(std::string_view part, std::string_view with)
{
    // An empty part would be found at the same place again and again, and the loop would not end.
    if (part.empty())
        return 0;
    CString result;
    int count = 0;
    size_type from = 0;
    for (size_type at; (at = find(part, from)) != npos; from = at + part.size(), ++count)
        result.append(*this, from, at - from).append(with);
    if (count > 0)
        swap(result.append(*this, from));
    return count;
}

CString FormatList(std::string_view pattern, fmt::printf_args args)
{
    CString standard = pattern;
    standard.Replace("I64", "ll");  // stored patterns write %I64d for a 64-bit number, but fmt expects %lld
    try {
        return fmt::vsprintf(fmt::string_view(standard), args);
    } catch (const fmt::format_error&) {
        return pattern;
    }
}

CString ToUpper(CString text)
{
    return std::move(text.MakeUpper());
}

CString ToLower(CString text)
{
    return std::move(text.MakeLower());
}

CString Trimmed(CString text)
{
    return std::move(text.Trim());
}

int CompareNoCase(std::string_view a, std::string_view b)
{
    for (std::size_t i = 0; i < a.size() && i < b.size(); ++i) {
        // Compared as unsigned, bytes above 127 sort after ASCII. If one text begins with the
        // other, the shorter comes first.
        if (const int order = static_cast<unsigned char>(LowerOf(a[i])) - static_cast<unsigned char>(LowerOf(b[i])))
            return order;
    }
    return (a.size() > b.size()) - (a.size() < b.size());
}

bool EqualsNoCase(std::string_view a, std::string_view b)
{
    return a.size() == b.size() && CompareNoCase(a, b) == 0;
}

bool StartsWithNoCase(std::string_view text, std::string_view start)
{
    return EqualsNoCase(text.substr(0, start.size()), start);
}

bool EndsWithNoCase(std::string_view text, std::string_view end)
{
    // The size check must come first, or the unsigned subtraction would wrap.
    return text.size() >= end.size() && EqualsNoCase(text.substr(text.size() - end.size()), end);
}

std::vector<CString> Split(std::string_view text, char separator, EmptyParts empty)
{
    std::vector<CString> parts;
    // An empty text has no parts, even with Keep. A separator at the end leaves `from` equal to
    // the size, which allows one more round: with Keep, "a," gives "a" and "".
    for (std::size_t from = 0; !text.empty() && from <= text.size();) {
        const std::size_t end = std::min(text.find(separator, from), text.size());
        if (end > from || empty == EmptyParts::Keep)
            parts.emplace_back(text.substr(from, end - from));
        from = end + 1;
    }
    return parts;
}

CString Join(const std::vector<CString>& parts, std::string_view separator)
{
    CString joined;
    for (std::size_t index = 0; index < parts.size(); ++index)
        joined.append(index > 0 ? separator : "").append(parts[index]);
    return joined;
}

int ToInt(std::string_view text)
{
    return LeadingNumber<int>(text);
}

std::int64_t ToInt64(std::string_view text)
{
    return LeadingNumber<std::int64_t>(text);
}

double ToDouble(std::string_view text)
{
    const double number = LeadingNumber<double>(text);
    // from_chars also reads "inf" and "nan", which become 0 here.
    return std::isfinite(number) ? number : 0;
}
