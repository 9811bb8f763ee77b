#pragma once

#include "platform/windows/Wnd.h"

class CMainFrame;

// The frame's one gate to another page, and to the begin and end of a session. While a question or a menu is open, or
// the user drags something, the page stays, and what wants to replace it waits.
class CPageGate : public CWnd {
public:
    explicit CPageGate(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // Answers what `open` does, or true while it waits. Of several that wait only the last is wanted, and
    // none once the session has ended.
    bool Pass(std::function<bool()> open);

    // Runs `step` later in any case. Steps keep their order, and pages wait for them.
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
