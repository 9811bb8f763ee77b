// Functions of higher folders that pages call. Each is handed in at the start; without it, its commands are grey.
#pragma once

#include "platform/core/Files.h"

class CvelDoc;
class CWnd;

struct PageSaveChoice {
    Path file;
    bool asSystemPage = false;
};

// Questions answer nothing when the user cancels. The caller holds the single-dialog guard.
struct PageServices {
    std::optional<PageSaveChoice> (*askPageSavePath)(CWnd& owner, cstr currentPath) = nullptr;
    std::optional<Path> (*askLayoutSavePath)(CWnd& owner) = nullptr;
    std::optional<CString> (*askPageToInsert)(CWnd& owner) = nullptr;  // a page file, a link file or an address

    // For the list of recent pages: the document was opened, or saved under a new name.
    void (*onPageVisited)(CvelDoc& document) = nullptr;
    void (*onPageSaved)(CvelDoc& document) = nullptr;

    // The user has renamed or moved a page file, or a folder of them.
    void (*onPagesMoved)(const Path& from, const Path& to) = nullptr;
};

inline PageServices& GetPageServices()
{
    static PageServices services;
    return services;
}
