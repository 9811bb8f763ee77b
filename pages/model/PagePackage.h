// Exports pages into one file (.velo), and imports them into another data folder. Imported files are untrusted input.
#pragma once

#include "platform/core/Files.h"

// Writes pages into one file. `entries` are pages, and folders that are exported with all their pages. Their paths are
// stored relative to `pageFolder`.
Result<> ExportPages(const Path& file, const std::vector<Path>& entries, const Path& pageFolder);

// Imports all pages or none. A page whose name is taken becomes "name(1)". Files of other versions may hold links to
// pages, which become favourites. Returns the files that were written.
Result<std::vector<Path>> ImportPages(const Path& file, const Path& pageFolder, const Path& favoriteFolder);
