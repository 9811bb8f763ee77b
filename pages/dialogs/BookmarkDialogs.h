// The dialogs of the bookmark bars. All are modal; they save what they change. The caller holds the single-dialog
// guard.
#pragma once

#include "pages/config/MenuConfig.h"

class CWnd;

std::optional<int> AddBookmarkBar(CWnd* owner);  // returns the index of the new bar
// The functions below return false when nothing was changed.
bool RenameBookmarkBar(CWnd* owner, int bar);
bool DeleteBookmarkBar(CWnd* owner, int bar);
bool ArrangeBookmarkBars(CWnd* owner, int selected);
bool AddPageToBookmarks(CWnd* owner, int bar, cstr title, cstr url);
// `topMenus` hold the pages that are offered beside the user's own.
bool EditBookmarkBar(CWnd* owner, int bar, const std::vector<MenuEntry>& topMenus);
