#pragma once

#include "platform/windows/Wnd.h"

// CAskAgain: makes a window repeat its question about holdings after a fill. A broker's lists of holdings follow his
// reports late, and tell nothing about how far they have come. So the question is repeated without an end, each time
// after twice as long.
class CAskAgain {
public:
    static constexpr UINT_PTR timer = 9242;

    void Begin(CWnd& window) { Wait(window, shortestPauseMs); }
    void Continue(CWnd& window) { Wait(window, m_pauseMs * 2); }  // after the window has asked on `timer`

private:
    static constexpr UINT shortestPauseMs = 1000;

    void Wait(CWnd& window, UINT pauseMs)
    {
        m_pauseMs = pauseMs;
        window.SetTimer(timer, pauseMs);
    }

    UINT m_pauseMs = 0;
};
