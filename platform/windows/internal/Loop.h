// The message loop, as this folder and the test tools see it. Qt only fills our queues and copies pictures to the
// screen; all handlers are called from our own loop.
#pragma once

#include "platform/windows/Messaging.h"

#include <chrono>

using Clock = std::chrono::steady_clock;

void WakeLoop();  // may be called from any thread

// Lets all loops handle only posted messages from now on. To be called when the desktop's server is gone, because Qt
// would call exit().
void ServeQtNoMore();
bool IsQtServed();

// QueueInput: queues input of the user, and events of the desktop, in their order. A mouse move replaces another one
// that is still last in the queue, and so does an unfinished text of the input method.
enum class Merge { Never, Moves, Compositions };
void QueueInput(std::function<void()> deliver, Merge merge = Merge::Never);

// Offers a message to the hooks and to PreTranslateMessage; true when one of them took it.
bool PreTranslate(MSG& message);
// Offers a message to the hooks alone. Before a press activates its window, they get WM_MOUSEACTIVATE for it, and may
// take the press.
bool OfferToHooks(MSG& message);
bool OfferToParents(MSG& message);
void TellObservers(const MSG& message);

// TakePostedObject returns true if the object at `address` was posted with the message that is being handled, and has
// this type. The caller then owns it.
bool TakePostedObject(LPARAM address, const std::type_info& type);

// ModalWindow: the dialog that was opened last; null: none is open. At idle times it gets WM_KICKIDLE, and the
// application's own idle work waits.
HWND& ModalWindow();
BOOL DoDefaultIdleWork();
int TakeExitCode();  // the value given to PostQuitMessage; lets loops run again

// Runs `act` when a loop without time limit, begun after this call, has nothing left to do.
void CallWhenNestedLoopWaits(std::function<void()> act);

// TimerKey: names one timer. A timer that is late fires only once.
struct TimerKey {
    HWND hwnd;
    UINT message;  // WM_TIMER for the timers of windows; the framework's own timers have other numbers
    UINT_PTR id = 0;
    bool operator==(const TimerKey&) const = default;
};
void StartTimer(const TimerKey& key, std::chrono::milliseconds period, std::function<void()> tick);
bool StopTimer(const TimerKey& key);
void StopTimersOf(HWND hwnd);
bool FireDueTimers();  // true when any timer has fired
Clock::time_point NextTimerDue();
