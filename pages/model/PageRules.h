#pragma once

#include "platform/core/String.h"

// On a page of warrants the panes do not follow each other by groups: each has a part to play.
// A page's Content names them by their numbers: "Warrant:Search-0,Warrant-1,Stock-2"; -1: it has no such pane.
struct CPageRule {
    static std::vector<CPageRule> ParseAll(cstr content);
    static CString GetUnderlying(cstr warrant);  // empty for what is no warrant

    int listPane = -1;
    int warrantPane = -1;
    int underlyingPane = -1;

    bool operator==(const CPageRule&) const = default;
};

// The group of an index's constituents; empty for other symbols.
CString GetConstituentsGroup(cstr symbol);
