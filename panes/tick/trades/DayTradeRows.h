#pragma once

#include "panes/tick/trades/TickIndex.h"
#include "panes/tick/trades/TradeRows.h"

// CDayTradeRows: the day's trades in board lots. For Hong Kong it also lists trades made outside the order book, and
// shows the exchange's marks, such as "*", beside the prices.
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
