#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

class CSymbolTableMgr;

struct CSearchResultParam {
    CString text;  // the text that was searched for; a window drops the result if another text is typed by now
    std::vector<CString> ids;
};

// Finds the symbols for what a user has typed so far.
struct CSymbolSearchTask {
    // posted to `receiver` when a search has ended; lParam is its CSearchResultParam
    static constexpr UINT WM_SYMBOLS_FOUND = WM_USER + 585;
    static constexpr int SHOWN_RESULTS = 50;

    // Searches on a worker thread and posts the result to `receiver`. If that window has closed meanwhile, the result
    // is dropped.
    void Start(HWND receiver, const CSymbolTableMgr& table) const;
    CSearchResultParam Run(const CSymbolTableMgr& table) const;

    CString text;                   // what the user has typed; after a "." it is searched for as an exchange's own code
    CString exchangeOrder;          // exchange numbers, joined with ","; empty: the user's order
    CString exchangeFilter;         // suffixes of the exchanges to search, as "TW,TF"; empty: all
    int limit = SHOWN_RESULTS + 1;  // most symbols to find: one more than are shown, to tell whether there are more
};
