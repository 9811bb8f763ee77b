#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <thread>
#include <vector>

// Runs short tasks on worker threads, which are started when needed. A task must use copies of its data, and post its
// result.
class CThreadPool {
public:
    explicit CThreadPool(std::size_t maxWorkers)
        : m_maxWorkers(maxWorkers)
    {
    }
    ~CThreadPool() { Stop(); }

    // Runs the task on a worker thread. Any thread may call this.
    void AddTask(std::function<void()> task);

    // Drops the tasks that wait and waits for those that run.
    void Stop();

private:
    void Work(const std::stop_token& stop);

    const std::size_t m_maxWorkers;
    std::mutex m_mutex;  // guards all members below
    std::condition_variable_any m_taskAdded;
    std::deque<std::function<void()>> m_tasks;
    std::size_t m_idleWorkers = 0;
    std::vector<std::jthread> m_workers;
};

CThreadPool& GetThreadPool();
