#pragma once

#include "platform/windows/Messaging.h"

#include <vector>

// The windows that get every event. A handler may add and remove windows, and may send further events.
class CNotifyWindows {
public:
    bool Add(HWND window);
    bool Remove(HWND window);
    void RemoveAll();

    // To those registered when it starts and still registered at their turn.
    void Send(UINT message, WPARAM wParam, LPARAM lParam);

private:
    std::vector<HWND> m_windows;  // during a pass, one that was removed leaves a null in its place
    int m_passes = 0;
};
