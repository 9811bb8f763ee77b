#pragma once

#include "modules/quotes/QuoteTypes.h"

// A record of TickSeries::SpecialTrades: a mark on a trade, or a trade outside the order book.
struct SpecialTrade {
    char code = 0;
    // for a mark: the number of the marked trade; otherwise: the number of the trade before which this one is listed
    int position = 0;
    int time = 0;
};

// The trades that the list shows, oldest first. An entry of 0 or more is the number of a trade; a negative entry is
// the special trade ~entry. Each record is read only once, so an update takes no longer at the end of the day.
class CTickIndex {
public:
    void TakeTrades(const SharedSeries<Trade>& trades);  // `trades`: the whole day so far
    // adds a mark, or a trade outside the order book; call it after TakeTrades
    void TakeSpecialTrade(const SpecialTrade& next);
    int CountTradesRead() const { return m_tradesRead; }
    int CountSpecialTradesRead() const { return m_specialTradesRead; }

    int size() const { return static_cast<int>(m_entries.size()); }
    int operator[](int place) const { return m_entries[place]; }
    // The index of the trade's entry, or of the next trade shown; size(): there is none.
    int FindPlace(int trade) const;
    char GetMark(int entry) const;  // the mark beside the entry's price, such as '*'; 0: none

private:
    std::vector<int> m_entries;
    std::map<int, char> m_marks;  // the marks by entry
    int m_tradesRead = 0;
    int m_specialTradesRead = 0;
};
