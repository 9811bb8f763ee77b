// Pages in one file (.velo), to be carried to another data folder. That file is outside input.
#pragma once

#include "platform/core/Files.h"

// Pages, and folders with all pages in them. They keep their places below `pageFolder`.
Result<> ExportPages(const Path& file, const std::vector<Path>& entries, const Path& pageFolder);

// All or nothing, and nothing is overwritten: a page whose name is taken becomes "name(1)". Links to pages, which other
// versions put into such files, become favourites. Answers the files that it has made.
Result<std::vector<Path>> ImportPages(const Path& file, const Path& pageFolder, const Path& favoriteFolder);
