#pragma once

#include "platform/core/Files.h"

// May the user give a page, layout or list this name? It then can only mean a file directly in a folder.
bool IsValidFileName(std::string_view name);

// Is the path the folder or something below it, once ".." and links are resolved?
bool IsInsideFolder(const Path& path, const Path& folder);

// `personsFile` lies in a person's own folder, beside the folders of others. True when any of them has such a file.
bool HasAnyPerson(const Path& personsFile);

inline namespace CVelcUtil {

// FolderDelFiles and PruneOldFiles delete the files that match a pattern such as "*.tmp", whatever their case, and
// answer how many. They follow no link, and leave the root and the home folder alone.
int FolderDelFiles(const Path& folder, cstr pattern);
int PruneOldFiles(const Path& folder, cstr pattern, int days);  // below the folder too

}  // namespace CVelcUtil
