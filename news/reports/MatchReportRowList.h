#pragma once

#include "news/reports/MatchReportShowItem.h"
#include "news/ticker/Rotation.h"

struct CMsgSymbol;

// The match reports of some accounts, as rows with the newest first, and as entries for a ticker.
class CMatchReportRowList {
public:
    static constexpr int MOST_ROWS = 300;

    // Adds new records. A record that was sent again replaces its old rows.
    void AddFromMessage(const CMsgSymbol& stream);
    void RemoveStream(cstr msgId, cstr account);

    int GetCount() const { return static_cast<int>(m_rows.size()); }
    const CMatchReportShowItem& GetRow(int index) const { return m_rows.at(index); }
    std::optional<CMatchReportShowItem> NextTickerItem() { return m_tickerQueue.Next(); }

private:
    // Insert adds a row in the order of time. Returns false if the list already has the row, or if the row is too old
    // for it.
    bool Insert(const CMatchReportShowItem& row);
    template <class Predicate>
    void RemoveIf(Predicate holds);

    std::vector<CMatchReportShowItem> m_rows;
    CRotation<CMatchReportShowItem> m_tickerQueue;
};
