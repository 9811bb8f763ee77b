#pragma once

#include "panes/tick/trades/TradeRows.h"

// The numbers stand in page files.
enum class BlockTable { None, Quotes, Trades, CombinationOrders, CombinationTrades };

// Trades only grow, and have a time. Quotes and orders are replaced whole.
constexpr bool ListsTrades(BlockTable table)
{
    return table == BlockTable::Trades || table == BlockTable::CombinationTrades;
}

// A table of the symbol that carries the block business of all contracts. Each row names its contract.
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
    std::vector<bool> m_shades;  // a shade for each row; the legs of one combination have the same
    bool m_hasMarks = false;
};
