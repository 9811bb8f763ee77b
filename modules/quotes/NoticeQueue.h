#pragma once

#include "modules/quotes/Connection.h"

#include <mutex>
#include <unordered_map>

// The records of the events that are on their way to the window. While a symbol's change waits,
// its further changes join it: however slow the window, the queue stays as short as the list of symbols.
class CNoticeQueue {
public:
    void SetWindow(HWND window);  // null: drop everything

    void Post(NyDNotify notice);
    NyDNotify Take(LPARAM handle);

    void DropLineEvents();  // after closing a line, or its last events would pass for those of the next line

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
