#include "services/Refresher.h"

BOOL CRefresher::Start(HWND notified)
{
    if (m_worker.joinable())
        return FALSE;
    m_notified = notified;
    m_isRunning = true;
    m_worker = std::jthread([this](const std::stop_token& stop) {
        const bool isDone = m_job(stop) && !stop.stop_requested();
        m_isRunning = false;
        if (!stop.stop_requested())
            PostMessage(m_notified, WM_REFRESHED, isDone ? Done : Stopped);
    });
    return TRUE;
}

void CRefresher::Stop()
{
    EndThread();
    PostMessage(m_notified, WM_REFRESHED, Stopped);
}

void CRefresher::EndThread()
{
    m_worker.request_stop();
    if (m_abort && m_isRunning)
        m_abort();
    m_worker = {};
}
