/*
 * Holds the waiting tasks by symbol and moves them out when a trade fires them or a caller removes
 * them. PushTick only numbers a trade and queues it; the worker does the comparison later. The
 * lock of m_waiting decides between firing and removal, so a task goes to one of the two.
 */
#include "trade/mit/TaskAlgm1.h"

#include "modules/quotes/Monitors.h"

namespace {

template <class Entries, class Test>
void MoveOut(Entries& entries, CTaskAlgm1::Tasks& taken, Test isMeant)
{
    // Erasing from the list leaves the order of the other entries alone, so tasks come out oldest
    // first within a symbol.
    for (auto entry = entries.begin(); entry != entries.end();) {
        if (isMeant(*entry)) {
            taken.push_back(std::move(entry->task));
            entry = entries.erase(entry);
        } else {
            ++entry;
        }
    }
}

}  // namespace

CTaskAlgm1::CTaskAlgm1(std::function<void(Tasks)> whenTouched)
    : m_whenTouched(std::move(whenTouched))
{
    m_worker.Start();
}

void CTaskAlgm1::AddTask(CMITTask task)
{
    m_waiting.With([&](auto& waiting) {
        std::list<Entry>& entries = waiting[task.GetOrder().prodId];
        entries.push_back({m_pushedTicks, std::move(task)});
    });
}

CTaskAlgm1::Tasks CTaskAlgm1::RemoveTasks(const Filter& isMeant)
{
    Tasks removed;
    m_waiting.With([&](auto& waiting) {
        for (auto& [symbol, entries] : waiting)
            MoveOut(entries, removed, [&](const Entry& entry) { return isMeant(entry.task); });
    });
    return removed;
}

CTaskAlgm1::Tasks CTaskAlgm1::FindTasks(const Filter& isMeant) const
{
    Tasks found;
    m_waiting.With([&](const auto& waiting) {
        for (const auto& [symbol, entries] : waiting) {
            for (const Entry& entry : entries) {
                if (isMeant(entry.task))
                    found.push_back(entry.task);
            }
        }
    });
    return found;
}

int CTaskAlgm1::GetTaskCount() const
{
    return m_waiting.With([](const auto& waiting) {
        std::size_t count = 0;
        for (const auto& [symbol, entries] : waiting)
            count += entries.size();
        return static_cast<int>(count);
    });
}

void CTaskAlgm1::PushTick(const MatchRecord& tick)
{
    // The number is drawn on the calling thread, before queueing. A task added after trade 7
    // stores 7: trade 7 can't fire it even if still queued, but trade 8 can.
    m_worker.Post([this, tick, number = ++m_pushedTicks] { ProcessTick(tick, number); });
}

void CTaskAlgm1::ProcessTick(const MatchRecord& tick, std::int64_t number)
{
    Tasks touched;
    m_waiting.With([&](auto& waiting) {
        MoveOut(waiting[tick.attr->id], touched,
                [&](Entry& entry) { return number > entry.ticksBefore && entry.task.CheckTask(tick); });
        // Counted under the lock, so that whoever finds the tasks gone from the list also finds
        // them in this count.
        m_touchedTasks += static_cast<int>(touched.size());
    });
    // Called after the lock is released, so the listener neither blocks other threads nor
    // deadlocks if it uses this object.
    if (!touched.empty())
        m_whenTouched(std::move(touched));
}
