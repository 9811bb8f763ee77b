#pragma once

#include "platform/core/Files.h"

// The address of a page that a window keeps while pages can be renamed or moved. FollowMovedPages updates it.
struct CFollowedUrl {
    explicit CFollowedUrl(cstr url);
    ~CFollowedUrl();
    CFollowedUrl(const CFollowedUrl&) = delete;
    CFollowedUrl& operator=(const CFollowedUrl&) = delete;

    CString url;
};

// Updates the user's bookmarks, favourites, page numbers, play lists and start pages after a page, or a folder of
// pages, was renamed or moved.
void FollowMovedPages(const Path& from, const Path& to);
