#pragma once

#include "panes/tick/trades/TradeColumns.h"

// The contents of a trade list: its columns, and rows from the oldest on. The list asks only for cells in view.
class CTradeRows {
public:
    virtual ~CTradeRows() = default;

    virtual std::vector<TradeColumn> MakeColumns() const = 0;
    virtual void Update() = 0;  // reads new records; called before the rows are drawn
    virtual void Reset() = 0;   // starts anew after the series was replaced
    virtual int GetCount() const = 0;
    virtual QuoteCell MakeCell(int row, int field, const CColorSet& colors) const = 0;

    virtual bool HasPinnedRow() const { return false; }  // true: row number GetCount() is always shown, below the list
    // GetGroupShade tells which rows belong together, such as the legs of a combination. Neighbouring groups return
    // different values; nullopt: the row is in no group.
    virtual std::optional<bool> GetGroupShade(int /*row*/) const { return std::nullopt; }
    // The background of a row as a number of the Color enum; nothing: the usual one.
    virtual std::optional<int> GetGround(int /*row*/) const { return std::nullopt; }
    virtual CString GetEmptyText() const;

    // The row of trade number `trade` of the day, or of the next one shown, for the chart's inspector. GetCount():
    // there is none.
    virtual int FindRowOfTrade(int /*trade*/) const { return GetCount(); }
};

// A row for each record of a tick series, formatted like those of the trade list.
class CSeriesRows : public CTradeRows {
public:
    CSeriesRows(CStockKey& symbol, int series, std::vector<TradeColumn> columns);  // subscribes `series`

    std::vector<TradeColumn> MakeColumns() const override { return m_columns; }
    void Update() override;
    void Reset() override;
    int GetCount() const override { return static_cast<int>(m_records.size()); }
    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override;
    int FindRowOfTrade(int trade) const override;  // searches by the trade's time

protected:
    // called once for each record. By default, records with a time of day are listed
    virtual bool IsListed(int record) const;
    virtual Lot GetLot() const { return Lot::Board; }  // lots whose reference price and limits determine the colours
    int GetRecord(int row) const { return m_records[row]; }
    int GetValue(int row, int field) const;

    const CStockKey& m_symbol;
    const int m_series;

private:
    std::vector<TradeColumn> m_columns;
    std::vector<int> m_records;  // the index of each row's record in the series
    int m_recordsRead = 0;
};
