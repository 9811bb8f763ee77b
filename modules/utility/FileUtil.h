#pragma once

#include "platform/core/Files.h"

// True when the user may give this name to a page, layout or list. Such a name cannot lead out of its folder.
bool IsValidFileName(std::string_view name);
// MakeFileName returns a page's title without the letters that file names can't hold; empty if none is left.
CString MakeFileName(cstr title);

// True when `path` is `folder` or lies inside it, after resolving ".." and links.
bool IsInsideFolder(const Path& path, const Path& folder);

// True when any person has this file. Each person has a folder of his own; `personsFile` is the path in one of them.
bool HasAnyPerson(const Path& personsFile);

inline namespace CVelcUtil {

// FolderDelFiles and PruneOldFiles delete files that match a pattern such as "*.tmp", ignoring upper and lower case,
// and return their number. They follow no links, and do nothing if `folder` is the root or the home folder.
int FolderDelFiles(const Path& folder, cstr pattern);
// PruneOldFiles includes subfolders, and spares the files of the last `days` days on which any were written. It doesn't
// ask the clock how old they are: a single start with a wrong clock would delete them all.
int PruneOldFiles(const Path& folder, cstr pattern, int days);

}  // namespace CVelcUtil
