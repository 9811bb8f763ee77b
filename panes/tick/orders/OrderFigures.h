// What has been ordered and traded today in a market, one of its segments, or a contract.
#pragma once

#include "protocol/feed/Fields.h"

class CStockKey;

// The numbers stand in page files.
enum class OrderScope { WholeMarket = 1, Stocks, Funds, Warrants };

enum class DayMoment { Now, Opening };
enum class AtLimits { Included, Excluded };  // the orders at the limit prices

// Any figure may be NO_VALUE, and then so is all that follows from it.
struct OrderFigures {
    struct Line {
        int volume = NO_VALUE;
        int count = NO_VALUE;
        int average = NO_VALUE;  // hundredths
    };

    static Line MakeLine(int volume, int count);  // without orders the average is 0

    Line buying, selling, traded;

    Line Gap() const;  // buying less selling
};

OrderFigures operator+(const OrderFigures& a, const OrderFigures& b);
int SumOf(int a, int b);

// The figures of one of the series TickSeries::Orders, MarketOrders ... PutWarrantOrders.
OrderFigures ReadOrderFigures(const CStockKey& symbol, int series, DayMoment moment, AtLimits atLimits);
OrderFigures ReadMarketFigures(const CStockKey& index, OrderScope scope, DayMoment moment, AtLimits atLimits);

// The figures of a symbol that has no segments. Before its first record the opening figures are 0.
OrderFigures ReadOwnFigures(const CStockKey& symbol, DayMoment moment);
