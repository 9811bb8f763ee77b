#pragma once

#include "platform/core/String.h"

#include <functional>

// Suggestions: the list that a symbol box offers for a typed text.
struct Suggestions {
    static constexpr const char* SEPARATOR_ROW = "-";
    static constexpr const char* MORE_ROW = ">";

    // Matching recent symbols, sorted by code; a separator; the symbols found; and a row "more" if too many were found.
    std::vector<CString> Rows(const std::vector<CString>& recent, const std::vector<CString>& found) const;

    CString typed;
    std::function<CString(cstr id)> nameOf;
};
