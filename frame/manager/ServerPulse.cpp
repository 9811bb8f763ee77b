#include "frame/manager/ServerPulse.h"

#include "app/settings/AppIni.h"
#include "modules/log/Log.h"
#include "modules/quotes/Connection.h"

namespace {

constexpr DWORD PULSE_MS = 1000;
constexpr DWORD STALL_WORTH_LOGGING_MS = 2000;

}  // namespace

const MessageMap CServerPulse::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_TIMER, &CServerPulse::OnTimer},
                                              {WM_SERVER_TIME, &CServerPulse::OnServerTime},
                                          }};

void CServerPulse::Start(CWnd& parent, std::function<void(CTime)> onTime)
{
    m_onTime = std::move(onTime);
    CreateMessageWindow(&parent);
    m_lastTimerMs = m_lastPulseMs = GetTickCount();
    SetTimer(1, GetAppIni().systemTimeIntervalMs);
    NyDAddTimerEvent([window = m_hWnd](int date, int time) { ::PostMessage(window, WM_SERVER_TIME, date, time); });
}

void CServerPulse::Stop()
{
    NyDRemoveTimerEvent();
    DestroyWindow();
}

// Returns the server's time, or the machine's while that is unknown. The server is asked at each call, because the
// embedded market's clock can pause, run faster and jump.
CTime CServerPulse::Now()
{
    const int date = NyDGetServerDate();
    const int time = NyDGetServerTime();
    return date > 0 && time >= 0 ? CTime(date, time) : CTime::GetCurrentTime();
}

void CServerPulse::OnTimer()
{
    const DWORD now = GetTickCount();
    if (const DWORD gap = now - std::exchange(m_lastTimerMs, now); gap >= STALL_WORTH_LOGGING_MS)
        MainLog().Info("TimerShift: the windows were not served for {} ms", gap);

    // Accepts a timer that comes up to half a period early. Otherwise the listeners would sometimes be called a whole
    // period late.
    if (now - m_lastPulseMs + GetAppIni().systemTimeIntervalMs / 2 < PULSE_MS)
        return;
    m_lastPulseMs = now;
    m_listeners.Call(&IServerTimeNotify::OnServerTimeTick);
}

void CServerPulse::OnServerTime(int date, int time)
{
    m_onTime(CTime(date, time));
}
