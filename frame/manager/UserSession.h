#pragma once

#include "platform/core/String.h"
#include "platform/windows/CmdTarget.h"

#include <functional>

class CLoginDlgBase;
class CMainFrames;
class CNoticeStack;

// The user's login and logout, and what happens to his pages when the session ends without his doing.
class CUserSession : public CCmdTarget {
public:
    // `demandUpdate` is called with the reason when the server no longer accepts this version.
    CUserSession(const CMainFrames& frames, CNoticeStack& notices, std::function<void(cstr reason)> demandUpdate);

    // Shows the login dialog; `idOfLink`: the personal ID that a link has named, or empty.
    bool RunLoginDialog(cstr idOfLink);
    void OnLoggedIn();
    bool AskToLogOut();
    void KeepUnsavedPages();  // saves the user's changed pages before another user logs in

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Commands
    void OnLogIn();
    void OnLogOut();
    void OnUpdateLogIn(CCmdUI* item);
    void OnUpdateLogOut(CCmdUI* item);

    bool Run(CLoginDlgBase& dialog);

    const CMainFrames& m_frames;
    CNoticeStack& m_notices;
    const std::function<void(cstr)> m_demandUpdate;
    CString m_user;  // the user of the last session, whose pages are still open
    bool m_hasLoggedOut = false;
};
