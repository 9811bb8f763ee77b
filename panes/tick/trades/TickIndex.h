#pragma once

#include "modules/quotes/QuoteTypes.h"

// A record of TickSeries::SpecialTrades: a mark on a trade, or a deal of its own beside the book.
struct SpecialTrade {
    char code = 0;
    int position = 0;  // the trade that it marks, or that it comes before
    int time = 0;
};

// Which trades the list shows, oldest first. An entry from 0 up is that trade of the day; a negative one is the
// special trade ~entry. Each record is read once, so the work does not grow with the day.
class CTickIndex {
public:
    void TakeTrades(const SharedSeries<Trade>& trades);  // the whole day so far
    void TakeSpecialTrade(const SpecialTrade& next);     // call it after TakeTrades
    int CountTradesRead() const { return m_tradesRead; }
    int CountSpecialTradesRead() const { return m_specialTradesRead; }

    int size() const { return static_cast<int>(m_entries.size()); }
    int operator[](int place) const { return m_entries[place]; }
    int FindPlace(int trade) const;  // the place of that trade or the next one shown; size() when there is none
    char GetMark(int entry) const;   // 0: none

private:
    std::vector<int> m_entries;
    std::map<int, char> m_marks;  // the marks by entry
    int m_tradesRead = 0;
    int m_specialTradesRead = 0;
};
