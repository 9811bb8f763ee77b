#pragma once

#include <functional>
#include <map>
#include <vector>

class CStockKey;
struct Book;

// A price of the day: what was traded there, and whether orders wait there now.
struct PriceRow {
    int price = 0;
    double atBid = 0;  // volumes by the side of the trade
    double atAsk = 0;
    double atNeither = 0;
    int tradeCount = 0;
    int bidLevel = 0;  // 1 to 5, the best first; 0: none
    int askLevel = 0;
    double waiting = 0;

    double GetVolume() const { return atBid + atAsk + atNeither; }
    bool operator==(const PriceRow&) const = default;
};

class CPriceRows {
public:
    void Restart() { *this = {}; }
    void AddNewTrades(const CStockKey& symbol);                 // reads only what has come since the last time
    std::vector<PriceRow> GetWithBook(const Book& book) const;  // highest price first
    double GetVolume() const { return m_volume; }

private:
    std::map<int, PriceRow, std::greater<>> m_traded;  // what was traded, by price
    double m_volume = 0;
    int m_tradesRead = 0;
};
