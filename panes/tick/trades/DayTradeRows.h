#pragma once

#include "panes/tick/trades/TickIndex.h"
#include "panes/tick/trades/TradeRows.h"

// The day's trades in board lots. For Hong Kong, with marks and special trades.
class CDayTradeRows : public CTradeRows {
public:
    explicit CDayTradeRows(CStockKey& symbol);

    std::vector<TradeColumn> MakeColumns() const override;
    void Update() override;
    void Reset() override { m_entries = {}; }
    int GetCount() const override { return m_entries.size(); }
    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override;
    int FindRowOfTrade(int trade) const override { return m_entries.FindPlace(trade); }

private:
    const CStockKey& m_symbol;
    CTickIndex m_entries;
};
