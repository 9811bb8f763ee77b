#pragma once

#include "platform/windows/Wnd.h"

#include <set>

// A sign that something is late: it blinks ten times and then stays red, until the last reason is gone. A click opens
// the system messages.
class CWarningMsgStatic : public CWnd {
public:
    static constexpr int WIDTH = 28, HEIGHT = 24;

    bool Create(CWnd& parent, UINT id);

    // Adds or removes a reason for the sign. `kind` is a type of WarningDetail. Returns whether the sign is visible
    // now.
    bool SetWarning(int kind, bool on);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum class State { Hidden, Teal, Red, Hovered, Steady };

    // Messages
    void OnPaint();
    void OnTimer();
    void OnMouseMove();
    void OnMouseLeave();
    void OnLButtonDown();

    void SetState(State state);

    State m_state = State::Hidden;
    std::set<int> m_kinds;
    int m_blinks = 0;  // blinks still to come
};
