#pragma once

#include "modules/records/StockAttr.h"

// The rows of a ladder, from the top: a row for market orders, a price a tick, another row for market orders, and one
// without a price. Prices are scaled; a row holds a price, MARKET_PRICE or 0.
class CLadderPrices {
public:
    // All prices between the day's limits; without limits those around the last price, and then `recentres` says
    // whether they move with it. Answers whether the rows have changed.
    bool Follow(const CStockAttr& symbol, const Quote& quote, bool hasMarketRows, bool recentres);

    static bool IsPrice(int entry) { return entry != 0 && entry != MARKET_PRICE; }

    int GetCount() const { return static_cast<int>(m_rows.size()); }
    int operator[](int row) const { return row >= 0 && row < GetCount() ? m_rows[row] : 0; }
    bool HasPrices() const { return m_bottomRow >= m_topRow; }
    int GetTopPriceRow() const { return m_topRow; }
    int GetBottomPriceRow() const { return m_bottomRow; }
    int GetCentreRow() const { return m_centreRow; }  // row of the last price
    int FindRow(int price) const;                     // row of the highest price that is not above `price`

    // `count` prices, `step` rows apart: downwards from `price` for a purchase, upwards for a sale. Fewer at the end.
    std::vector<int> GetSpread(int price, char side, int count, int step) const;

private:
    void Assign(const CStockAttr& symbol, int highest, int lowest, bool hasMarketRows);

    std::vector<int> m_rows;
    int m_topRow = 0, m_bottomRow = -1;
    int m_centreRow = 0;
};
