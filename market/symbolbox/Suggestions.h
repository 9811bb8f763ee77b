#pragma once

#include "platform/core/String.h"

#include <functional>

// Suggestions: the list that a symbol box offers for a typed text.
struct Suggestions {
    static constexpr const char* SEPARATOR_ROW = "-";
    static constexpr const char* MORE_ROW = ">";

    // Rows returns the rows of the list: first the recent symbols that match, sorted by code; then, after a separator,
    // the symbols that were found. MORE_ROW comes last if there are too many to show all.
    std::vector<CString> Rows(const std::vector<CString>& recent, const std::vector<CString>& found) const;

    // Returns whether the box may offer the symbol. A text that names no exchange passes every filter.
    bool PassesFilter(cstr id) const;

    CString typed;
    CString exchangeFilter;  // suffixes of the exchanges that the box offers, as "TW,TF"; empty: all
    std::function<CString(cstr id)> nameOf;
};
