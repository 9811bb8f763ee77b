#pragma once

#include "protocol/plugin/TSObj.h"

#include <chrono>
#include <functional>
#include <thread>

// Gives the plug-in its turns to keep the trade servers' lines alive, and tells when their daily reset has come.
// Its end waits for a keep-alive that is under way: release the plug-in first.
class CPluginTimer {
public:
    struct Hooks {
        std::function<bool()> isLoggedIn;  // lines are kept alive only while somebody is logged in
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
