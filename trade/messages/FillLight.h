#pragma once

#include "platform/notices/BalloonHelp.h"
#include "platform/notices/TrayIcon.h"

// The broker's icon in the notification area of the desktop. It shows whether the user is logged in, and blinks after a
// fill until it is clicked.
class CFillLight : public CWnd {
public:
    CFillLight();

    void SetLoggedIn(bool isLoggedIn);
    void Flash(cstr text);
    bool IsFlashing() const { return m_icon.IsAnimating(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnClick();
    void OnViewModeChanged();

    CXTTrayIcon m_icon;
    CBalloonHelp m_balloon;
};
