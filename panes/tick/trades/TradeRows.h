#pragma once

#include "panes/tick/trades/TradeColumns.h"

// What a trade list shows: its columns, and rows from the oldest on. The list asks only for the cells in view.
class CTradeRows {
public:
    virtual ~CTradeRows() = default;

    virtual std::vector<TradeColumn> MakeColumns() const = 0;
    virtual void Update() = 0;  // reads what is new; comes before the questions below
    virtual void Reset() = 0;   // the series has been replaced
    virtual int GetCount() const = 0;
    virtual QuoteCell MakeCell(int row, int field, const CColorSet& colors) const = 0;

    virtual bool HasPinnedRow() const { return false; }  // the row GetCount(): it stands below the list
    // Rows of one group share a frame. The answer tells neighbouring groups apart.
    virtual std::optional<bool> GetGroupShade(int /*row*/) const { return std::nullopt; }
    virtual std::optional<int> GetGround(int /*row*/) const
    {
        return std::nullopt;
    }  // a Color, for a row that stands out
    virtual CString GetEmptyText() const;

    // For the chart's inspector: the row of trade number `trade` of the day, or the next one. GetCount(): there is
    // none.
    virtual int FindRowOfTrade(int /*trade*/) const { return GetCount(); }
};

// A row for each record of a tick series, with cells like those of the trade list.
class CSeriesRows : public CTradeRows {
public:
    CSeriesRows(CStockKey& symbol, int series, std::vector<TradeColumn> columns);  // follows the series

    std::vector<TradeColumn> MakeColumns() const override { return m_columns; }
    void Update() override;
    void Reset() override;
    int GetCount() const override { return static_cast<int>(m_records.size()); }
    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override;
    int FindRowOfTrade(int trade) const override;  // finds the row by the trade's time

protected:
    // asked once for each record. By default those with a time of day are listed
    virtual bool IsListed(int record) const;
    virtual Lot GetLot() const { return Lot::Board; }  // the lot whose reference and limits colour the prices
    int GetRecord(int row) const { return m_records[row]; }
    int GetValue(int row, int field) const;

    const CStockKey& m_symbol;
    const int m_series;

private:
    std::vector<TradeColumn> m_columns;
    std::vector<int> m_records;  // the record of each row
    int m_recordsRead = 0;
};
