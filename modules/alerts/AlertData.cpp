/*
 * Keeps the day's alerts in memory and in a history file, and tells the registered sinks of them.
 * AddRecord checks an alert, writes it, numbers it and announces it. Sinks are called through
 * PostCall, not from within the method that has the news. A new day or a change of the online
 * state empties the store, loads that day's file if online, and replays the alerts.
 * InitKeloSymbolAlertData must run first: without a store, GetIKeloSymbolAlertData returns null.
 */
#include "modules/alerts/AlertData.h"

#include "modules/alerts/AlertFiles.h"
#include "modules/alerts/AlertMgrInterface.h"

namespace {

using Sink = IKeloSymbolAlertDataEvent;

class CAlertStore : public IKeloSymbolAlertData {
public:
    explicit CAlertStore(const IAlertMgr& manager)
        : m_manager(manager)
    {
    }

    void RegisterSink(Sink& sink) override
    {
        // A sink that registers twice is kept once; otherwise it would get each call twice.
        if (std::ranges::count(m_sinks, &sink, &Listener::sink) == 0)
            m_sinks.push_back(std::make_shared<Listener>(Listener{&sink}));
    }

    void UnregisterSink(Sink& sink) override
    {
        // Also stops calls that are already posted: Post holds only a weak pointer, which expires
        // with the listener.
        std::erase_if(m_sinks, [&](const auto& listener) { return listener->sink == &sink; });
    }

    int RequestHistory(Sink& sink) override
    {
        if (const auto listener = Find(sink)) {
            // The posted call runs only if its number is still in the set, so CancelHistory can
            // stop it until then. The list is copied into the call, so the sink gets the history
            // as it was when it asked.
            listener->requests.insert(++m_lastRequest);
            Post(listener, [request = m_lastRequest, alerts = m_alerts](Listener& asker) {
                if (asker.requests.erase(request) > 0)
                    asker.sink->OnHistory(request, alerts);
            });
            return m_lastRequest;
        }
        // 0 means that the sink is not registered. Real request numbers start at 1.
        return 0;
    }

    void CancelHistory(int request) override
    {
        for (const auto& listener : m_sinks)
            listener->requests.erase(request);
    }

    void PostNotify(Sink& sink, int kind) override
    {
        // While a notice of this kind is waiting, insert fails and nothing more is posted, so
        // several requests in a row lead to one OnNotify.
        if (const auto listener = Find(sink); listener && listener->notices.insert(kind).second) {
            Post(listener, [kind](Listener& asker) {
                // Erased before the call, so that the sink can ask for the same kind again from
                // within OnNotify.
                asker.notices.erase(kind);
                asker.sink->OnNotify(kind);
            });
        }
    }

    void Reload() override
    {
        // Posted ahead of the alerts, so that sinks clear their old rows before the replay. This
        // relies on posted calls running in order.
        PostToAll([](Listener& each) { each.sink->OnReset(); });
        for (const SharedAlert& alert : m_alerts)
            Deliver(alert);
    }

    std::span<const SharedAlert> GetHistory() const override { return m_alerts; }

    // The span points into the store's own list. It must not be kept across AddRecord or NewDay,
    // which can move or remove the entries.
    std::span<const SharedAlert> GetSymbolHistory(cstr symbol) const override
    {
        const auto found = m_bySymbol.find(symbol);
        return found == m_bySymbol.end() ? std::span<const SharedAlert>() : found->second;
    }

    int GetTriggerCount(cstr symbol, AlertDirection direction) const override
    {
        return static_cast<int>(std::ranges::count_if(GetSymbolHistory(symbol), [&](const SharedAlert& alert) {
            return direction == AlertDirection::Any || alert->direction == direction;
        }));
    }

    int GetDay() const override { return m_day; }

    // Has to be set before SetOnline(true), which loads the history at once: without this function
    // Accepts refuses every alert.
    void SetLogin(std::function<bool(cstr)> isAuthorized) override { m_isAuthorized = std::move(isAuthorized); }

    void SetOnline(bool isOnline) override
    {
        // Set before NewDay, which reads it. Going offline therefore empties the store and resets
        // the sinks.
        m_isOnline = isOnline;
        NewDay(m_day);
    }

    bool IsOnline() const override { return m_isOnline; }

    void NewDay(int day) override
    {
        m_day = day;
        m_alerts.clear();
        m_bySymbol.clear();
        std::vector<KeloSymbolAlertCenterDataItem> stored;
        if (m_isOnline)  // offline, nothing is loaded: Accepts would refuse all alerts
            stored = LoadAlertHistory(m_manager.GetDataFolder(), day, m_manager.GetUser());
        // Stored alerts go through Keep and not AddRecord, which would append them to the file a
        // second time.
        for (KeloSymbolAlertCenterDataItem& alert : stored) {
            if (Accepts(alert))
                Keep(std::move(alert));
        }
        Reload();
    }

