#pragma once

#include "platform/windows/Wnd.h"

class CMainFrame;

// CPageGate delays steps that replace the frame's page, or that begin or end a session, while a dialog or a menu is
// open above the page or the user drags something.
class CPageGate : public CWnd {
public:
    explicit CPageGate(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // Calls `open` at once and returns its result, unless a dialog, a menu or a drag is using the page. Otherwise
    // returns true, and calls `open` when the page is free. Only the latest `open` waits, and a logout drops it.
    bool Pass(std::function<bool()> open);

    // Calls `step` when the page is free, but never at once. Steps are called in the order in which they came, and
    // before an `open` that Pass has kept waiting.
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
