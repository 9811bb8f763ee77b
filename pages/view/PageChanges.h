#pragma once

#include <memory>

class CMultiPageData;

// PageChanges tells how an open page differs from the page's file. The history keeps one for each page that the user
// has left.
struct PageChanges {
    int level = 0;           // a value of Modified; 0 when nothing but drawings has changed
    int revision = 0;        // the revision of the file on which the copy is based
    bool isPartial = false;  // parts of the file could not be read, so it is never overwritten
    // The page as the user found it, with the symbols of the address. Only what differs from it is saved. Null while
    // the page is being opened, and in the history when `level` is 0.
    std::shared_ptr<const CMultiPageData> found;
};
