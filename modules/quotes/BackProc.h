// Fetches the quotes of many symbols at once, such as those of a long list that is about to be sorted. Only a part of
// such a list is subscribed.
#pragma once

#include "platform/core/Types.h"
#include "protocol/feed/Events.h"

#include <chrono>

namespace NyDEvent {
enum : int {
    BackProcStatus = 26,  // a job of this client has got further, or has ended; the NumberDetail holds its handle
};
}

struct BackProcState {
    int total = 0;  // number of symbols
    int done = 0;
    bool hasEnded = true;
};

// NyDBackProcAllItems starts a job; `symbols` are IDs joined with ",". FALSE: there is nothing to fetch. Each job needs
// a call of NyDBackProcAbort, even if it has ended.
BOOL NyDBackProcAllItems(const CString& symbols, int& job);
void NyDBackProcAbort(int job);

BackProcState NyDGetBackProcState(int job);
// Waits until the job has ended; false: `patience` has run out before.
bool NyDBackProcWait(int job, std::chrono::milliseconds patience);
