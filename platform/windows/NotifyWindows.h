#pragma once

#include "platform/windows/Messaging.h"

#include <vector>

// A list of windows that get events. A handler may add and remove windows, and may send further events.
class CNotifyWindows {
public:
    bool Add(HWND window);
    bool Remove(HWND window);
    void RemoveAll();

    // Sends a message to the windows that are on the list when Send starts, and still are when their turn comes.
    void Send(UINT message, WPARAM wParam, LPARAM lParam);

private:
    std::vector<HWND> m_windows;  // while Send runs, a removed window leaves a null in its place
    int m_passes = 0;
};
