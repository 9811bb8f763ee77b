// The volume of today's orders and trades in a market, in one of its segments, or in a contract.
#pragma once

#include "protocol/feed/Fields.h"

class CStockKey;

// Page files store these numbers.
enum class OrderScope { WholeMarket = 1, Stocks, Funds, Warrants };

enum class DayMoment { Now, Opening };
enum class AtLimits { Included, Excluded };  // whether orders at the limit prices are counted

// Figures of orders and trades. NO_VALUE: unknown, and so is everything computed from it.
struct OrderFigures {
    struct Line {
        int volume = NO_VALUE;
        int count = NO_VALUE;
        int average = NO_VALUE;  // volume divided by count, in hundredths
    };

    static Line MakeLine(int volume, int count);  // also computes the average, which is 0 if there are no orders

    Line buying, selling, traded;

    Line Gap() const;  // buying minus selling
};

OrderFigures operator+(const OrderFigures& a, const OrderFigures& b);
int SumOf(int a, int b);

// The figures from one of the series TickSeries::Orders, MarketOrders ... PutWarrantOrders.
OrderFigures ReadOrderFigures(const CStockKey& symbol, int series, DayMoment moment, AtLimits atLimits);
OrderFigures ReadMarketFigures(const CStockKey& index, OrderScope scope, DayMoment moment, AtLimits atLimits);

// The figures of a symbol without market segments. The opening figures are 0 until its first record.
OrderFigures ReadOwnFigures(const CStockKey& symbol, DayMoment moment);
