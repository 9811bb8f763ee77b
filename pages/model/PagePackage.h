// Exports pages into one file (.velo), and imports them into another data folder. Imported files are untrusted input.
#pragma once

#include "platform/core/Files.h"

// Writes pages into one file. `entries` are pages, links to pages, and folders that are exported with all their pages,
// or with all their links if they belong to the favourites. A link brings the user's own page that it leads to.
Result<> ExportPages(const Path& file, const std::vector<Path>& entries, const Path& pageFolder,
                     const Path& favoriteFolder);

// Imports all pages or none. A page whose name is taken becomes "name(1)". Links become favourites. Returns the files
// that were written.
Result<std::vector<Path>> ImportPages(const Path& file, const Path& pageFolder, const Path& favoriteFolder);
