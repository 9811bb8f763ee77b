#pragma once

#include "platform/windows/Wnd.h"

class CMainFrame;

// CPageGate: delays changes of the page, logins and logouts while a dialog or a menu is open, or while the user drags
// something.
class CPageGate : public CWnd {
public:
    explicit CPageGate(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // Pass calls `open` and returns its result. While a dialog, a menu or a drag is using the page, it returns true and
    // calls `open` later, unless a newer `open` or a logout comes first.
    bool Pass(std::function<bool()> open);

    // TakeTurn has `step` called later, when no dialog, menu or drag is using the page. Steps are called in the order
    // in which they were given, and before the function that waits in Pass.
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
