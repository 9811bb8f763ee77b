// The pages that a main frame showed when it was closed.
#pragma once

#include "platform/core/String.h"

#include <map>

class CRegConfig;
class CWnd;

constexpr int QUOTE_WORKSPACES = 2;

struct PageLink {
    CString title;
    CString url;
    CString place{};  // what the user was looking at on the page, as CChildViewWnd::GetPlace returns it
    // true: the program died while it opened this page, or while it showed one from outside; it opens at a click
    bool isHeldBack = false;
};

using LastPages = std::map<int, PageLink>;  // the pages by work-space

LastPages LoadLastPages(const CRegConfig& settings, cstr section);
void StoreLastPages(const CRegConfig& settings, cstr section, cstr user, const LastPages& pages);

// True when the page can be opened again. A page file may have been deleted since, or be another user's.
bool IsPageThere(cstr url);

// Asks which pages to open again, and returns those that the user leaves ticked.
LastPages AskWhichLastPages(CWnd& owner, const LastPages& pages);
