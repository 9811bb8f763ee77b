#include "modules/alerts/AlertData.h"

#include <algorithm>

namespace {

class CAlertStore : public IKeloSymbolAlertData {
public:
    void RegisterSink(IKeloSymbolAlertDataEvent& sink) override
    {
        if (!IsRegistered(&sink))
            m_sinks.push_back(&sink);
    }

    void UnregisterSink(IKeloSymbolAlertDataEvent& sink) override { std::erase(m_sinks, &sink); }

    void AddRecord(KeloSymbolAlertCenterDataItem alert) override
    {
        std::vector<AlertDirection>& directions = m_directions[alert.symbol];
        directions.push_back(alert.direction);
        alert.triggerCount = static_cast<int>(directions.size());
        alert.sequence = static_cast<int>(m_alerts.size()) + 1;
        Deliver(m_alerts.emplace_back(std::make_shared<const KeloSymbolAlertCenterDataItem>(std::move(alert))));
    }

    std::vector<SharedAlert> GetHistory() const override { return m_alerts; }

    int GetTriggerCount(cstr symbol, AlertDirection direction) const override
    {
        const auto found = m_directions.find(symbol);
        if (found == m_directions.end())
            return 0;
        const bool countsAll = direction == AlertDirection::Any;
        return static_cast<int>(countsAll ? std::ssize(found->second) : std::ranges::count(found->second, direction));
    }

    void Reload() override
    {
        TellSinks([](IKeloSymbolAlertDataEvent& sink) { sink.OnReset(); });
        for (const SharedAlert& alert : GetHistory())
            Deliver(alert);
    }

    void NewDay() override
    {
        m_alerts.clear();
        m_directions.clear();
        Reload();
    }

private:
    bool IsRegistered(const IKeloSymbolAlertDataEvent* sink) const { return std::ranges::count(m_sinks, sink) > 0; }

    void Deliver(SharedAlert alert)
    {
        TellSinks([&](IKeloSymbolAlertDataEvent& sink) { sink.OnAlert(alert); });
    }

    template <class Tell>
    void TellSinks(Tell tell)
    {
        for (IKeloSymbolAlertDataEvent* sink : std::vector(m_sinks)) {
            if (IsRegistered(sink))
                tell(*sink);
        }
    }

    std::vector<IKeloSymbolAlertDataEvent*> m_sinks;
    std::vector<SharedAlert> m_alerts;
    std::map<CString, std::vector<AlertDirection>, LessNoCase> m_directions;  // by symbol
};

std::unique_ptr<CAlertStore> s_store;

}  // namespace

void InitKeloSymbolAlertData()
{
    if (!s_store)
        s_store = std::make_unique<CAlertStore>();
}

void LogoutKeloSymbolAlertData()
{
    if (s_store)
        s_store->NewDay();
}

void FinitKeloSymbolAlertData()
{
    s_store.reset();
}

IKeloSymbolAlertData* GetIKeloSymbolAlertData()
{
    return s_store.get();
}
