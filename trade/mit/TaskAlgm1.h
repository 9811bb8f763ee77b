#pragma once

#include "modules/utility/TaskQueue.h"
#include "platform/core/Guarded.h"
#include "trade/mit/MITTask.h"

#include <atomic>
#include <list>
#include <map>

// The touch orders that wait, and the worker that holds every trade against them. Any thread may call it; changes
// take effect at once, however many trades are queued. A task leaves exactly once: touched, or removed.
class CTaskAlgm1 {
public:
    using Tasks = std::vector<CMITTask>;
    using Filter = std::function<bool(const CMITTask&)>;

    // Called on the worker with the tasks that one trade has touched, oldest first.
    explicit CTaskAlgm1(std::function<void(Tasks)> whenTouched);

    void AddTask(CMITTask task);
    Tasks RemoveTasks(const Filter& isMeant);  // answers the removed tasks
    void VisitTasks(cstr symbol, const std::function<void(const CMITTask&)>& visit) const;
    int GetTaskCount() const;
    int GetTouchedCount() const { return m_touchedTasks; }  // since the start

    void PushTick(const MatchRecord& tick);

private:
    struct Entry {
        std::int64_t ticksBefore;  // ticks that were pushed before the task came cannot touch it
        CMITTask task;
    };

    void ProcessTick(const MatchRecord& tick, std::int64_t number);

    const std::function<void(Tasks)> m_whenTouched;
    Guarded<std::map<CString, std::list<Entry>>> m_waiting;  // keyed by symbol
    std::atomic<std::int64_t> m_pushedTicks = 0;
    std::atomic<int> m_touchedTasks = 0;
    CTaskQueue m_worker{"CTaskAlgm1"};  // last, so that the worker stops before the other members go
};
