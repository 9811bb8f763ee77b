#pragma once

#include "platform/core/String.h"

#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <thread>
#include <vector>

// Tells for which earlier jobs of the queue a job must wait.
struct JobTurn {
    std::vector<CString> subjects;  // waits for earlier jobs that share one of these subjects
    bool isLast = false;            // waits for all earlier jobs
};

// Runs jobs in the order in which they were added, on as many threads as needed, up to a maximum.
class CWorkQueue {
public:
    using Job = std::function<void(std::stop_token)>;

    explicit CWorkQueue(std::size_t mostThreads);
    ~CWorkQueue() { Close(); }

    bool Add(Job job, JobTurn turn = {});  // false once it is closed

    // Runs the remaining jobs with a stopped token, so that each can still report its end. Waits for all of them.
    void Close();

private:
    struct Entry {
        Job job;
        JobTurn turn;
        bool isRunning = false;
    };
    using Entries = std::list<Entry>;

    void Work(std::stop_token stop);
    Entries::iterator FindNext();

    const std::size_t m_mostThreads;
    std::mutex m_mutex;
    std::condition_variable_any m_mayRun;
    Entries m_entries;  // jobs that are waiting or running
    bool m_isClosed = false;
    std::vector<std::jthread> m_threads;
};
