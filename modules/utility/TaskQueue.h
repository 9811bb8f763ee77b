#pragma once

#include "platform/core/String.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <thread>

// One thread that runs what is posted to it, in turn.
class CTaskQueue {
public:
    explicit CTaskQueue(CString name);  // `name` is for the error lines
    ~CTaskQueue() { Stop(); }

    // For the owner's thread. A second call does nothing.
    void Start();
    void Stop();  // waits for the running task; those that wait are dropped

    // Any thread. What is posted while the queue stands waits for the next Start.
    void Post(std::function<void()> task);
    void Clear();

private:
    void Run(std::stop_token stop);
    std::function<void()> WaitForTask(std::stop_token stop);  // empty: it is to stop

    const CString m_name;
    std::mutex m_mutex;
    std::condition_variable_any m_posted;
    std::deque<std::function<void()>> m_tasks;
    std::jthread m_worker;
};
