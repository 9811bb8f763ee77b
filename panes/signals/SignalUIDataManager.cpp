/*
 * Collects the signals of the chosen alert lists from a shared adapter, filters them, and keeps
 * them by list and merged into m_all. Activate subscribes and loads what the adapter already has;
 * later signals arrive through the On... callbacks. These do not touch the lists themselves but
 * post the change to the pane's main thread, where it is applied and m_onChanged is called. SetUI
 * therefore has to come before the first callback. Lists are stored oldest first, while GetItem
 * counts from the newest.
 */
#include "panes/signals/SignalUIDataManager.h"

#include "app/StockMgrUtil.h"
#include "market/StockList.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "panes/signals/SignalFilter.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Messaging.h"

namespace {

constexpr UINT IDS_ALL_CONDITIONS = 47331;  // 全部條件
constexpr UINT IDS_TAIWAN = 47337;          // 台灣
constexpr UINT IDS_HONG_KONG = 47338;       // 香港
constexpr UINT IDS_MAINLAND = 47339;        // 大陸
constexpr std::size_t ROTATING_SIGNALS = 50;

void SortAndTrim(SignalItems& items)
{
    // The sort is stable, so signals of the same date and time keep the order in which they were
    // added.
    std::ranges::stable_sort(items, {},
                             [](const SignalItemPtr& item) { return std::pair(item->tradingDate, item->time); });
    // A list that grows too long is cut to SIGNALS_KEPT, losing its oldest signals. SIGNALS_KEPT
    // must not exceed MOST_SIGNALS, or the erased range could end before the list begins.
    if (items.size() > MOST_SIGNALS)
        items.erase(items.begin(), items.end() - SIGNALS_KEPT);
}

UINT MarketNameOf(cstr alertKey)
{
    return alertKey.ends_with(".HK") ? IDS_HONG_KONG : alertKey.ends_with(".TW") ? IDS_TAIWAN : IDS_MAINLAND;
}

}  // namespace

bool CSignalUIData::Append(const SignalItems& items)
{
    bool isChanged = false;
    for (const SignalItemPtr& item : items) {
        // The list holds a single trading day: signals of an earlier day are skipped, and the
        // first one of a later day empties the list.
        if (item->tradingDate < m_tradingDate)
            continue;
        if (item->tradingDate > m_tradingDate)
            Clear();
        m_tradingDate = item->tradingDate;
        // Stream and serial number together identify a signal, so one that arrives both in a
        // snapshot and in an update is added once.
        if (m_seen.emplace(item->stream, item->serial).second) {
            m_items.push_back(item);
            isChanged = true;
        }
    }
    SortAndTrim(m_items);
    return isChanged;
}

void CSignalUIDataManager::SetUI(HWND pane, std::function<void()> onChanged)
{
    m_pane = pane;
    m_onChanged = std::move(onChanged);
}

void CSignalUIDataManager::SetModeData(const CSignalModeData& settings)
{
    const bool wasOn = m_isOn;
    // Switching off first unsubscribes the old keys and drops the signals that passed the old
    // filter. Switching on again then runs the adapter's snapshot through the new one. A manager
    // that was off stays off.
    Activate(false);
    m_settings = settings;
    m_symbols = ReadListedSymbols();
    Activate(wasOn);
}

CSignalUIDataManager::Symbols CSignalUIDataManager::ReadListedSymbols() const
{
    Symbols symbols;
    CListID id = m_settings.m_listID;
    // The result is empty if the filter by list is off or the list can't be created.
    if (const auto list = m_settings.m_symbolList ? GetStockMgr()->CreateStockList(id) : nullptr) {
        for (int position = 0; position < list->GetCount(); ++position)
            symbols.insert(list->GetSymbolID(position));
    }
    return symbols;
}

void CSignalUIDataManager::Activate(bool isOn)
{
    if (std::exchange(m_isOn, isOn) == isOn)
        return;
    CSignalCallBackDataAdapter& adapter = CSignalCallBackDataAdapter::GetInstance();
    if (!isOn) {
        adapter.RemoveListener(this);
        // m_alertKeys holds the keys that were subscribed, apart from the settings, so that
        // exactly those are unsubscribed.
        adapter.Unsubscribe(std::exchange(m_alertKeys, {}));
        m_lists.clear();
        m_all.clear();
        return;
    }
    m_alertKeys = m_settings.m_alertIDs;
    // Listening starts before the snapshots are read, so no signal is lost in between. One that
    // comes both ways is dropped as a duplicate by Append.
    adapter.AddListener(this);
    adapter.Subscribe(m_alertKeys);
    for (cstr key : m_alertKeys)
        TakeSignals(key, adapter.GetSnapshot(key));
    MergeLists();
}

