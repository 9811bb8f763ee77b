#pragma once

#include "platform/core/String.h"

// CPageRule: which panes of a page of warrants show the search, the warrant and its underlying. The page's Content says
// so, as in "Warrant:Search-0,Warrant-1,Stock-2"; -1: none.
struct CPageRule {
    static std::vector<CPageRule> ParseAll(cstr content);
    static CString GetUnderlying(cstr warrant);  // returns the underlying of a warrant; empty when the symbol is none

    int listPane = -1;
    int warrantPane = -1;
    int underlyingPane = -1;

    bool operator==(const CPageRule&) const = default;
};

// Returns the ID of the group that holds an index's constituents. Empty for other symbols.
CString GetConstituentsGroup(cstr symbol);
