// The brokers who buy and sell a symbol that is not traded on an exchange.
#pragma once

#include "panes/tick/board/Board.h"

struct CTickBrokerData {
    CString name;
    double quantity = 0;
    int price = NO_VALUE;
    bool isBuyer = false;
    CString code{};
    TextRow information{};  // only for emerging stocks: the broker's desk and telephone number
};

// Reads the brokers' quotes. For emerging stocks, the decimals of a quantity are odd shares.
std::vector<CTickBrokerData> ReadBrokerQuotes(const CStockKey& symbol);
// the first MOST_BROKERS brokers of one side
std::vector<CTickBrokerData> BrokersOfSide(std::vector<CTickBrokerData> brokers, bool buyers);

// AddBrokerTable lists the buyers at the left and the sellers at the right, below a row of heads. It adds as many rows
// as fit above `bottom`.
void AddBrokerTable(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers,
                    const QuoteCellStyle& style, const CRect& firstRow, int bottom);
