// Converts values to the text of XML attributes and back. Specialise AttrText for further types.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"

#include <cmath>
#include <concepts>
#include <cstdint>

template <class T>
struct AttrText;  // needs for each type: static CString Write(const T&); static std::optional<T> Read(cstr);

template <>
struct AttrText<CString> {
    static CString Write(cstr value) { return value; }
    static std::optional<CString> Read(cstr text) { return text; }
};

// Writes integers, enumerations and bool as numbers. true is 1, false is 0.
template <class T>
requires std::integral<T> || std::is_enum_v<T>
struct AttrText<T> {
    static CString Write(T value) { return std::to_string(static_cast<std::int64_t>(value)); }
    static std::optional<T> Read(cstr text)
    {
        // Accepts signed and unsigned 32-bit numbers: files contain both, mainly for colours.
        const auto number = ParseNumber<std::int64_t>(Trimmed(text));
        const bool fits = number && (sizeof(T) == 8 || (*number >= INT32_MIN && *number <= UINT32_MAX));
        return fits ? std::optional(static_cast<T>(*number)) : std::nullopt;
    }
};

template <>
struct AttrText<double> {
    static CString Write(double value) { return fmt::format("{}", value); }
    static std::optional<double> Read(cstr text)
    {
        const auto number = ParseNumber<double>(Trimmed(text));
        return number && std::isfinite(*number) ? number : std::nullopt;
    }
};

// A list of numbers is written as "a,b,c".
template <>
struct AttrText<std::vector<int>> {
    static CString Write(const std::vector<int>& values);
    static std::optional<std::vector<int>> Read(cstr text);
};

// A list of texts is written as "a|b|c". A "|" inside a text is doubled.
template <>
struct AttrText<std::vector<CString>> {
    static CString Write(const std::vector<CString>& values);
    static std::optional<std::vector<CString>> Read(cstr text);
};

// A CSize is written as "cx,cy".
template <>
struct AttrText<CSize> {
    static CString Write(CSize size);
    static std::optional<CSize> Read(cstr text);
};

// A CRect is written as "left,top,right,bottom".
template <>
struct AttrText<CRect> {
    static CString Write(const CRect& rect);
    static std::optional<CRect> Read(cstr text);
};

// A list of numbers that is written with its length in front: "3,255,65280,-1".
class CUIntArray2 : public std::vector<int> {
public:
    using std::vector<int>::vector;

    // Reads the list from a text. If the length in front is wrong, the list becomes empty.
    bool FromString(cstr text);
    CString ToString() const;
};

template <>
struct AttrText<CUIntArray2> {
    static CString Write(const CUIntArray2& values) { return values.ToString(); }
    static std::optional<CUIntArray2> Read(cstr text);
};
