#pragma once

#include "platform/core/Files.h"

// Updates the user's bookmarks, favourites, page numbers, play lists and start pages after a page, or a folder of
// pages, was renamed or moved.
void FollowMovedPages(const Path& from, const Path& to);
