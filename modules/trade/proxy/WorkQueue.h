#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// Threads that take jobs in the order in which they came.
class CWorkQueue {
public:
    using Job = std::function<void(std::stop_token)>;

    explicit CWorkQueue(int threadCount);
    ~CWorkQueue() { Close(); }

    bool Add(Job job);  // false once it is closed

    // The jobs that are left still run, with their token stopped, so that each can tell how it ended.
    void Close();

private:
    void Work(std::stop_token stop);

    std::mutex m_mutex;
    std::condition_variable_any m_hasJob;
    std::deque<Job> m_jobs;
    bool m_isClosed = false;
    std::vector<std::jthread> m_threads;
};
