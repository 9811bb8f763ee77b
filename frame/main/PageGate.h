#pragma once

#include "platform/windows/Wnd.h"

class CMainFrame;

// Whatever replaces the page of a frame, or begins or ends a session, passes through here. While a question or a menu
// is open, or the user drags something, the page stays and all these steps wait.
class CPageGate : public CWnd {
public:
    explicit CPageGate(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // Calls `open` now and returns its result, or returns true and calls it later. Of several that wait only the last
    // is called, and none after the end of the session.
    bool Pass(std::function<bool()> open);

    // Calls `step` later in any case. Steps keep their order, and waiting pages come after them.
    void TakeTurn(std::function<void()> step);
    bool HasStepsToTake() const { return !m_steps.empty() || m_isTakingStep; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTimer();

    bool IsPageInUse() const;
    void LookAgainSoon();

    CMainFrame& m_frame;
    std::deque<std::function<void()>> m_steps;
    std::function<bool()> m_open;
    bool m_isTakingStep = false;
};
