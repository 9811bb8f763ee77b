#pragma once

#include "platform/core/String.h"

#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <thread>
#include <vector>

// JobTurn: which earlier jobs of the queue must have ended before this job begins.
struct JobTurn {
    std::vector<CString> subjects;  // what the job is about, such as an order; jobs that share a subject take turns
    bool isLast = false;            // true: all earlier jobs must have ended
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
