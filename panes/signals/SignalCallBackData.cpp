/*
 * Collects the signals of one trading day by serial, and passes on only those that it has not had
 * before.
 */
#include "panes/signals/SignalCallBackData.h"

SignalItems CSignalCallBackData::Apply(const SignalBlock& block, cstr alertKey)
{
    if (block.tradingDate < m_tradingDate)
        return {};
    if (block.tradingDate > m_tradingDate)
        Reset();
    m_tradingDate = block.tradingDate;

    SignalItems added;
    for (int serial = block.firstSerial; const SignalEntry& entry : block.entries) {
        if (serial > m_lastDropped && !m_items.contains(serial)) {
            added.push_back(std::make_shared<const CSignalItem>(
                CSignalItem{entry, alertKey, block.exchange, block.tradingDate, block.stream, serial}));
            m_items[serial] = added.back();
        }
        // Counts known entries too, since an entry's serial follows from its place in the block.
        ++serial;
    }
    while (m_items.size() > MOST_SIGNALS) {
        // With serials 1 to 10 and three to keep, 7 becomes `m_lastDropped`, so a repeated block
        // cannot bring 1 to 7 back.
        const auto keptFrom = std::prev(m_items.end(), SIGNALS_KEPT);
        m_lastDropped = std::prev(keptFrom)->first;
        m_items.erase(m_items.begin(), keptFrom);
    }
    return added;
}

SignalItems CSignalCallBackData::GetItems() const
{
    SignalItems items;
    for (const auto& [serial, item] : m_items)
        items.push_back(item);
    return items;
}
