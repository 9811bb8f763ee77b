// Modal dialogs for pages. Those that ask the user for something return nothing after a cancel.
#pragma once

#include "pages/config/MenuConfig.h"
#include "pages/config/PlayLists.h"
#include "pages/model/Layout.h"
#include "pages/view/PageServices.h"

class CWnd;

// Asks for a page in the user's page folder
std::optional<Path> AskPageToOpen(CWnd* owner);
std::optional<PageSaveChoice> AskPageSavePath(CWnd* owner, cstr currentPath);

// Writes pages that the user picks to a .velo file, or mails them.
void ExportPages(CWnd* owner);

std::optional<CLayout> AskLayout(CWnd* owner);  // lets the user choose the layout of a new page
std::optional<Path> AskLayoutSavePath(CWnd* owner);

// Returns the path for the link file of a new favourite, whose name is proposed from the page's title. If the user has
// also typed a page number, that is already stored.
std::optional<Path> AskFavoritePath(CWnd* owner, cstr title);
void EditFavorites(CWnd* owner);

// The dialogs below save the user's changes themselves.
void EditPageNumbers(CWnd* owner);
void ShowPageNumberList(CWnd* owner);
void EditCommonPages(CWnd* owner);
std::optional<CPlayList> AskPlayList(CWnd* owner, const std::vector<MenuEntry>& topMenus);
