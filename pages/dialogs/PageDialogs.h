// All are modal. Nothing: the user gave up.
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

std::optional<CLayout> AskLayout(CWnd* owner);  // lets the user choose a built-in layout
std::optional<Path> AskLayoutSavePath(CWnd* owner);

// The link file for a new favourite. A page number that the user gave it has been entered already.
std::optional<Path> AskFavoritePath(CWnd* owner, cstr proposedName);
void EditFavorites(CWnd* owner);

// Dialogs that save what they change.
void EditPageNumbers(CWnd* owner);
void ShowPageNumberList(CWnd* owner);
void EditCommonPages(CWnd* owner);
std::optional<CPlayList> AskPlayList(CWnd* owner, const std::vector<MenuEntry>& topMenus);
