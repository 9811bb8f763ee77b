// The columns of the trade list: which there are, what they say and where they stand.
#pragma once

#include "platform/core/Geometry.h"
#include "ui/grid/QuoteCell.h"

struct TradeColumn {
    int field = 0;
    CString title;
    int width = 0;  // of its widest text so far
    int right = 0;  // 0: there is no room for it
};

std::vector<TradeColumn> MakeTradeColumns(int symbolType);
QuoteCell MakeTradeCell(const CStockKey& symbol, int trade, int field, const CColorSet& colors);

// Spreads them over the width. Where that is too small, the least telling are left out rather than any cut off.
void PlaceTradeColumns(std::vector<TradeColumn>& columns, const CRect& area);
