#pragma once

#include "platform/windows/Messaging.h"

#include <memory>

// WM_HOT_KEY: posted for each press of a registered key, once for a held one; wParam is the key.
constexpr UINT WM_HOT_KEY = WM_APP + 101;

// Hears Ctrl with a function key, whichever program is in front. Only X11 allows that; elsewhere Register fails.
class CHotKeyHook {
public:
    explicit CHotKeyHook(HWND receiver);
    ~CHotKeyHook();

    // VK_F1 to VK_F12. False: there is no such key, or another program has it.
    bool Register(UINT key);
    void UnregisterAll();

private:
    class CConnection;

    std::unique_ptr<CConnection> m_connection;  // null without X11
};
