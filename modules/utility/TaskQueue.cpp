/*
 * Hands tasks from any thread to one worker through a deque that m_mutex guards. The worker sleeps
 * in WaitForTask until Post or a stop request wakes it, and runs each task without the lock, so a
 * task may itself post.
 */
#include "modules/utility/TaskQueue.h"

CTaskQueue::CTaskQueue(CString name)
    : m_name(std::move(name))
{
}

void CTaskQueue::Start()
{
    if (!m_worker.joinable())
        m_worker = std::jthread([this](std::stop_token stop) { Run(stop); });
}

void CTaskQueue::Stop()
{
    if (!m_worker.joinable())
        return;
    // The assignment requests the stop and joins the thread. Clearing afterwards also drops what
    // the last task has posted.
    m_worker = {};
    Clear();
}

void CTaskQueue::Post(std::function<void()> task)
{
    {
        const std::scoped_lock lock(m_mutex);
        m_tasks.push_back(std::move(task));
    }
    m_posted.notify_one();
}

void CTaskQueue::Clear()
{
    const std::scoped_lock lock(m_mutex);
    m_tasks.clear();
}

void CTaskQueue::Run(std::stop_token stop)
{
    while (!stop.stop_requested()) {
        try {
            if (const std::function<void()> task = WaitForTask(stop))
                task();
        } catch (const std::exception& failure) {
            fmt::print(stderr, "{} {} exception\n", m_name, failure.what());
        } catch (...) {
            fmt::print(stderr, "{} unknown exception\n", m_name);
            throw;
        }
    }
}

std::function<void()> CTaskQueue::WaitForTask(std::stop_token stop)
{
    std::unique_lock lock(m_mutex);
    // The wait also succeeds when a stop is requested while tasks remain, hence the second test.
    if (!m_posted.wait(lock, stop, [this] { return !m_tasks.empty(); }) || stop.stop_requested())
        return {};
    std::function<void()> task = std::move(m_tasks.front());
    m_tasks.pop_front();
    return task;
}
