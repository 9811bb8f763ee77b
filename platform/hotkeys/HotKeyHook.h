#pragma once

#include "platform/windows/Messaging.h"

#include <memory>

// WM_HOT_KEY: posted for each press of a registered key, once for a held one; wParam is the key.
constexpr UINT WM_HOT_KEY = WM_APP + 101;

// CHotKeyHook reports Ctrl with a function key, even while another program is active. Only X11 allows that; elsewhere
// Register fails, but for tests, which post the message themselves.
class CHotKeyHook {
public:
    explicit CHotKeyHook(HWND receiver);
    ~CHotKeyHook();

    // Register takes VK_F1 to VK_F12. False: it is another key, or another program has registered this one.
    bool Register(UINT key);
    void UnregisterAll();

private:
    class CConnection;

    std::unique_ptr<CConnection> m_connection;  // connection to the X server; null on a desktop without one
};