void CSignalUIDataManager::FetchMissed()
{
    NyDUpdateData(Join(m_alertKeys, ","));
}

void CSignalUIDataManager::RequestResubscribe()
{
    CSignalCallBackDataAdapter::GetInstance().ResubscribeAll();
}

const SignalItems& CSignalUIDataManager::GetItems(int tab) const
{
    static const SignalItems none;
    if (tab == ALL_TAB)
        return m_all;
    // Tab 3 belongs to m_alertKeys[2]. While the manager is off there are no keys, so each
    // numbered tab is empty.
    const auto found = tab <= std::ssize(m_alertKeys) ? m_lists.find(m_alertKeys[tab - 1]) : m_lists.end();
    return found == m_lists.end() ? none : found->second.GetItems();
}

SignalItemPtr CSignalUIDataManager::GetItem(int tab, int index) const
{
    const SignalItems& items = GetItems(tab);
    // With 10 items, index 0 gives items[9], the newest, and index 9 gives items[0]. Any index
    // outside the list gives null.
    return index >= 0 && index < std::ssize(items) ? items[items.size() - 1 - index] : nullptr;
}

SignalItemPtr CSignalUIDataManager::NextRotateItem()
{
    // The rotation runs through the 50 newest signals, or through all if there are fewer, and then
    // starts again at the newest. Without signals the result is null.
    if (m_rotation >= std::min(m_all.size(), ROTATING_SIGNALS))
        m_rotation = 0;
    return GetItem(ALL_TAB, static_cast<int>(m_rotation++));
}

CString CSignalUIDataManager::GetTabText(int tab) const
{
    if (tab == ALL_TAB)
        return LoadString(IDS_ALL_CONDITIONS);
    // The names come from the settings instead of m_alertKeys, so they are also available while
    // the manager is off.
    return tab <= std::ssize(m_settings.m_alertIDs) ? GetAlertText(m_settings.m_alertIDs[tab - 1]) : CString();
}

CString CSignalUIDataManager::GetAlertText(cstr alertKey) const
{
    const SharedAttr list = NyDGetBaseAttr(alertKey);
    return list ? m_settings.ApplyConditionText(alertKey, list->name) + "(" + LoadString(MarketNameOf(alertKey)) + ")"
                : CString();
}

void CSignalUIDataManager::OnSignalData(cstr alertKey, const SignalItems& items)
{
    // The key and the items are copied into the posted call, because the arguments may be gone by
    // the time it runs.
    PostChange([this, key = CString(alertKey), items] {
        TakeSignals(key, items);
        MergeLists();
    });
}

void CSignalUIDataManager::DoSunrise(cstr alertKey)
{
    PostChange([this, key = CString(alertKey)] {
        if (const auto found = m_lists.find(key); found != m_lists.end())
            found->second.Clear();
        MergeLists();
    });
}

void CSignalUIDataManager::OnSignalReset()
{
    PostChange([this] {
        // The subscribed keys stay, so the lists can fill again; MergeLists creates an empty entry
        // for each key.
        m_lists.clear();
        MergeLists();
    });
}

// Runs `change` later, on the main thread. If the pane's window has been destroyed by then, this object may be gone,
// too, and PostCall drops the call.
void CSignalUIDataManager::PostChange(std::function<void()> change)
{
    PostCall(m_pane, [this, change = std::move(change)] {
        // The manager may have been switched off since the call was posted; applying the change
        // would then fill lists that Activate has already cleared.
        if (!m_isOn)
            return;
        change();
        m_onChanged();
    });
}

void CSignalUIDataManager::TakeSignals(cstr alertKey, const SignalItems& items)
{
    if (std::ranges::count(m_alertKeys, alertKey) == 0)
        return;  // `alertKey` was removed from the lists after this call was posted
    SignalItems passing;
    std::ranges::copy_if(items, std::back_inserter(passing), [this](const SignalItemPtr& item) {
        return PassesSignalFilter(*item, m_settings, m_symbols);
    });
    // New signals send the rotation back to the start, so that the newest is the next one shown.
    if (m_lists[alertKey].Append(passing))
        m_rotation = 0;
}

void CSignalUIDataManager::MergeLists()
{
    // The merged list is rebuilt from scratch each time, as the lists may have lost signals as
    // well as gained some.
    m_all.clear();
    for (cstr key : m_alertKeys)
        std::ranges::copy(m_lists[key].GetItems(), std::back_inserter(m_all));
    SortAndTrim(m_all);
}