    bool AddRecord(KeloSymbolAlertCenterDataItem alert) override
    {
        if (!Accepts(alert))
            return false;
        // The texts are completed before the alert is written, so that file and sinks get the same
        // ones. Writing comes before Keep, because the alert is moved away there; its numbers are
        // given anew when the file is loaded.
        MakeDisplayText(alert);
        AppendToAlertHistory(m_manager.GetDataFolder(), m_day, alert);
        Deliver(Keep(std::move(alert)));
        return true;
    }

    void OnDefinitionsChanged() override
    {
        PostToAll([](Listener& each) { each.sink->OnChanged(); });
    }

private:
    // Listener: a window that is told of alerts. `requests` and `notices` number the calls of OnHistory and OnNotify
    // that it has yet to get.
    struct Listener {
        Sink* sink;
        std::set<int> requests{};
        std::set<int> notices{};
    };
    using Call = std::function<void(Listener&)>;

    static void Post(std::weak_ptr<Listener> listener, Call call)
    {
        PostCall([listener, call] {
            if (const auto stillThere = listener.lock())
                call(*stillThere);
        });
    }

    void PostToAll(const Call& call) const
    {
        for (const auto& listener : m_sinks)
            Post(listener, call);
    }

    void Deliver(const SharedAlert& alert) const
    {
        PostToAll([alert](Listener& each) { each.sink->OnAlert(alert); });
    }

    std::shared_ptr<Listener> Find(const Sink& sink) const
    {
        const auto found = std::ranges::find(m_sinks, &sink, &Listener::sink);
        return found == m_sinks.end() ? nullptr : *found;
    }

    bool Accepts(const KeloSymbolAlertCenterDataItem& alert) const
    {
        return m_isOnline && m_isAuthorized && m_isAuthorized(alert.symbol);
    }

    // An alert without a name shows its message, and one without a message its name.
    static void MakeDisplayText(KeloSymbolAlertCenterDataItem& alert)
    {
        if (alert.sensorName.empty())
            alert.sensorName = alert.message;
        else if (alert.message.empty())
            alert.message = alert.sensorName;
    }

    // Numbers an alert, and keeps it for the rest of the day. Thousands of alerts can fire at each trade, and would
    // fill the memory: after MOST_KEPT they are only told.
    SharedAlert Keep(KeloSymbolAlertCenterDataItem alert)
    {
        constexpr std::size_t MOST_KEPT = 50'000;
        std::vector<SharedAlert>& ofSymbol = m_bySymbol[alert.symbol];
        // The sizes are read before the alert is added, so a symbol's third alert gets
        // triggerCount 3.
        alert.triggerCount = static_cast<int>(ofSymbol.size()) + 1;
        alert.sequence = static_cast<int>(m_alerts.size()) + 1;
        // Both lists and the posted calls share this one object, which is const so that no holder
        // can change it for the others.
        const auto numbered = std::make_shared<const KeloSymbolAlertCenterDataItem>(std::move(alert));
        if (m_alerts.size() < MOST_KEPT) {
            ofSymbol.push_back(numbered);
            m_alerts.push_back(numbered);
        }
        return numbered;
    }

    // Held by reference, so the manager must outlive the store.
    const IAlertMgr& m_manager;
    std::function<bool(cstr)> m_isAuthorized;
    bool m_isOnline = false;
    int m_day = 0;
    std::vector<SharedAlert> m_alerts;
    // Ignores case, so "tsm.us" and "TSM.US" share one list.
    std::map<CString, std::vector<SharedAlert>, LessNoCase> m_bySymbol;
    std::vector<std::shared_ptr<Listener>> m_sinks;
    int m_lastRequest = 0;
};

std::unique_ptr<CAlertStore> s_store;

}  // namespace

void InitKeloSymbolAlertData(const IAlertMgr& manager)
{
    if (!s_store)
        s_store = std::make_unique<CAlertStore>(manager);
}

// Keeps the store and its registered sinks for the next login, and drops only the alerts.
void LogoutKeloSymbolAlertData()
{
    if (s_store)
        s_store->SetOnline(false);
}

void FinitKeloSymbolAlertData()
{
    // The listeners go with the store, so calls still waiting find their weak pointers expired and
    // do nothing.
    s_store.reset();
}

IKeloSymbolAlertData* GetIKeloSymbolAlertData()
{
    return s_store.get();
}
