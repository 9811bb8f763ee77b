#pragma once

#include "modules/quotes/Monitors.h"
#include "platform/core/Guarded.h"

#include <set>

// Receives every monitored trade, whoever asked for it. OnTSCallBack runs on the trade service's thread and keeps the
// other listeners waiting: it must only copy what it needs, and never add or remove a listener.
class ITSCallBackListener {
public:
    virtual void OnTSCallBack(const MatchRecord& match) = 0;

protected:
    ~ITSCallBackListener() = default;
};

// Passes the trades of the service's only callback on to all listeners. Add and remove listeners on the main thread.
class DUZCallBackDispatcher {
public:
    static DUZCallBackDispatcher& GetInstance();

    void AddListener(ITSCallBackListener& listener);
    void RemoveListener(ITSCallBackListener& listener);  // `listener` gets no more calls once this has returned

private:
    void Dispatch(const MatchRecord& match);

    Guarded<std::set<ITSCallBackListener*>> m_listeners;
};
