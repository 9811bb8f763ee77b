#include "panes/monitor/matches/DUZCallBackDispatcher.h"

DUZCallBackDispatcher& DUZCallBackDispatcher::GetInstance()
{
    static DUZCallBackDispatcher instance;
    return instance;
}

// Adds a listener, and asks the trade service for trades if it is the first one. The service holds a lock while it
// calls Dispatch: calling the service with m_listeners locked could deadlock.
void DUZCallBackDispatcher::AddListener(ITSCallBackListener& listener)
{
    const bool isFirst = m_listeners.With([&](auto& all) { return all.insert(&listener).second && all.size() == 1; });
    if (isFirst)
        NyDAddAlertTSEvent([this](const MatchRecord& match) { Dispatch(match); });
}

void DUZCallBackDispatcher::RemoveListener(ITSCallBackListener& listener)
{
    const bool wasLast = m_listeners.With([&](auto& all) { return all.erase(&listener) > 0 && all.empty(); });
    if (wasLast)
        NyDRemoveAlertTSEvent();
}

void DUZCallBackDispatcher::Dispatch(const MatchRecord& match)
{
    m_listeners.With([&](const auto& all) {
        for (ITSCallBackListener* listener : all)
            listener->OnTSCallBack(match);
    });
}
