// UTF-8 is the program's own form of text; Big5 (code page 950) that of older files, byte limits and the broker.
#pragma once

#include "platform/core/String.h"

bool IsValidUtf8(std::string_view bytes);

// Bytes that are no UTF-8 become U+FFFD.
std::u32string ToUtf32(std::string_view text);
CString ToUtf8(std::u32string_view characters);
CString ToUtf8(char32_t character);

// Replaces the full-width letters, digits and signs of Chinese input, such as "２３１７", by the usual ones, and all
// kinds of blanks by the usual one.
CString WithHalfWidth(std::string_view text);

// Returns the text in Big5; nullopt when it has a character that Big5 lacks.
std::optional<std::string> ToBig5(std::string_view text);

// Characters that Big5 lacks become numeric references.
std::string ToBig5Xml(std::string_view text);

// Bytes that mean nothing in the encoding become U+FFFD.
CString FromBig5(std::string_view bytes);
CString FromGb2312(std::string_view bytes);

// FromUtf8OrBig5 converts the text of a file that does not name its encoding. This is UTF-8, with or without byte-order
// mark, UTF-16 with one, or else Big5.
CString FromUtf8OrBig5(std::string_view bytes);

CString EscapeHtml(CString text);

// Lengths of texts are limited by their Big5 bytes: one for an ASCII character, two for any other.
int Big5Length(std::string_view text);
CString CutToBig5Length(std::string_view text, int length);
