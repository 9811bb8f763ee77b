#pragma once

#include "platform/system/TrayIcon.h"
#include "platform/windows/Wnd.h"
#include "services/SessionHost.h"

// The program's icon in the desktop's notification area: it shows the session's state and opens the manager's menu.
class CSessionTray : public CWnd {
public:
    explicit CSessionTray(CWnd& manager);

    void SetState(SessionState state);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnClick(UINT mouseMessage);
    void OnTimer();

    CTrayIcon m_icon;
    UINT m_busyStep = 0;
};
