#pragma once

#include "frame/manager/ManagedFrame.h"

#include <functional>

// The open main frames, oldest first. Each has a number, with settings and pages of its own.
class CMainFrames {
public:
    // Makes the window of a main frame with that number, still hidden; null when that fails.
    using Factory = std::function<IManagedFrame*(int frameNumber)>;

    explicit CMainFrames(Factory make);

    // Opens a frame; at the start as many as were open at the last end, else one. Too many are refused with a message.
    bool Open(FrameKind kind, const CWnd* placement);
    bool Remove(const IManagedFrame* frame);  // true: the frame was the last
    void CloseForGood();                      // newest first

    int GetCount() const { return static_cast<int>(m_frames.size()); }
    IManagedFrame* GetAt(int index) const;
    IManagedFrame* GetActive() const;  // the active frame, else the first; null when there is none
    CWnd* GetDialogOwner() const;      // the active one's window
    auto begin() const { return m_frames.begin(); }
    auto end() const { return m_frames.end(); }

    void SaveNumbers() const;                      // keeps the frames' numbers for the next start
    bool SaveModifiedPages() const;                // false: the user keeps one open
    std::vector<CString> SavePagesBeside() const;  // unsaved work becomes new pages; answers their names

private:
    int GetFreeNumber() const;

    const Factory m_make;
    std::vector<IManagedFrame*> m_frames;
};
