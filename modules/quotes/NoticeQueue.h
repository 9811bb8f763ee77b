#pragma once

#include "modules/quotes/Connection.h"

#include <mutex>
#include <unordered_map>

// The events that were posted to the window but not fetched yet. Further changes of a symbol are added to its waiting
// event, so even with a slow window the queue is never longer than the list of symbols.
class CNoticeQueue {
public:
    void SetWindow(HWND window);  // sets the receiver of the events; null drops all that are waiting

    void Post(NyDNotify notice);
    NyDNotify Take(LPARAM handle);

    // Drops the events about the connection's state. Call it after disconnecting, or they would be taken for events of
    // the next connection.
    void DropLineEvents();

private:
    using MergeKey = std::int64_t;

    bool JoinWaiting(const NyDNotify& notice);
    void DropWaiting(MergeKey key);

    std::mutex m_mutex;
    HWND m_window;
    LPARAM m_lastHandle = 0;
    std::unordered_map<LPARAM, NyDNotify> m_waiting;
    std::unordered_map<MergeKey, LPARAM> m_joinable;
};
