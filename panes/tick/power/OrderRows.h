// What was bought and sold, minute by minute or day by day.
#pragma once

#include <vector>

class CStockAttr;
class CStockKey;

struct OrderRow {
    int key = 0;  // the second of the day at which the minute starts, or the date
    double buy = 0;
    double sell = 0;
    double traded = 0;  // what was traded; only a market has it

    double GetGap() const { return buy - sell; }
    bool operator==(const OrderRow&) const = default;
};

using OrderRows = std::vector<OrderRow>;

// The numbers stand in page files.
enum class MarketPart { Whole = 1, WithoutWarrants = 2 };

bool HasMarketParts(const CStockAttr& symbol);

// Totals since the open: of a stock what was traded at the ask and at the bid, else all orders.
class CPowerRows {
public:
    static bool IsSupported(const CStockAttr& symbol);

    void Restart(CStockKey& symbol, MarketPart part);  // follows the series
    void Update(const CStockKey& symbol);              // reads only what is new
    const OrderRows& Get() const { return m_rows; }

private:
    void AddMinutes(const CStockKey& symbol);
    void AddOrders(const CStockKey& symbol, int record);

    OrderRows m_rows;
    int m_series = 0;
    int m_recordsRead = 0;
};

// the key of the data series with the opening orders
const char* GetOpeningOrdersKey(const CStockAttr& symbol, MarketPart part);

// The orders that waited at the open of the last hundred days, and of today.
OrderRows ReadOpeningOrders(const CStockKey& symbol, MarketPart part);

// Where the axis ends for values up to `highest`: with room above them, in five even steps, or at a round figure.
double GetMinuteAxisEnd(double highest);
double GetDayAxisEnd(double highest);
