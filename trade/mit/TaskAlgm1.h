#pragma once

#include "modules/utility/TaskQueue.h"
#include "platform/core/Guarded.h"
#include "trade/mit/MITTask.h"

#include <atomic>
#include <list>
#include <map>

// The waiting touch orders, and the worker thread that compares every trade with them. All functions may be called on
// any thread. Changes take effect at once, even if trades are still queued. A task leaves the list exactly once: when
// it fires or when it is removed.
class CTaskAlgm1 {
public:
    using Tasks = std::vector<CMITTask>;
    using Filter = std::function<bool(const CMITTask&)>;

    // `whenTouched` is called on the worker thread with the tasks that a trade has fired, oldest first.
    explicit CTaskAlgm1(std::function<void(Tasks)> whenTouched);

    void AddTask(CMITTask task);
    Tasks RemoveTasks(const Filter& isMeant);      // returns the removed tasks
    Tasks FindTasks(const Filter& isMeant) const;  // returns copies
    int GetTaskCount() const;
    int GetTouchedCount() const { return m_touchedTasks; }  // number of tasks fired since the program started

    void PushTick(const MatchRecord& tick);

private:
    struct Entry {
        std::int64_t ticksBefore;  // number of the last trade before the task was added; only later trades can fire it
        CMITTask task;
    };

    void ProcessTick(const MatchRecord& tick, std::int64_t number);

    const std::function<void(Tasks)> m_whenTouched;
    Guarded<std::map<CString, std::list<Entry>>> m_waiting;  // the waiting touch orders of each symbol
    std::atomic<std::int64_t> m_pushedTicks = 0;
    std::atomic<int> m_touchedTasks = 0;
    CTaskQueue m_worker{"CTaskAlgm1"};  // declared last, so that its thread ends before the other members are destroyed
};
