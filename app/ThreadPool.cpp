#include "app/ThreadPool.h"

#include "modules/log/Log.h"

void CThreadPool::AddTask(std::function<void()> task)
{
    const std::scoped_lock lock(m_mutex);
    m_tasks.push_back(std::move(task));
    if (m_tasks.size() > m_idleWorkers && m_workers.size() < m_maxWorkers)
        m_workers.emplace_back([this](std::stop_token stop) { Work(stop); });
    m_taskAdded.notify_one();
}

void CThreadPool::Stop()
{
    // declared before the lock, and so destroyed after it: the threads need the mutex to end
    std::vector<std::jthread> workers;
    const std::scoped_lock lock(m_mutex);
    m_tasks.clear();
    workers.swap(m_workers);
}

void CThreadPool::Work(const std::stop_token& stop)
{
    for (;;) {
        std::unique_lock lock(m_mutex);
        ++m_idleWorkers;
        const bool hasTask = m_taskAdded.wait(lock, stop, [this] { return !m_tasks.empty(); });
        --m_idleWorkers;
        if (!hasTask)
            return;
        const auto task = std::move(m_tasks.front());
        m_tasks.pop_front();
        lock.unlock();
        try {
            task();
        } catch (const std::exception& failure) {
            MainLog().Error("CThreadPool: a task failed: {}", failure.what());
        }
    }
}

CThreadPool& GetThreadPool()
{
    static CThreadPool pool(24);
    return pool;
}
