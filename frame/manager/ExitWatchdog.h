#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

// Ends the process if the program is still running after PATIENCE. By then it has no window and the user's data are
// saved, but it would block the next start.
class CExitWatchdog {
public:
    static constexpr std::chrono::seconds PATIENCE{60};

    explicit CExitWatchdog(std::chrono::milliseconds patience = PATIENCE);

private:
    std::mutex m_mutex;
    std::condition_variable_any m_over;
    std::jthread m_thread;  // declared last, so that it ends before the other members go
};
