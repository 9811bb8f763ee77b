#pragma once

#include "platform/core/String.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <thread>

// Runs tasks one after the other on its own thread.
class CTaskQueue {
public:
    explicit CTaskQueue(CString name);  // the name appears in error messages
    ~CTaskQueue() { Stop(); }

    // Starts the thread that runs the tasks. Call it on the owner's thread. A second call has no effect.
    void Start();
    void Stop();  // waits for the running task; drops all waiting tasks

    // Adds a task, from any thread. Tasks that are posted before Start wait until then.
    void Post(std::function<void()> task);
    void Clear();

private:
    void Run(std::stop_token stop);
    std::function<void()> WaitForTask(std::stop_token stop);  // waits for the next task; empty: the thread must end

    const CString m_name;
    std::mutex m_mutex;
    std::condition_variable_any m_posted;
    std::deque<std::function<void()>> m_tasks;
    std::jthread m_worker;
};
