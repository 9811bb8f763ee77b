/*
 * Passes signal blocks from the quote module to the listeners and stores them by alert list and
 * stream. The first listener registers the callback and the last one to leave removes it; in the
 * same way, subscriber counts decide when a list is requested or given up. A data block is stored
 * first, and listeners then hear only of its new signals.
 */
#include "panes/signals/SignalCallBackDataAdapter.h"

#include "modules/log/Log.h"
#include "modules/quotes/Monitors.h"

namespace {

CString KeyOf(const SignalBlock& block)
{
    const char* suffix = block.exchange == Exchange::HongKong   ? "HK"
                         : block.exchange == Exchange::Shanghai ? "SH"
                                                                : "TW";
    // Must match the keys given to Subscribe, or the block finds no list. Code ABC from Hong Kong
    // gives ABC.HK; any exchange but Hong Kong and Shanghai gets TW.
    return Trimmed(block.listCode) + "." + suffix;
}

}  // namespace

CSignalCallBackDataAdapter& CSignalCallBackDataAdapter::GetInstance()
{
    static CSignalCallBackDataAdapter instance;
    return instance;
}

void CSignalCallBackDataAdapter::AddListener(ISignalCallBackListener* listener)
{
    const bool isFirst = m_listeners.With([&](auto& listeners) {
        listeners.insert(listener);
        return listeners.size() == 1;
    });
    if (isFirst)
        NyDAddCallBackDataEvent([this](const SignalBlock& block) { DoSignalCallBack(block); });
}

void CSignalCallBackDataAdapter::RemoveListener(ISignalCallBackListener* listener)
{
    const bool wasLast =
        m_listeners.With([&](auto& listeners) { return listeners.erase(listener) > 0 && listeners.empty(); });
    if (wasLast)
        NyDRemoveCallBackDataEvent();
}

void CSignalCallBackDataAdapter::Subscribe(const std::vector<CString>& alertKeys)
{
    std::vector<CString> added;
    m_lists.With([&](auto& lists) {
        for (cstr key : alertKeys) {
            // A new key starts at 0, so only its first subscriber requests the list.
            if (++lists[key].subscribers == 1)
                added.push_back(key);
        }
    });
    NyDAddCallBackData(Join(added, ","));
}

void CSignalCallBackDataAdapter::Unsubscribe(const std::vector<CString>& alertKeys)
{
    std::vector<CString> removed;
    m_lists.With([&](auto& lists) {
        for (cstr key : alertKeys) {
            const auto found = lists.find(key);
            // Skips unknown keys and lists still in use: going from 2 to 1 keeps the list, from 1
            // to 0 drops it with its signals.
            if (found == lists.end() || --found->second.subscribers > 0)
                continue;
            lists.erase(found);
            removed.push_back(key);
        }
    });
    NyDRemoveCallBackData(Join(removed, ","));
}

// Subscriber counts stay as they are; only the stored signals go.
void CSignalCallBackDataAdapter::ResubscribeAll()
{
    std::vector<CString> keys;
    m_lists.With([&](auto& lists) {
        for (auto& [key, list] : lists) {
            keys.push_back(key);
            list.streams.clear();
        }
    });
    NyDRemoveCallBackData(Join(keys, ","));
    // Comes before the new request, so that listeners do not throw away signals that it brings.
    Tell([](ISignalCallBackListener& listener) { listener.OnSignalReset(); });
    NyDAddCallBackData(Join(keys, ","));
}

// Sorted by stream, then by serial within each stream; an unknown list gives an empty result.
SignalItems CSignalCallBackDataAdapter::GetSnapshot(cstr alertKey) const
{
    return m_lists.With([&](const auto& lists) {
        SignalItems items;
        if (const auto found = lists.find(alertKey); found != lists.end()) {
            for (const auto& [stream, data] : found->second.streams)
                std::ranges::copy(data.GetItems(), std::back_inserter(items));
        }
        return items;
    });
}

void CSignalCallBackDataAdapter::DoSignalCallBack(const SignalBlock& block)
{
    const CString key = KeyOf(block);
    if (block.type == SignalBlock::NewDay && block.tradingDate != 0) {
        MainLog().Info("New day of the alert list {}: {}", key, block.tradingDate);
        m_lists.With([&](auto& lists) {
            if (const auto found = lists.find(key); found != lists.end())
                found->second.streams.clear();
        });
        Tell([&](ISignalCallBackListener& listener) { listener.DoSunrise(key); });
    } else if (block.type == SignalBlock::Data) {
        const SignalItems added = m_lists.With([&](auto& lists) {
            const auto found = lists.find(key);
            // Blocks for a list without subscribers are dropped. The first block of a stream
            // creates its store.
            return found == lists.end() ? SignalItems() : found->second.streams[block.stream].Apply(block, key);
        });
        // `m_lists` is free again here, so a listener may call GetSnapshot.
        if (!added.empty())
            Tell([&](ISignalCallBackListener& listener) { listener.OnSignalData(key, added); });
    }
}

// Holds `m_listeners` throughout, so RemoveListener on another thread waits until the round is
// over. A listener must not add or remove listeners from within its call, as the loop is still
// walking the set.
void CSignalCallBackDataAdapter::Tell(const std::function<void(ISignalCallBackListener&)>& call) const
{
    m_listeners.With([&](const auto& listeners) {
        for (ISignalCallBackListener* listener : listeners)
            call(*listener);
    });
}
