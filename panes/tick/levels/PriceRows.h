#pragma once

#include <functional>
#include <map>
#include <vector>

class CStockKey;
struct Book;

// A price of the day: how much was traded there, and which orders are waiting there now.
struct PriceRow {
    int price = 0;
    double atBid = 0;  // the volume traded at the bid; atAsk: at the ask
    double atAsk = 0;
    double atNeither = 0;
    int tradeCount = 0;
    int bidLevel = 0;  // the level of the bid at this price, from 1 (best) to 5; 0: there is no bid
    int askLevel = 0;
    double waiting = 0;

    double GetVolume() const { return atBid + atAsk + atNeither; }
    bool operator==(const PriceRow&) const = default;
};

class CPriceRows {
public:
    void Restart() { *this = {}; }
    void AddNewTrades(const CStockKey& symbol);  // reads only the trades that are new since the last call
    // the rows with the waiting orders of `book`, highest price first
    std::vector<PriceRow> GetWithBook(const Book& book) const;
    double GetVolume() const { return m_volume; }

private:
    std::map<int, PriceRow, std::greater<>> m_traded;  // a row for each price that was traded
    double m_volume = 0;
    int m_tradesRead = 0;
};
