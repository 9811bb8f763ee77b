#pragma once

#include "platform/windows/Wnd.h"

#include <chrono>

// CRetry: asks a server again that has refused the client, failed or fallen silent. Each further time it waits longer,
// up to a minute, and it never gives up by itself.
class CRetry : public CWnd {
public:
    using Clock = std::chrono::steady_clock;

    explicit CRetry(std::function<void()> ask)
        : m_ask(std::move(ask))
    {
    }
    ~CRetry() override { DestroyWindow(); }

    // Calls `ask` after the wait, from the message loop. A second call changes nothing until then.
    void AskAgain();
    void Cancel();

    // Returns the wait before the next attempt. The first one is due at once. There is no call for a success: a server
    // may accept each login and end it at once. The waits begin anew after a time without any refusal.
    std::chrono::milliseconds TakeWait(Clock::time_point now);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTimer();

    const std::function<void()> m_ask;
    bool m_isWaiting = false;
    std::chrono::milliseconds m_wait{0};
    Clock::time_point m_dueAt;  // the time of the last attempt, which may still be to come
};
