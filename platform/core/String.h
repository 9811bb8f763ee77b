#pragma once

#include <charconv>
#include <fmt/format.h>
#include <fmt/printf.h>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// CString: UTF-8 text. Positions and lengths count bytes, and are limited to the text. Functions that ignore or change
// letter case do so for ASCII letters only.
class CString : public std::string {
public:
    static constexpr std::string_view BLANKS = " \t\r\n";

    using std::string::string;
    CString() = default;
    CString(const char* text)
        : std::string(text ? text : "")
    {
    }
    CString(std::string text)
        : std::string(std::move(text))
    {
    }
    CString(std::string_view text)
        : std::string(text)
    {
    }

    int GetLength() const { return static_cast<int>(size()); }
    bool IsEmpty() const { return empty(); }
    void Empty() { clear(); }

    CString Left(int count) const { return Mid(0, count); }
    CString Right(int count) const;
    CString Mid(int first) const { return Mid(first, GetLength()); }
    CString Mid(int first, int count) const;

    // -1: not found
    int Find(std::string_view part, int from = 0) const { return static_cast<int>(find(part, from)); }
    int Find(char letter, int from = 0) const { return static_cast<int>(find(letter, from)); }
    int FindOneOf(std::string_view letters) const { return static_cast<int>(find_first_of(letters)); }
    int ReverseFind(char letter) const { return static_cast<int>(rfind(letter)); }
    bool Contains(std::string_view part) const { return find(part) != npos; }
    int CompareNoCase(std::string_view other) const;

    CString& MakeUpper();
    CString& MakeLower();
    CString& Trim(std::string_view letters = BLANKS) { return TrimRight(letters).TrimLeft(letters); }
    CString& TrimLeft(std::string_view letters = BLANKS);
    CString& TrimRight(std::string_view letters = BLANKS);

    // Replace and Remove return how many parts they have replaced or removed.
    int Replace(std::string_view part, std::string_view with);
    int Replace(char letter, char with) { return Replace({&letter, 1}, {&with, 1}); }
    int Remove(char letter) { return Replace({&letter, 1}, {}); }

    template <class... Args>
    void Format(std::string_view pattern, const Args&... args);
};

using cstr = const CString&;

CString FormatList(std::string_view pattern, fmt::printf_args args);

// Formats like printf, for patterns from the resources; patterns written in code take fmt::format. A pattern that does
// not fit its arguments is returned unchanged.
template <class... Args>
CString Format(std::string_view pattern, const Args&... args)
{
    return FormatList(pattern, fmt::make_printf_args(args...));
}

template <class... Args>
void CString::Format(std::string_view pattern, const Args&... args)
{
    *this = ::Format(pattern, args...);
}

CString ToUpper(CString text);
CString ToLower(CString text);
CString Trimmed(CString text);

int CompareNoCase(std::string_view a, std::string_view b);
bool EqualsNoCase(std::string_view a, std::string_view b);
bool StartsWithNoCase(std::string_view text, std::string_view start);
bool EndsWithNoCase(std::string_view text, std::string_view end);

// Orders the keys of maps and sets without regard to case.
struct LessNoCase {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const { return CompareNoCase(a, b) < 0; }
};

enum class EmptyParts { Keep, Skip };

// Splits a text at each separator. An empty text has no parts.
std::vector<CString> Split(std::string_view text, char separator, EmptyParts empty = EmptyParts::Keep);
CString Join(const std::vector<CString>& parts, std::string_view separator);

// ParseNumber reads the whole text as a number; nullopt if the text holds anything else or the number does not fit.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text)
{
    Number number{};
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc{} && stop == end ? std::optional(number) : std::nullopt;
}

// ToInt returns the number at the start of a text, after any blanks; 0 if there is none. The user's locale has no
// effect.
int ToInt(std::string_view text);
std::int64_t ToInt64(std::string_view text);
double ToDouble(std::string_view text);

template <>
struct std::hash<CString> : std::hash<std::string> {
};
