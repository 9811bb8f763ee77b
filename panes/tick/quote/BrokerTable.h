// The brokers who bid and offer a symbol that is traded over their counters.
#pragma once

#include "panes/tick/board/Board.h"

struct CTickBrokerData {
    CString name;
    double quantity = 0;
    int price = NO_VALUE;
    bool isBuyer = false;
    CString code{};
    TextRow information{};  // further texts of an emerging stock's broker: its desk and its telephone
};

// An emerging stock's odd shares stand behind the point of the quantity.
std::vector<CTickBrokerData> ReadBrokerQuotes(const CStockKey& symbol);
// the first twenty brokers of a side
std::vector<CTickBrokerData> BrokersOfSide(std::vector<CTickBrokerData> brokers, bool buyers);

// Buyers at the left, sellers at the right, below a row of heads: as many rows as end above `bottom`.
void AddBrokerTable(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers,
                    const QuoteCellStyle& style, const CRect& firstRow, int bottom);
