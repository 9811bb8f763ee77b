#pragma once

#include "news/reports/MatchReportShowItem.h"
#include "news/ticker/Rotation.h"

struct CMsgSymbol;

// The match reports of some accounts: as rows, newest first, and as what a ticker shows.
class CMatchReportRowList {
public:
    static constexpr int MOST_ROWS = 300;

    // Adds new records; those that came again take the place of their old rows.
    void AddFromMessage(const CMsgSymbol& stream);
    void RemoveStream(cstr msgId, cstr account);

    int GetCount() const { return static_cast<int>(m_rows.size()); }
    const CMatchReportShowItem& GetRow(int index) const { return m_rows.at(index); }
    std::optional<CMatchReportShowItem> NextTickerItem() { return m_tickerQueue.Next(); }

private:
    bool Insert(const CMatchReportShowItem& row);  // false: it is there already, or too old
    template <class Predicate>
    void RemoveIf(Predicate holds);

    std::vector<CMatchReportShowItem> m_rows;
    CRotation<CMatchReportShowItem> m_tickerQueue;
};
