#pragma once

#include "platform/windows/Messaging.h"

#include <thread>

// CRefresher runs a long job on a thread of its own. A window is told how the job goes, and the job can be stopped
// between its steps.
class CRefresher {
public:
    static constexpr UINT WM_REFRESHED = WM_USER + 423;  // the message's wParam is an Event
    enum Event : WPARAM { Stopped, Done, Progress };     // with Progress, lParam is a value from the job

    using Job = std::function<bool(const std::stop_token&)>;  // false: the job was stopped or failed

    // Stop calls `abort`, which must end any call in which the job is waiting.
    explicit CRefresher(Job job, std::function<void()> abort = {})
        : m_job(std::move(job))
        , m_abort(std::move(abort))
    {
    }
    ~CRefresher() { EndThread(); }
    CRefresher(const CRefresher&) = delete;

    BOOL Start(HWND notified);  // starts the job, which can be done only once
    void Stop();                // returns when the job has ended; the window gets Stopped
    bool IsRunning() const { return m_isRunning; }

private:
    void EndThread();

    const Job m_job;
    const std::function<void()> m_abort;
    HWND m_notified;
    std::atomic<bool> m_isRunning = false;
    std::jthread m_worker;
};
