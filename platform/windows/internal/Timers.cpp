/*
 * Runs the timers from one unsorted list, searched anew for each question. StartTimer replaces a
 * timer with the same key and wakes the loop; FireDueTimers calls what is due, and NextTimerDue
 * returns the greatest time point when no timer runs.
 */
#include "platform/windows/internal/Loop.h"

namespace {

struct Timer {
    TimerKey key;
    std::chrono::milliseconds period;
    Clock::time_point due;
    std::function<void()> tick;
};

std::vector<Timer>& Timers()
{
    static auto& timers = *new std::vector<Timer>;  // never destroyed, because static windows are destroyed late
    return timers;
}

}  // namespace

void StartTimer(const TimerKey& key, std::chrono::milliseconds period, std::function<void()> tick)
{
    StopTimer(key);
    Timers().push_back({key, period, Clock::now() + period, std::move(tick)});
    WakeLoop();
}

bool StopTimer(const TimerKey& key)
{
    return std::erase_if(Timers(), [&](const Timer& timer) { return timer.key == key; }) > 0;
}

void StopTimersOf(HWND hwnd)
{
    std::erase_if(Timers(), [&](const Timer& timer) { return timer.key.hwnd == hwnd; });
}

bool FireDueTimers()
{
    const Clock::time_point now = Clock::now();
    bool fired = false;
    // looks for the next timer anew each time, because a handler may start and stop any timer
    while (NextTimerDue() <= now) {
        Timer& timer = *std::ranges::min_element(Timers(), {}, &Timer::due);
        // Missed ticks are dropped. With a period of 100 and due at 1000, a call at 1030 sets
        // 1100, but one at 1250 sets 1350.
        timer.due = timer.due + timer.period > now ? timer.due + timer.period : now + timer.period;
        // Copied, because the handler may stop or restart this very timer, which would destroy the
        // function while it runs.
        const std::function<void()> tick = timer.tick;
        tick();
        fired = true;
    }
    return fired;
}

Clock::time_point NextTimerDue()
{
    return Timers().empty() ? Clock::time_point::max() : std::ranges::min_element(Timers(), {}, &Timer::due)->due;
}
