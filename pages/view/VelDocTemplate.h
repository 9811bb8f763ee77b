#pragma once

#include "platform/frames/DocTemplate.h"

#include <map>
#include <optional>

class CChildFrame;
class CvelDoc;

// The documents of one main frame: one for each work-space, in a child frame of its own.
class CvelDocTemplate : public CMultiDocTemplate {
public:
    CvelDocTemplate();

    // Returns the window of a work-space; null if it was never shown.
    CChildFrame* FindWorkspaceFrame(int workspace) const;
    CvelDoc* FindDocument(int workspace) const;
    // Opens the start page if the work-space was never shown. Null when that fails.
    CvelDoc* ActivateWorkspace(int workspace);

    void AnnouncePage(const CvelDoc& document) const;
    void AnnounceTitle(const CvelDoc& document) const;

    std::function<void()> m_onPageShown;  // called when a work-space shows another page or address
    std::function<void(int workspace, const CvelDoc&)> m_onTitleChanged;
    bool m_showsSyncState = false;  // true: all panes show to which group they belong

private:
    std::optional<int> FindWorkspace(const CvelDoc& document) const;

    std::map<int, HWND> m_frames;
};
