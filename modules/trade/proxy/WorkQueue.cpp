#include "modules/trade/proxy/WorkQueue.h"

CWorkQueue::CWorkQueue(int threadCount)
{
    for (int i = 0; i < threadCount; ++i)
        m_threads.emplace_back([this](std::stop_token stop) { Work(stop); });
}

bool CWorkQueue::Add(Job job)
{
    const std::scoped_lock lock(m_mutex);
    if (m_isClosed)
        return false;
    m_jobs.push_back(std::move(job));
    m_hasJob.notify_one();
    return true;
}

void CWorkQueue::Close()
{
    {
        const std::scoped_lock lock(m_mutex);
        m_isClosed = true;
    }
    for (std::jthread& thread : m_threads)
        thread.request_stop();
    m_threads.clear();
}

void CWorkQueue::Work(std::stop_token stop)
{
    std::unique_lock lock(m_mutex);
    while (m_hasJob.wait(lock, stop, [&] { return !m_jobs.empty(); })) {
        const Job job = std::move(m_jobs.front());
        m_jobs.pop_front();
        lock.unlock();
        job(stop);
        lock.lock();
    }
}
