#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

// Ends the process when the program has not come to its end in time: nobody sees it any more, but it would keep the
// next start waiting. What the user has is saved before.
class CExitWatchdog {
public:
    static constexpr std::chrono::seconds PATIENCE{60};

    explicit CExitWatchdog(std::chrono::milliseconds patience = PATIENCE);

private:
    std::mutex m_mutex;
    std::condition_variable_any m_over;
    std::jthread m_thread;  // declared last, so that it ends before the other members go
};
