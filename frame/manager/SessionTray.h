#pragma once

#include "platform/system/TrayIcon.h"
#include "platform/windows/Wnd.h"
#include "services/SessionHost.h"

class CAppMenuMap;

// The program's icon in the desktop's notification area: it shows the session's state and opens the manager's menu.
class CSessionTray : public CWnd {
public:
    CSessionTray(CWnd& manager, const CAppMenuMap& applications);

    // Shows the login state in the icon, until another state is set.
    void SetLoginState(int state) { Show(state); }
    void SetLineState(QuoteLine line) { Show(static_cast<int>(line)); }

    void ShowIcon(bool show) { m_icon.Show(show); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void Show(int state);
    void OnClick(UINT mouseMessage);
    void OnTimer();

    const CAppMenuMap& m_applications;
    CTrayIcon m_icon;
    CString m_text;  // text of the state shown
    UINT m_busyStep = 0;
};
