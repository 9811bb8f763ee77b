#pragma once

#include <vector>

class CStockKey;

// The days whose trades can be had of a symbol: those of this month and the five before it. Dates are yyyymmdd.
class CHistDates {
public:
    CHistDates() = default;
    CHistDates(std::vector<int> tradingDates, int today);
    static CHistDates Load(CStockKey& symbol);

    int GetFirstDate() const;
    int GetDefaultDate() const;            // the last trading day before today
    bool IsDateAvailable(int date) const;  // without a list any date may be

private:
    std::vector<int> m_tradingDates;  // rising
    int m_today = 0;
};
