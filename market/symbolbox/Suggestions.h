#pragma once

#include "platform/core/String.h"

#include <functional>

// What the list of a symbol box offers for a typed text.
struct Suggestions {
    static constexpr const char* SEPARATOR_ROW = "-";
    static constexpr const char* MORE_ROW = ">";

    // The recent symbols that match, by code; a separator; the symbols found; and a row for more when there are too
    // many.
    std::vector<CString> Rows(const std::vector<CString>& recent, const std::vector<CString>& found) const;

    // False when the text names an exchange that the filter leaves out.
    bool PassesFilter(cstr id) const;

    CString typed;
    CString exchangeFilter;  // suffixes with commas; empty: all
    std::function<CString(cstr id)> nameOf;
};
