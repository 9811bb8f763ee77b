#pragma once

#include "protocol/plugin/TSObj.h"

#include <chrono>
#include <functional>
#include <thread>

// Calls the plug-in regularly to keep the connections to the trade servers alive, and reports their daily reset. The
// destructor waits for a running keep-alive request: call ITSObj::Release before.
class CPluginTimer {
public:
    struct Hooks {
        std::function<bool()> isLoggedIn;  // tells whether a user is logged in; if not, no connection is kept alive
        std::function<void()> onReset;
    };

    // The hooks are called on the timer's thread.
    CPluginTimer(Ts::ITSObj& plugin, Hooks hooks, std::chrono::milliseconds period = std::chrono::seconds(10));

private:
    void TakeTurn();

    Ts::ITSObj& m_plugin;
    const Hooks m_hooks;
    std::jthread m_thread;
};
