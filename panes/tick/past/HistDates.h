#pragma once

#include <vector>

class CStockKey;

// The past days of a symbol whose trades can be loaded: those of this month and the five before. Dates are yyyymmdd.
class CHistDates {
public:
    CHistDates() = default;
    CHistDates(std::vector<int> tradingDates, int today);
    static CHistDates Load(CStockKey& symbol);

    int GetFirstDate() const;
    int GetDefaultDate() const;  // the last trading day before today
    // true if the day's trades can be loaded; always true while the list of trading days is missing
    bool IsDateAvailable(int date) const;

private:
    std::vector<int> m_tradingDates;  // the symbol's trading days, in rising order
    int m_today = 0;
};
