#pragma once

#include "platform/core/Guarded.h"
#include "platform/windows/Wnd.h"

struct SystemMessage;

// Carries out what the quote servers order, such as to log out, log in again or use other servers. Shows their
// announcements.
class CServerOrders : public CWnd {
public:
    // Takes a system message, as XML; may be called on any thread.
    void OnServerMessage(cstr xml);

    // Logs the user out and in again after a random time, unless he has logged in after `orderedAt`, the server's time
    // as "yyyymmdd-hhmmss".
    void ScheduleRelogin(cstr orderedAt);
    void CancelScheduled();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_SYSTEM_MESSAGES = WM_USER + 121;
    enum Timer { RELOGIN_TIMER = 1, FORCED_LOGOUT_TIMER };

    // Messages
    void OnSystemMessages();
    void OnTimer(UINT_PTR id);

    void Schedule(Timer timer);

    Guarded<std::vector<CString>> m_waiting;  // system messages that OnSystemMessages has not taken yet
    bool m_isScheduled[FORCED_LOGOUT_TIMER + 1] = {};
    CString m_forcedLogoutText;
};
