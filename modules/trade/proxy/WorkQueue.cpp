/*
 * Runs queued jobs on threads that are started as the list grows. An entry stays in the list while
 * its job runs, so later jobs can see that they must still wait for it. The list is shared under
 * one mutex, which is released during a job.
 */
#include "modules/trade/proxy/WorkQueue.h"

#include "platform/core/FreedMemory.h"

#include <algorithm>

CWorkQueue::CWorkQueue(std::size_t mostThreads)
    : m_mostThreads(mostThreads)
{
}

bool CWorkQueue::Add(Job job, JobTurn turn)
{
    const std::scoped_lock lock(m_mutex);
    if (m_isClosed)
        return false;
    m_entries.push_back({std::move(job), std::move(turn)});
    if (m_threads.size() < std::min(m_entries.size(), m_mostThreads))
        m_threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    m_mayRun.notify_one();
    return true;
}

void CWorkQueue::Close()
{
    {
        const std::scoped_lock lock(m_mutex);
        m_isClosed = true;
    }
    // The mutex must be free here: the threads need it to finish their jobs, and clear() joins
    // them.
    for (std::jthread& thread : m_threads)
        thread.request_stop();
    m_threads.clear();
}

void CWorkQueue::Work(std::stop_token stop)
{
    std::unique_lock lock(m_mutex);
    // After a stop request the wait no longer sleeps, but it still returns true while a job can
    // run, so the remaining jobs are taken.
    while (m_mayRun.wait(lock, stop, [&] { return FindNext() != m_entries.end(); })) {
        const auto entry = FindNext();
        entry->isRunning = true;
        lock.unlock();
        entry->job(stop);
        WipeStack();
        lock.lock();
        m_entries.erase(entry);
        m_mayRun.notify_all();  // wakes the threads whose next job had to wait for this one
    }
}

CWorkQueue::Entries::iterator CWorkQueue::FindNext()
{
    for (auto entry = m_entries.begin(); entry != m_entries.end(); ++entry) {
        const JobTurn& turn = entry->turn;
        // Looks only at entries before this one, so a job with isLast holds back later jobs only
        // if they share a subject.
        const auto mustEndFirst = [&](const Entry& earlier) {
            const auto& subjects = earlier.turn.subjects;
            return turn.isLast || std::ranges::find_first_of(subjects, turn.subjects) != subjects.end();
        };
        if (!entry->isRunning && std::none_of(m_entries.begin(), entry, mustEndFirst))
            return entry;
    }
    return m_entries.end();
}
