// The brokers who bid and offer a symbol that is traded over their counters.
#pragma once

#include "panes/tick/board/Board.h"

struct CTickBrokerData {
    CString name;
    double quantity = 0;
    int price = NO_VALUE;
    bool isBuyer = false;
};

std::vector<CTickBrokerData> ReadBrokerQuotes(const CStockKey& symbol);

// Buyers at the left, sellers at the right, below a row of heads: as many rows as end above `bottom`.
void AddBrokerTable(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers,
                    const QuoteCellStyle& style, const CRect& firstRow, int bottom);
