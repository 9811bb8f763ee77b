#include "panes/monitor/matches/DUZCallBackDispatcher.h"

DUZCallBackDispatcher& DUZCallBackDispatcher::GetInstance()
{
    static DUZCallBackDispatcher instance;
    return instance;
}

// The service holds its own lock while it calls, so it is never called with ours held.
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
