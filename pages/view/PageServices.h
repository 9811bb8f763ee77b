// Functions that pages call but that belong to folders above them, such as opening a dialog. The program sets them when
// it starts.
#pragma once

#include "platform/core/Files.h"

class CvelDoc;
class CWnd;

struct PageSaveChoice {
    Path file;
    bool asSystemPage = false;
};

// The ask... functions open a dialog, and return nullopt if the user cancels it. Their caller must hold a
// CSingleDBChecker, so that no second dialog can open.
struct PageServices {
    std::optional<PageSaveChoice> (*askPageSavePath)(CWnd& owner, cstr currentPath) = nullptr;
    std::optional<Path> (*askLayoutSavePath)(CWnd& owner) = nullptr;
    std::optional<CString> (*askPageToInsert)(CWnd& owner) = nullptr;  // returns a page file, a link file or an address

    // onPageVisited and onPageSaved keep the list of recent pages up to date.
    void (*onPageVisited)(CvelDoc& document) = nullptr;
    void (*onPageSaved)(CvelDoc& document) = nullptr;

    // Called after the user has renamed or moved a page file, or a folder with pages.
    void (*onPagesMoved)(const Path& from, const Path& to) = nullptr;
};

inline PageServices& GetPageServices()
{
    static PageServices services;
    return services;
}
