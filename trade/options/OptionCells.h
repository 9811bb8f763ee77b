// The columns of the option table and of its spread view: their titles, least widths and cells.
#pragma once

#include "trade/options/OptionTable.h"
#include "ui/grid/QuoteCell.h"

CString GetOptionFieldTitle(int field);
// returns the longest usual text of a column; the column never gets too narrow for it
const char* GetWidthSample(int field);

// Computes the cell of `field` for the call or the put in a row. Blank if there is no contract on that side.
QuoteCell MakeOptionCell(const COptionTable& table, int row, OptionSide side, int field, const CColorSet& colors);

CString FormatPoints(Points value, int decimals);  // returns "--" if there is no value, and "0.00" instead of "-0.00"

namespace SpreadColumn {
enum : int {
    MaximumLoss,
    MaximumProfit,
    RewardToRisk,
    BreakEven,
    ClosingValue,
    OpeningPrice,
    BoughtAsk,
    BoughtAskVolume,
    BoughtStrike,
    SoldStrike,
    SoldBid,
    SoldBidVolume,
    Count
};
}

CString GetSpreadColumnTitle(int column);
int GetSpreadColumnCharacters(int column);  // minimum width, counted in Chinese characters

// A vertical spread between two rows of a month's table.
struct SpreadQuoteRow {
    const COptionTable& table;
    SpreadKind kind;
    int lowerRow;
    int upperRow;

    CStockKey* GetLower() const { return table.GetRecord(lowerRow, SideOf(kind)); }
    CStockKey* GetUpper() const { return table.GetRecord(upperRow, SideOf(kind)); }
    SpreadFigures GetFigures() const;
    QuoteCell MakeCell(int column, const CColorSet& colors) const;
};
