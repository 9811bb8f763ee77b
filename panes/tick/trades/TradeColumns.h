// The columns of the trade list: which there are, what they say and where they stand.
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

    // The list's own
    int width = 0;      // the width of the column's widest text so far
    int markWidth = 0;  // the part of `width` for a letter behind each text
    int right = 0;      // 0: there is no room for it
};

std::vector<TradeColumn> MakeTradeColumns(int symbolType);
std::vector<TradeColumn> MakeTradeColumns(const std::vector<int>& fields, int symbolType = SymbolType::Stock);
QuoteCell MakeTradeCell(const CStockKey& symbol, int entry, int field, const CColorSet& colors);  // see CTickIndex
void SetTradeMark(QuoteCell& price, char letter, const CColorSet& colors);  // letter 0 keeps the mark's place free
int MeasureTradeMark(const QuoteCellStyle& style);

// Spreads the columns over the width. Where it is too small, the least telling are left out rather than any cut off.
void PlaceTradeColumns(std::vector<TradeColumn>& columns, const CRect& area, int smallestGap);
