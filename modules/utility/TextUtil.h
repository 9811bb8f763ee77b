#pragma once

#include "platform/core/String.h"

inline namespace CStrUtil {

// Returns the text before the first `mark`; GetSubstringAfter returns the text after it. Without a mark,
// GetSubstringBefore returns the whole text, GetSubstringAfter nothing.
CString GetSubstringBefore(std::string_view text, std::string_view mark);
CString GetSubstringAfter(std::string_view text, std::string_view mark);

// Shortens the text to at most `big5Length` bytes in Big5, including the "..." at its end.
CString GetShortText(std::string_view text, int big5Length);

// Doubles each "&" for menus and buttons, where a single "&" marks the shortcut key.
CString EscapeAmpersands(CString text);

// Replaces line feeds and other control characters by blanks.
CString MakeOneLine(CString text);

// Removes zeros at the end: "1.500" gives "1.5", "2.00" gives "2".
CString TrimNumberString(CString number);

}  // namespace CStrUtil

inline namespace CNumberUtil {

// Adds separators: "-1234.5" gives "-1,234.5". Rounds to `decimals`, unless that is negative. Text that is no number
// stays unchanged.
CString ConvertNumber(cstr number, int decimals = -1);

}  // namespace CNumberUtil

inline namespace CVelcUtil {

// True when version `a` is larger than `b`. Compares part by part, as numbers: "1.10" is larger than "1.9".
bool VerStrLarger(std::string_view a, std::string_view b);

}  // namespace CVelcUtil
