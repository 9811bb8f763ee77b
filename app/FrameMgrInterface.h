#pragma once

#include "platform/core/Calendar.h"
#include "platform/windows/Messaging.h"

class CDialog;
class CWnd;
class IMainFrame;

// OnServerTimeTick is called about once a second until the listener is destroyed. Listeners may be added and removed at
// any time, even during the call.
class IServerTimeNotify {
public:
    virtual void OnServerTimeTick() = 0;

protected:
    ~IServerTimeNotify();
};

// The application manager: the hidden window that owns the main frames and outlives them.
class IFrameMgr {
public:
    virtual CWnd& GetManagerWindow() = 0;

    // Returns how many main frames are open. GetFrameAt(0) is the oldest.
    virtual int GetFrameCount() const = 0;
    virtual IMainFrame* GetFrameAt(int index) const = 0;  // returns a main frame; null when there is no such frame
    virtual void BroadcastToFrames(UINT message, WPARAM wParam, LPARAM lParam) = 0;

    // Shows a modal dialog. While another one is open, returns IDCANCEL at once.
    virtual int RunModal(CDialog& dialog) = 0;

    // Returns the server's time, or the machine's while that is unknown.
    virtual CTime GetServerTime() = 0;
    virtual void AddServerTimeNotify(IServerTimeNotify* listener) = 0;
    virtual void RemoveServerTimeNotify(IServerTimeNotify* listener) = 0;

protected:
    ~IFrameMgr() = default;
};

// Returns the application manager. Null before the program has started, after it has ended, and in tests of single
// windows.
IFrameMgr* GetFrameMgr();
void SetFrameMgr(IFrameMgr* manager);
