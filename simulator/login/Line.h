#pragma once

#include <array>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>

// CLine: the simulated connection between the client and the login service and broker. A tester can cut it and slow it
// down. Any thread may call it.
class CLine {
public:
    enum class State { On, Off, Silent };  // Off: connecting fails; Silent: what is sent is never answered
    enum class Traffic { Login, Query, Order };
    using Observer = std::function<void(State)>;

    State GetState() const;
    void SetState(State state);
    void SetDelay(Traffic traffic, std::chrono::milliseconds delay);
    void SetTimeOut(std::chrono::milliseconds timeOut);  // sets how long a client waits for an answer

    // AwaitAnswer simulates the time that a server takes to answer: it waits for the delay that SetDelay has set. It
    // returns false if the client gets no answer, because the delay reaches the time-out, the line is not On all the
    // time, or `stop` was requested.
    bool AwaitAnswer(Traffic traffic, std::stop_token stop) const;

    // Calls `observer` with each new state, until Unwatch has returned.
    void Watch(const void* owner, Observer observer);
    void Unwatch(const void* owner);

private:
    mutable std::mutex m_mutex;
    mutable std::condition_variable_any m_changed;
    State m_state = State::On;
    std::array<std::chrono::milliseconds, 3> m_delays{};
    std::chrono::milliseconds m_timeOut = std::chrono::seconds(30);

    std::mutex m_observersMutex;
    std::map<const void*, Observer> m_observers;
};
