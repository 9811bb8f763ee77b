#pragma once

#include "panes/tick/trades/TradeRows.h"

// Page files store these numbers.
enum class BlockTable { None, Quotes, Trades, CombinationOrders, CombinationTrades };

// True for tables of trades, which only grow, and whose rows have a time. Tables of quotes and orders are replaced as a
// whole.
constexpr bool ListsTrades(BlockTable table)
{
    return table == BlockTable::Trades || table == BlockTable::CombinationTrades;
}

// A table of block quotes, orders or trades of all contracts. One symbol carries them all, so each row names its
// contract.
class CBlockRows : public CSeriesRows {
public:
    CBlockRows(CStockKey& carrier, BlockTable table);

    void Update() override;
    void Reset() override;
    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override;
    std::optional<bool> GetGroupShade(int row) const override;
    CString GetEmptyText() const override;
    int FindRowOfTrade(int /*trade*/) const override { return GetCount(); }

protected:
    bool IsListed(int /*record*/) const override { return true; }

private:
    BlockTable m_table;
    std::vector<bool> m_shades;  // which of two backgrounds each row has; the legs of one combination have the same
    bool m_hasMarks = false;
};
