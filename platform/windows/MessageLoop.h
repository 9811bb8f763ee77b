// Runs the message loop of the main thread, and lets others see the messages that pass through it.
#pragma once

#include "platform/windows/Messaging.h"

#include <chrono>
#include <functional>
#include <optional>

// RunLoopUntil handles messages, input, timers and painting until `done` returns true; `done` is called after each
// message. False: the time ran out, or the application is quitting.
bool RunLoopUntil(const std::function<bool()>& done, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Handles what is waiting now, does the idle work and paints what is invalid. Never waits.
void PumpMessages();

// Hands a queued message to the hooks, then to PreTranslateMessage of its window and the parents, then to its window.
// False when a hook or PreTranslateMessage took it.
bool RouteMessage(MSG message);

// Ends all running loops, the innermost first.
void PostQuitMessage(int exitCode);

// Sees every key, mouse and posted message before any window does, for as long as the object exists. The newest hook
// comes first. Returning true keeps the message from all others.
class CMessageHook {
public:
    explicit CMessageHook(std::function<bool(MSG&)> filter);
    CMessageHook(const CMessageHook&) = delete;
    CMessageHook& operator=(const CMessageHook&) = delete;
    ~CMessageHook();

private:
    std::shared_ptr<std::function<bool(MSG&)>> m_filter;
};

// Is told of every message with one number, sent or posted, after its window has handled it, for as long as the object
// exists.
class CMessageObserver {
public:
    CMessageObserver(UINT message, std::function<void(const MSG&)> observer);
    CMessageObserver(const CMessageObserver&) = delete;
    CMessageObserver& operator=(const CMessageObserver&) = delete;
    ~CMessageObserver();

private:
    std::shared_ptr<std::function<void(const MSG&)>> m_observer;
};
