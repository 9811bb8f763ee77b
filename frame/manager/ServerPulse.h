#pragma once

#include "app/FrameMgrInterface.h"
#include "platform/core/Listeners.h"
#include "platform/windows/Wnd.h"

// The server's time, and a notice to every listener once a second.
class CServerPulse : public CWnd {
public:
    // Start begins to call the listeners once a second. `onTime` is called whenever the quote service announces its
    // time.
    void Start(CWnd& parent, std::function<void(CTime)> onTime);
    void Stop();

    static CTime Now();

    void AddListener(IServerTimeNotify* listener) { m_listeners.Add(listener); }
    void RemoveListener(IServerTimeNotify* listener) { m_listeners.Remove(listener); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_SERVER_TIME = WM_USER + 448;  // wParam: yyyymmdd, lParam: hhmmss

    void OnTimer();
    void OnServerTime(int date, int time);

    std::function<void(CTime)> m_onTime;
    CListeners<IServerTimeNotify> m_listeners;
    DWORD m_lastTimerMs = 0;
    DWORD m_lastPulseMs = 0;
};
