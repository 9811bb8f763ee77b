#pragma once

#include "platform/core/String.h"
#include "platform/windows/CmdTarget.h"

#include <functional>

class CLoginDlgBase;
class CMainFrames;
class CNoticeStack;

// CUserSession: how the user gets in and out, and what becomes of his pages when his session ends by itself.
class CUserSession : public CCmdTarget {
public:
    // `demandUpdate` is told why the server accepts this version no more.
    CUserSession(const CMainFrames& frames, CNoticeStack& notices, std::function<void(cstr reason)> demandUpdate);

    bool RunLoginDialog(cstr idOfLink);  // the personal ID that a link has named, or empty
    void OnLoggedIn();
    bool AskToLogOut();
    void KeepUnsavedPages();  // call it when another user goes on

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
    CString m_user;  // the user of the last session, whose pages are open
    bool m_hasLoggedOut = false;
};
