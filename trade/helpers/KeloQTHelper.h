#pragma once

#include "app/PluginTrade.h"
#include "platform/core/Listeners.h"

// The hub for the events of touch orders. Add-ins and the program's own windows listen to it.
class CKeloQTHelperImp final : public IKeloQTHelper {
public:
    bool AddQTSink(IKeloQTEvent* sink) override { return m_sinks.Add(sink); }
    bool RemoveQTSink(IKeloQTEvent* sink) override { return m_sinks.Remove(sink); }
    void FireQTEvent(int event, std::vector<CTaskRecord>& tasks) override
    {
        m_sinks.Call(&IKeloQTEvent::OnQTEvent, event, tasks);
    }

private:
    CListeners<IKeloQTEvent> m_sinks;
};

inline CKeloQTHelperImp& GetKeloQTHelper()
{
    static CKeloQTHelperImp helper;
    return helper;
}
