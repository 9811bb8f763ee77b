#pragma once

#include "app/MainFrameInterface.h"
#include "platform/core/Calendar.h"
#include "services/SessionHost.h"

// FrameKind: whether a main frame is opened at the program's start, or later by the user, for quotes or for trading.
enum class FrameKind { AtStart, Quotes, Trade };

// A main frame as the application manager sees it. It calls CFrameMgr::RemoveFrame and deletes itself when its window
// is destroyed.
class IManagedFrame : public IMainFrame {
public:
    // Opens the work-spaces and shows the frame, at the position of `placement` if that is given.
    virtual void InitialShow(FrameKind kind, const CWnd* placement) = 0;

    virtual void OnConnStateChanged(int state) = 0;  // Adapts the frame to a login or logout. `state` is a ConnState.
    virtual void OnLineStateChanged(QuoteLine line) = 0;
    virtual void OnServerTime(CTime now) = 0;
    // Switches one reason for the frame's warning light on or off. `kind`: a type of WarningDetail
    virtual void SetWarning(int kind, bool on) = 0;

    // True when the current work-space shows a page with panes.
    virtual bool ShowsPage() const = 0;

    // Opens the page that the command line asks for. Each argument is followed by a comma: "x,tick,2330.TW,". Call it
    // only while the user is logged in.
    virtual void RunLinkCommand(cstr arguments) = 0;

    // Passes the frame's settings to the store, as at its end, so that a crash loses none of the user's choices.
    virtual void SaveSettings() = 0;

    // Saves changed pages, and asks the user where necessary. False: he wants to keep one open.
    virtual bool SaveModified() = 0;
    // Saves unsaved changes as new pages, and returns their names.
    virtual std::vector<CString> SaveBeside() = 0;

    // Saves everything and closes the frame without a question.
    virtual void CloseForGood() = 0;

protected:
    ~IManagedFrame() = default;
};
