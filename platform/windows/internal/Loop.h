// The message loop's side for this folder and the test tools. Qt only fills our queues and copies pictures; all
// handlers are called from our own loop.
#pragma once

#include "platform/windows/Messaging.h"

#include <chrono>

using Clock = std::chrono::steady_clock;

void WakeLoop();  // any thread

// The desktop's server is gone. Loops go on with what we post, and Qt is not asked: it would call exit().
void ServeQtNoMore();
bool IsQtServed();

// Input, and news from the desktop, in their order. A mouse move replaces one that is still last in the queue.
enum class Merge { Never, WithLast };
void QueueInput(std::function<void()> deliver, Merge merge = Merge::Never);

// Hooks and pre-translation; true when one of them took the message.
bool PreTranslate(MSG& message);
bool OfferToParents(MSG& message);
void TellObservers(const MSG& message);

// Hands over the object of the posted message being dispatched, if `address` is its and it has this type.
bool TakePostedObject(LPARAM address, const std::type_info& type);

// The innermost modal window; null: none. It gets WM_KICKIDLE at idle times, and the application's own idle work waits.
HWND& ModalWindow();
BOOL DoDefaultIdleWork();
int TakeExitCode();  // lets loops run again, too

// Runs `act` when a loop without time limit, begun after this call, has nothing left to do.
void CallWhenNestedLoopWaits(std::function<void()> act);

// Timers. One that is late fires once.
struct TimerKey {
    HWND hwnd;
    UINT message;  // WM_TIMER; other numbers keep the framework's own timers apart
    UINT_PTR id = 0;
    bool operator==(const TimerKey&) const = default;
};
void StartTimer(const TimerKey& key, std::chrono::milliseconds period, std::function<void()> tick);
bool StopTimer(const TimerKey& key);
void StopTimersOf(HWND hwnd);
bool FireDueTimers();  // true when any fired
Clock::time_point NextTimerDue();
