// How much was bought and sold in each minute or on each day.
#pragma once

#include <vector>

class CStockAttr;
class CStockKey;

struct OrderRow {
    int key = 0;  // when the minute begins, in seconds since midnight; in a row for a day, its date
    double buy = 0;
    double sell = 0;
    double traded = 0;  // the traded volume; only markets have it

    double GetGap() const { return buy - sell; }
    bool operator==(const OrderRow&) const = default;
};

using OrderRows = std::vector<OrderRow>;

// Page files store these numbers.
enum class MarketPart { Whole = 1, WithoutWarrants = 2 };

bool HasMarketParts(const CStockAttr& symbol);

// Buying and selling since the open. For a stock: the trades at the ask and at the bid. For a market: all orders.
class CPowerRows {
public:
    static bool IsSupported(const CStockAttr& symbol);

    void Restart(CStockKey& symbol, MarketPart part);  // subscribes the series that it reads
    void Update(const CStockKey& symbol);              // reads only the new records
    const OrderRows& Get() const { return m_rows; }

private:
    void AddMinutes(const CStockKey& symbol);
    void AddOrders(const CStockKey& symbol, int record);

    OrderRows m_rows;
    int m_series = 0;
    int m_recordsRead = 0;
};

// the key of the data series that has the opening orders
const char* GetOpeningOrdersKey(const CStockAttr& symbol, MarketPart part);

// The orders that were waiting at the open on each of the last hundred days, and today.
OrderRows ReadOpeningOrders(const CStockKey& symbol, MarketPart part);

// GetMinuteAxisEnd and GetDayAxisEnd return the end of an axis for values up to `highest`. The axis of minutes has
// space above the values and divides into five equal steps. The axis of days ends at a round number.
double GetMinuteAxisEnd(double highest);
double GetDayAxisEnd(double highest);
