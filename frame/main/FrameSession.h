#pragma once

#include "frame/main/QuoteLossBand.h"
#include "frame/main/VelNoticeBar.h"
#include "services/SessionHost.h"

class CMainFrame;

// CFrameSession: what a main frame does as its user comes and goes, and shows as the lines to the servers do.
class CFrameSession {
public:
    explicit CFrameSession(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    bool CreateBars();
    void ShowReportChannels();  // shows the channels in the status bar
    void Join();                // a frame that opens during a session hears of no login

    void OnLoginState(int state);  // a ConnState
    void OnQuoteLine(QuoteLine line);
    void OnReportLines();
    void OnConnected();  // the login is complete, but a question may still be open
    void ShowAgeOfQuotes();
    bool IsChanging() const;

    // The text for the frame's title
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
