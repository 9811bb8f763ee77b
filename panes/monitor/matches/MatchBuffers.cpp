/*
 * Passes trades on in two stages. The notify buffer filters them by the handles of the followed
 * list and lets them wait until Take; the show buffer then lays them out in a ring of slots. The
 * callback, Follow and Take share the handles and waiting trades only through the Guarded wrapper.
 */
#include "panes/monitor/matches/MatchBuffers.h"

#include "market/StockList.h"
#include "modules/quotes/Connection.h"

void CMatchGridNotifyBuffer::Follow(const CStockList* list)
{
    const CString before = std::exchange(m_subscribed, list ? list->GetSymbolListIDs() : CString());
    Waiting next;
    for (int position = 0; list && position < list->GetCount(); ++position)
        next.symbols.insert(list->GetStockAttr(position).GetBaseAttr().handle);
    // Handles and waiting trades are replaced in one step, so no trade of the former list can turn
    // up among those of the new one.
    m_waiting.Exchange(std::move(next));

    if (list)
        DUZCallBackDispatcher::GetInstance().AddListener(*this);
    else
        DUZCallBackDispatcher::GetInstance().RemoveListener(*this);
    // Adds the new symbols before it removes the old ones, so that those in both lists stay subscribed.
    if (!m_subscribed.empty())
        NyDAddAlertTS(m_subscribed);
    if (!before.empty())
        NyDRemoveAlertTS(before);
}

std::vector<MatchRecord> CMatchGridNotifyBuffer::Take()
{
    // Only the swap happens inside With; the copy into a vector follows outside. The emptied deque
    // makes the next trade send a notice again.
    const std::deque<MatchRecord> taken =
        m_waiting.With([](Waiting& waiting) { return std::exchange(waiting.matches, {}); });
    return {taken.begin(), taken.end()};
}

void CMatchGridNotifyBuffer::OnTSCallBack(const MatchRecord& match)
{
    const bool isFirst = m_waiting.With([&](Waiting& waiting) {
        if (!waiting.symbols.contains(match.attr->handle))
            return false;
        waiting.matches.push_back(match);
        if (std::ssize(waiting.matches) > CAPACITY)
            waiting.matches.pop_front();
        // The size is 1 only for the first trade after Take or Follow, so a burst of trades sends
        // a single notice.
        return waiting.matches.size() == 1;
    });
    if (isFirst)
        NyDAddMsgDataNotify(MsgDataKind::TimeAndSales);
}

void CMatchGridShowBuffer::SetSlots(int count, bool hasGap)
{
    if (count == m_slotCount && hasGap == m_hasGap)
        return;
    const int stored = static_cast<int>(m_matches.size());
    const bool fits = stored + hasGap <= count;
    // If all trades fit, they occupy the slots from 0 on: 10 trades in 12 slots continue at slot
    // 10. Otherwise the position is kept, or wraps to 0 if it lies beyond the new end.
    m_nextSlot = count == 0 ? 0 : (fits ? stored : std::min(m_nextSlot, count)) % count;
    m_slotCount = count;
    m_hasGap = hasGap;
}

void CMatchGridShowBuffer::Clear()
{
    m_matches.clear();
    m_nextSlot = 0;
}

int CMatchGridShowBuffer::Add(MatchRecord match)
{
    m_matches.push_back(std::move(match));
    while (std::ssize(m_matches) > m_slotCount + SPARE)
        m_matches.pop_front();
    if (m_slotCount == 0)
        return NONE;
    return std::exchange(m_nextSlot, (m_nextSlot + 1) % m_slotCount);
}

int CMatchGridShowBuffer::GetNewestSlot() const
{
    return m_matches.empty() || m_slotCount == 0 ? NONE : (m_nextSlot + m_slotCount - 1) % m_slotCount;
}

const MatchRecord* CMatchGridShowBuffer::GetMatch(int slot) const
{
    if (slot < 0 || slot >= m_slotCount)
        return nullptr;
    // how many trades are newer than the one in this slot
    const int age = (m_nextSlot - 1 - slot + 2 * m_slotCount) % m_slotCount;
    // The oldest place in the ring is the slot to be filled next. With 5 slots and m_nextSlot 2,
    // slot 1 has age 0, slot 4 has age 2 and slot 2 has age 4, so slot 2 is the gap.
    const bool isGap = m_hasGap && age == m_slotCount - 1;
    return isGap || age >= std::ssize(m_matches) ? nullptr : &m_matches[m_matches.size() - 1 - age];
}
