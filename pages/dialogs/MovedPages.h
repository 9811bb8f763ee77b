#pragma once

#include "platform/core/Files.h"

// The user has renamed or moved a page, or a folder of them: his bookmarks, favourites, page numbers, play lists and
// pages to begin with go on leading there.
void FollowMovedPages(const Path& from, const Path& to);
