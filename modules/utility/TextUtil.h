#pragma once

#include "platform/core/String.h"

inline namespace CStrUtil {

// Both cut at the first mark. Without one, the whole text stands before it and nothing after it.
CString GetSubstringBefore(std::string_view text, std::string_view mark);
CString GetSubstringAfter(std::string_view text, std::string_view mark);

// The text in at most that many Big5 bytes, a closing "..." among them.
CString GetShortText(std::string_view text, int big5Length);

// For texts in menus and on buttons, where "&" marks the key.
CString EscapeAmpersands(CString text);

// "1.500" -> "1.5", "2.00" -> "2"
CString TrimNumberString(CString number);

}  // namespace CStrUtil

inline namespace CNumberUtil {

// "-1234.5" -> "-1,234.5". With decimals of 0 or more it is rounded or filled to them. What is no number stays.
CString ConvertNumber(cstr number, int decimals = -1);

}  // namespace CNumberUtil

inline namespace CVelcUtil {

// Compares part by part, as numbers: "1.10" is larger than "1.9".
bool VerStrLarger(std::string_view a, std::string_view b);

}  // namespace CVelcUtil
