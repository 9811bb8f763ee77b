#pragma once

#include "frame/manager/ManagedFrame.h"

#include <functional>

// The open main frames, oldest first. Each has a number, with settings and pages of its own.
class CMainFrames {
public:
    // Factory: makes the main frame with the given number, still hidden. Returns null if that fails.
    using Factory = std::function<IManagedFrame*(int frameNumber)>;

    explicit CMainFrames(Factory make);

    // Opens one frame, or at the start as many as were open at the last end. Shows a message when too many are open.
    bool Open(FrameKind kind, const CWnd* placement);
    bool Remove(const IManagedFrame* frame);  // removes the frame from the list; true: it was the last
    void CloseForGood();                      // closes all frames, the newest first

    int GetCount() const { return static_cast<int>(m_frames.size()); }
    IManagedFrame* GetAt(int index) const;
    IManagedFrame* GetActive() const;  // the active frame, else the first; null when there is none
    CWnd* GetDialogOwner() const;      // the window of the active frame
    auto begin() const { return m_frames.begin(); }
    auto end() const { return m_frames.end(); }

    void SaveNumbers() const;  // saves the frames' numbers for the next start
    // Saves changed pages, and asks the user where necessary; false: he wants to keep a page open.
    bool SaveModifiedPages() const;
    std::vector<CString> SavePagesBeside() const;  // saves unsaved changes as new pages, and returns their names

private:
    int GetFreeNumber() const;

    const Factory m_make;
    std::vector<IManagedFrame*> m_frames;
};
