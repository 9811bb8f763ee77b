/*
 * Holds the state of a simulated line, wakes waiting requests when it changes, and tells
 * observers. SetState takes the observers' lock before the state's lock, and frees the latter
 * before it calls them. An observer may therefore call GetState, but SetState, Watch or Unwatch
 * would deadlock.
 */
#include "simulator/login/Line.h"

#include <utility>

CLine::State CLine::GetState() const
{
    const std::scoped_lock lock(m_mutex);
    return m_state;
}

void CLine::SetState(State state)
{
    const std::scoped_lock observersLock(m_observersMutex);
    {
        const std::scoped_lock lock(m_mutex);
        if (std::exchange(m_state, state) == state)
            return;
    }
    m_changed.notify_all();
    for (const auto& [owner, observer] : m_observers)
        observer(state);
}

void CLine::SetDelay(Traffic traffic, std::chrono::milliseconds delay)
{
    const std::scoped_lock lock(m_mutex);
    m_delays[static_cast<int>(traffic)] = delay;
}

void CLine::SetTimeOut(std::chrono::milliseconds timeOut)
{
    const std::scoped_lock lock(m_mutex);
    m_timeOut = timeOut;
}

bool CLine::AwaitAnswer(Traffic traffic, std::stop_token stop) const
{
    std::unique_lock lock(m_mutex);
    const State before = m_state;
    const auto timeOut = m_timeOut;
    const auto delay = before == State::Silent ? timeOut : m_delays[static_cast<int>(traffic)];
    // With a time-out of 30 s, a delay of 2 s gives true after 2 s, but one of 40 s gives false
    // after 30 s. A stop request ends the wait without making the condition true, so it is checked
    // separately below.
    const bool isBroken = m_changed.wait_for(lock, stop, std::min(delay, timeOut),
                                             [&] { return m_state != before || m_state == State::Off; });
    return !isBroken && delay < timeOut && !stop.stop_requested();
}

void CLine::Watch(const void* owner, Observer observer)
{
    const std::scoped_lock lock(m_observersMutex);
    m_observers[owner] = std::move(observer);
}

void CLine::Unwatch(const void* owner)
{
    const std::scoped_lock lock(m_observersMutex);
    m_observers.erase(owner);
}
