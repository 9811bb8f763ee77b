#pragma once

#include "platform/core/String.h"

#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <thread>
#include <vector>

// JobTurn: the earlier jobs of the queue for which a job waits.
struct JobTurn {
    std::vector<CString> subjects;  // waits for jobs about any of these
    bool isLast = false;            // waits for all earlier jobs
};

// Runs jobs on as many threads as they need, up to a number, and takes them in the order in which they came.
class CWorkQueue {
public:
    using Job = std::function<void(std::stop_token)>;

    explicit CWorkQueue(std::size_t mostThreads);
    ~CWorkQueue() { Close(); }

    bool Add(Job job, JobTurn turn = {});  // false once it is closed

    // The jobs that are left still run, with their token stopped, so that each can tell how it ended.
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
    Entries m_entries;  // waiting and running
    bool m_isClosed = false;
    std::vector<std::jthread> m_threads;
};
