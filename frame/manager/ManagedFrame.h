#pragma once

#include "app/MainFrameInterface.h"
#include "platform/core/Calendar.h"
#include "services/SessionHost.h"

// Why a main frame is opened.
enum class FrameKind { AtStart, Quotes, Trade };

// A main frame as the application manager sees it. It deletes itself with its window, and calls
// CFrameMgr::RemoveFrame before.
class IManagedFrame : public IMainFrame {
public:
    // Opens its work-spaces and shows it: where `placement` stands, if that is given.
    virtual void InitialShow(FrameKind kind, const CWnd* placement) = 0;

    virtual void OnConnStateChanged(int state) = 0;  // `state` is a ConnState of the login
    virtual void OnLineStateChanged(QuoteLine line) = 0;
    virtual void OnServerTime(CTime now) = 0;
    virtual void SetWarning(int kind, bool on) = 0;  // a type of WarningDetail

    // Does the current work-space show a page with panes?
    virtual bool ShowsPage() const = 0;

    // Arguments of the command line, each followed by a comma: "x,tick,2330.TW,". Only while the user is logged in.
    virtual void RunLinkCommand(cstr arguments) = 0;

    // Hands its settings to the store, as at its end: nothing that the user has chosen is lost in a crash.
    virtual void SaveSettings() = 0;

    // Saves changed pages, and asks where it must. False: the user keeps one open.
    virtual bool SaveModified() = 0;
    // Makes new pages of what is not saved, and answers their names.
    virtual std::vector<CString> SaveBeside() = 0;

    // Saves everything and goes, without a question.
    virtual void CloseForGood() = 0;

protected:
    ~IManagedFrame() = default;
};
