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
    CString NameInNotes(const CvelDoc& document) const;  // empty for a document outside the work-spaces

    std::function<void()> m_onPageShown;  // called when a work-space shows another page or address
    std::function<void(int workspace, const CvelDoc&)> m_onTitleChanged;
    // names a work-space in notes for the next start, each frame's and each user's differently
    std::function<CString(int workspace)> m_nameInNotes;
    bool m_showsSyncState = false;  // true: all panes show to which group they belong

private:
    std::optional<int> FindWorkspace(const CvelDoc& document) const;

    std::map<int, HWND> m_frames;
};
