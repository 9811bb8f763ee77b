#pragma once

#include "modules/records/StockAttr.h"

// The prices of a ladder's rows. From the top: a row for market orders, the prices tick by tick, another row for market
// orders, and a row without a price. Prices are scaled; a row contains a price, MARKET_PRICE or 0.
class CLadderPrices {
public:
    // Updates the rows, which show all prices between the day's limits. Without limits they show the prices around the
    // last one, and `recentres` tells whether they move with it. Returns true if the rows have changed.
    bool Follow(const CStockAttr& symbol, const Quote& quote, bool hasMarketRows, bool recentres);

    static bool IsPrice(int entry) { return entry != 0 && entry != MARKET_PRICE; }

    int GetCount() const { return static_cast<int>(m_rows.size()); }
    int operator[](int row) const { return row >= 0 && row < GetCount() ? m_rows[row] : 0; }
    bool HasPrices() const { return m_bottomRow >= m_topRow; }
    int GetTopPriceRow() const { return m_topRow; }
    int GetBottomPriceRow() const { return m_bottomRow; }
    int GetCentreRow() const { return m_centreRow; }  // row of the last price
    int FindRow(int price) const;                     // row of the highest price that is not above `price`

    // Returns `count` prices that are `step` rows apart: from `price` downwards to buy, upwards to sell. Fewer if the
    // ladder ends before.
    std::vector<int> GetSpread(int price, char side, int count, int step) const;

private:
    void Assign(const CStockAttr& symbol, int highest, int lowest, bool hasMarketRows);

    std::vector<int> m_rows;
    int m_topRow = 0, m_bottomRow = -1;
    int m_centreRow = 0;
};
