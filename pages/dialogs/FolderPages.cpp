#include "pages/dialogs/FolderPages.h"

#include "app/UrlMacros.h"
#include "pages/dialogs/FolderListCtrl.h"

std::vector<MenuEntry> ListPagesOfFolder(const Path& folder, cstr extension)
{
    std::vector<MenuEntry> entries;
    for (const FolderEntry& entry : ListFolder(folder, extension)) {
        if (entry.isFolder)
            entries.push_back({.text = entry.name, .children = ListPagesOfFolder(entry.path, extension)});
        else
            entries.push_back({.text = entry.name, .url = MacroizeUrl(entry.path.string())});
    }
    return entries;
}
