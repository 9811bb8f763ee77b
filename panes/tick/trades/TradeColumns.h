// The columns of the trade list: their titles, contents and places.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/drawing/DrawingConstants.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/FontSize.h"

struct TradeColumn {
    int field = 0;
    CString title{};
    UINT alignment = DT_RIGHT;
    FontKind font = FontKind::BoldDigits;

    // `width`, `markWidth` and `right` are set when the list places its columns.
    int width = 0;      // the width of the column's widest text so far
    int markWidth = 0;  // the part of `width` that is kept for a mark behind the text
    int right = 0;      // the pixel column at which the column ends; 0: the column does not fit
};

std::vector<TradeColumn> MakeTradeColumns(int symbolType);
std::vector<TradeColumn> MakeTradeColumns(const std::vector<int>& fields, int symbolType = SymbolType::Stock);
// `entry`: from CTickIndex.
QuoteCell MakeTradeCell(const CStockKey& symbol, int entry, int field, const CColorSet& colors);
// adds a mark such as '*' behind a price; 0 as `letter`: only leaves room for one
void SetTradeMark(QuoteCell& price, char letter, const CColorSet& colors);
int MeasureTradeMark(const QuoteCellStyle& style);

// Spreads the columns over the width of `area`. If they don't fit, the least important ones are left out, so that none
// is cut off.
void PlaceTradeColumns(std::vector<TradeColumn>& columns, const CRect& area, int smallestGap);
