#pragma once

#include <memory>

class CMultiPageData;

// PageChanges: what the user has changed on a page since it was opened or saved.
struct PageChanges {
    int level = 0;           // how much was changed, as a value of Modified; drawings do not count
    int revision = 0;        // the revision of the file that was opened, to notice that the page was saved elsewhere
    bool isPartial = false;  // parts of the file could not be read, so it is never overwritten
    // The page as it was when the user opened it, to find out what he has changed. Null while the page is being opened,
    // and in the history when `level` is 0.
    std::shared_ptr<const CMultiPageData> found;
};
