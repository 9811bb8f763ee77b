/*
 * Turns a folder tree of pages and links into nested menu entries, by recursion into the
 * subfolders.
 */
#include "pages/dialogs/FolderPages.h"

#include "app/UrlMacros.h"
#include "pages/dialogs/FolderListCtrl.h"

std::vector<MenuEntry> ListPagesOfFolder(const Path& folder)
{
    std::vector<FolderEntry> found = ListFolder(folder, ".velp");
    // Both listings contain the subfolders, so the second one adds files only; otherwise a
    // subfolder would appear twice.
    std::ranges::remove_copy_if(ListFolder(folder, ".vell"), std::back_inserter(found), &FolderEntry::isFolder);
    std::vector<MenuEntry> entries;
    for (const FolderEntry& entry : found) {
        if (entry.isFolder)
            entries.push_back({.text = entry.name, .children = ListPagesOfFolder(entry.path)});
        else
            entries.push_back({.text = entry.name, .url = MacroizeUrl(entry.path.string())});
    }
    return entries;
}
