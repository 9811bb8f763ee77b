// Running the main thread's loop, and looking at what passes through it.
#pragma once

#include "platform/windows/Messaging.h"

#include <chrono>
#include <functional>
#include <optional>

// Serves messages, input, timers and painting until `done` says so; it is asked after each message.
// False when the time ran out or the application is quitting.
bool RunLoopUntil(const std::function<bool()>& done, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Serves what is waiting now, does the idle work and paints what is invalid. Never waits.
void PumpMessages();

// The way of a queued message: hooks, PreTranslateMessage from its window up, the window. False when it was taken on
// the way.
bool RouteMessage(MSG message);

// Ends all loops, the innermost first.
void PostQuitMessage(int exitCode);

// While it lives it sees every key, mouse and posted message before any window does; the newest hook comes first.
// Answering true ends the message's way.
class CMessageHook {
public:
    explicit CMessageHook(std::function<bool(MSG&)> filter);
    CMessageHook(const CMessageHook&) = delete;
    CMessageHook& operator=(const CMessageHook&) = delete;
    ~CMessageHook();

private:
    std::shared_ptr<std::function<bool(MSG&)>> m_filter;
};

// While it lives it is told of every message of one number, sent or posted, after its window has handled it.
class CMessageObserver {
public:
    CMessageObserver(UINT message, std::function<void(const MSG&)> observer);
    CMessageObserver(const CMessageObserver&) = delete;
    CMessageObserver& operator=(const CMessageObserver&) = delete;
    ~CMessageObserver();

private:
    std::shared_ptr<std::function<void(const MSG&)>> m_observer;
};
