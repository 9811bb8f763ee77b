#pragma once

#include "platform/windows/Messaging.h"

#include <memory>

// Posted; wParam is the key. A key that is held counts once.
constexpr UINT WM_HOT_KEY = WM_APP + 101;

// Hears Ctrl with a function key whichever program is in front. Only an X11 desktop lets it; elsewhere it has no keys.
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
