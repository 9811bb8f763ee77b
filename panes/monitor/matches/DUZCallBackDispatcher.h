#pragma once

#include "modules/quotes/Monitors.h"
#include "platform/core/Guarded.h"

#include <set>

// Hears of every trade that is monitored, whoever asked for it. Called on the service's thread with all others waiting:
// it copies what it needs, and neither adds nor removes a listener.
class ITSCallBackListener {
public:
    virtual void OnTSCallBack(const MatchRecord& match) = 0;

protected:
    ~ITSCallBackListener() = default;
};

// Shares the service's one callback. Adding and removing are for the main thread.
class DUZCallBackDispatcher {
public:
    static DUZCallBackDispatcher& GetInstance();

    void AddListener(ITSCallBackListener& listener);
    void RemoveListener(ITSCallBackListener& listener);  // no call comes once this has returned

private:
    void Dispatch(const MatchRecord& match);

    Guarded<std::set<ITSCallBackListener*>> m_listeners;
};
