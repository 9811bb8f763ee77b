#pragma once

#include "frame/main/QuoteLossBand.h"
#include "frame/main/VelNoticeBar.h"
#include "services/SessionHost.h"

class CMainFrame;

// What a main frame does when its user logs in or out, and how it shows the state of the connections.
class CFrameSession {
public:
    explicit CFrameSession(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    bool CreateBars();
    void ShowReportChannels();  // shows the channels in the status bar
    void Join();                // prepares a frame that is opened after the login, and so gets no notice of it

    void OnLoginState(int state);  // adapts the frame to a login or logout; `state`: a ConnState
    void OnQuoteLine(QuoteLine line);
    void OnReportLines();
    void OnConnected();  // calls OnLoggedIn as soon as no question or menu is open
    void ShowAgeOfQuotes();
    bool IsChanging() const;

    // The user and the login state, for the title of the frame.
    static CString GetLoginText();
    CString GetLinesText() const;

private:
    void OnLoggedIn();
    void ShowLostLines();

    CMainFrame& m_frame;
    CVelNoticeBar m_noticeBar;
    CQuoteLossBand m_quoteLossBand;
    QuoteLine m_quoteLine = QuoteLine::NotConnected;
    bool m_showsOldQuotes = false;
    bool m_isLoggedIn = false;
};
