#include "panes/tick/trades/TickIndex.h"

#include "modules/log/Log.h"

#include <algorithm>

namespace {

constexpr char FIRST_MARK = '*';  // a trade that has both marks shows only FIRST_MARK
constexpr char SECOND_MARK = 'U';

bool IsTimeOfDay(int seconds)
{
    return seconds > 0 && seconds <= 24 * 60 * 60;
}

}  // namespace

void CTickIndex::TakeTrades(const SharedSeries<Trade>& trades)
{
    for (; m_tradesRead < trades.size(); ++m_tradesRead) {
        if (IsTimeOfDay(trades[m_tradesRead].time))
            m_entries.push_back(m_tradesRead);
        else
            MainLog().Info("Trade list: trade {} has the time {} and is left out", m_tradesRead,
                           trades[m_tradesRead].time);
    }
}

void CTickIndex::TakeSpecialTrade(const SpecialTrade& next)
{
    const int entry = ~m_specialTradesRead++;
    if (next.code == FIRST_MARK || next.code == SECOND_MARK) {
        if (next.position >= 0 && GetMark(next.position) != FIRST_MARK)
            m_marks[next.position] = next.code;
    } else if (IsTimeOfDay(next.time)) {
        m_entries.insert(m_entries.begin() + FindPlace(next.position), entry);
        m_marks[entry] = next.code;
    }
}

// Returns the place of a trade in the list. Searches from the end, because most calls are for new records.
int CTickIndex::FindPlace(int trade) const
{
    int found = size();
    for (int place = size() - 1; place >= 0 && (m_entries[place] < 0 || m_entries[place] >= trade); --place) {
        if (m_entries[place] >= 0)
            found = place;
    }
    return found;
}

char CTickIndex::GetMark(int entry) const
{
    const auto found = m_marks.find(entry);
    return found == m_marks.end() ? 0 : found->second;
}
