// Modal dialogs for the bookmark bars, which save what the user changes. The caller must hold a CSingleDBChecker, so
// that no second dialog can open.
#pragma once

#include "pages/config/MenuConfig.h"

class CWnd;

std::optional<int> AddBookmarkBar(CWnd* owner);  // asks for the name of a new bar, and returns its index
// The functions below return false when nothing was changed.
bool RenameBookmarkBar(CWnd* owner, int bar);
bool DeleteBookmarkBar(CWnd* owner, int bar);
bool ArrangeBookmarkBars(CWnd* owner, int selected);
bool AddPageToBookmarks(CWnd* owner, int bar, cstr title, cstr url);
// Lets the user edit a bar. `topMenus` hold the pages that are offered beside his own.
bool EditBookmarkBar(CWnd* owner, int bar, const std::vector<MenuEntry>& topMenus);
