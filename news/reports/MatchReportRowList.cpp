/*
 * Keeps the reports sorted with the newest first, at most MOST_ROWS of them, and a queue of ticker
 * entries beside them. A message first removes the rows of resent records from both, then its
 * updated records are parsed and inserted, and an order enters the queue once if any of its legs
 * was new.
 */
#include "news/reports/MatchReportRowList.h"

#include "services/MsgSymbol.h"

#include <set>

namespace {

using Row = CMatchReportShowItem;

bool ComesFrom(const Row& row, cstr msgId, cstr account)
{
    return row.msgId == msgId && row.texts[Row::Account] == account;
}

}  // namespace

template <class Predicate>
void CMatchReportRowList::RemoveIf(Predicate holds)
{
    std::erase_if(m_rows, holds);
    m_tickerQueue.RemoveIf(holds);
}

void CMatchReportRowList::AddFromMessage(const CMsgSymbol& stream)
{
    const std::set<int> resent(stream.changedRows.begin(), stream.changedRows.end());
    // Must come before the inserts: Insert would refuse an unchanged record as a duplicate, and a
    // changed one would stand beside its old row.
    RemoveIf([&](const Row& row) {
        return ComesFrom(row, stream.messageId, stream.messageKey) && resent.contains(row.recordIndex);
    });

    const int end = std::min<int>(stream.firstUpdatedRow + stream.updatedCount, stream.rows.size());
    // Parses no more records than the list can hold: of 1000 updated records from index 0, only
    // 700 to 999 are read.
    for (int index = std::max(stream.firstUpdatedRow, end - MOST_ROWS); index < end; ++index) {
        const auto parse = [&](Legs legs) {
            return ParseReportRecord(stream.rows[index], index, stream.messageId, legs);
        };
        const std::vector<Row> legs = parse(Legs::RowEach);
        bool isNew = false;
        // Adds the legs of an order in reverse, because each new row is placed above the one before.
        for (auto leg = legs.rbegin(); leg != legs.rend(); ++leg)
            isNew |= Insert(*leg);
        // An order with two legs takes two rows in the list but one ticker entry, so it is parsed
        // again in joined form. A refused record has no legs, so isNew stays false and front() is
        // not reached.
        if (isNew)
            m_tickerQueue.Add(legs.size() == 1 ? legs.front() : parse(Legs::InOneRow).front());
    }
}

void CMatchReportRowList::RemoveStream(cstr msgId, cstr account)
{
    RemoveIf([&](const Row& row) { return ComesFrom(row, msgId, account); });
}

bool CMatchReportRowList::Insert(const Row& row)
{
    // Finds the first row that is not newer, so a row with the same date and time goes above the
    // earlier arrivals.
    const auto place = std::ranges::find_if(
        m_rows, [&](const Row& each) { return std::tie(each.date, each.time) <= std::tie(row.date, row.time); });
    if (place - m_rows.begin() >= MOST_ROWS
        || std::ranges::any_of(m_rows, [&](const Row& each) { return each.HasKeyOf(row); }))
        return false;
    m_rows.insert(place, row);
    m_rows.resize(std::min(GetCount(), MOST_ROWS));
    return true;
}
