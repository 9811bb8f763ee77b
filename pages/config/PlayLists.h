// The user's lists of pages that a main frame opens one after the other.
#pragma once

#include "platform/core/Result.h"

#include <vector>

struct CPlayItem {
    CString name;
    CString url;  // an address, or the path of a page file or link file
    int seconds = 10;

    bool operator==(const CPlayItem&) const = default;
};

struct CPlayList {
    CString name;
    CString id;
    std::vector<CPlayItem> items;

    bool operator==(const CPlayList&) const = default;
};

std::vector<CPlayList> LoadPlayLists();
Result<> SavePlayLists(const std::vector<CPlayList>& lists);
CString NewPlayListId();
