/*
 * Gets volume, count and average of buy orders, sell orders and trades, either from the records of
 * a series or from a symbol's current fields. Both ways go through MakeFigures, which reads each
 * number with a function passed by the caller. Averages are computed from volume and count rather
 * than read, and an unknown number makes a sum unknown too.
 */
#include "panes/tick/orders/OrderFigures.h"

#include "modules/records/StockKey.h"

namespace {

template <class Read>
OrderFigures MakeFigures(Read read)
{
    using namespace Field;
    constexpr auto MakeLine = &OrderFigures::MakeLine;
    return {MakeLine(read(BuyOrderVolume), read(BuyOrderCount)), MakeLine(read(SellOrderVolume), read(SellOrderCount)),
            MakeLine(read(TradedVolume), read(TradeCount))};
}

}  // namespace

OrderFigures::Line OrderFigures::MakeLine(int volume, int count)
{
    return {volume, count, volume == 0 && count == 0 ? 0 : CStockAttr::CalcVolumeAverage(volume, count)};
}

OrderFigures::Line OrderFigures::Gap() const
{
    const auto gap = [this](int Line::*figure) { return CStockAttr::CalcPriceDiff(buying.*figure, selling.*figure); };
    return {gap(&Line::volume), gap(&Line::count), gap(&Line::average)};
}

int SumOf(int a, int b)
{
    // Added as double, since the sum of two int volumes can overflow.
    return a == NO_VALUE || b == NO_VALUE ? NO_VALUE : ToFieldValue(double(a) + b);
}

OrderFigures operator+(const OrderFigures& a, const OrderFigures& b)
{
    const auto sum = [&](OrderFigures::Line OrderFigures::*line) {
        // The average is computed anew from the sums: 100 in 10 orders and 300 in 10 orders give
        // 400 in 20, an average of 20 and not 10 + 30.
        return OrderFigures::MakeLine(SumOf((a.*line).volume, (b.*line).volume),
                                      SumOf((a.*line).count, (b.*line).count));
    };
    return {sum(&OrderFigures::buying), sum(&OrderFigures::selling), sum(&OrderFigures::traded)};
}

OrderFigures ReadOrderFigures(const CStockKey& symbol, int series, DayMoment moment, AtLimits atLimits)
{
    const int index = moment == DayMoment::Opening ? 0 : symbol.GetTickCurrentIndex(series) - 1;
    return MakeFigures([&](int field) {
        const int whole = symbol.GetTickField(series, index, field);
        if (atLimits == AtLimits::Included || field > Field::SellOrderCount)
            return whole;
        // The limit fields must be numbered in the same order as the four order fields from
        // BuyOrderVolume to SellOrderCount. The trade fields, with higher numbers, have already
        // been returned whole.
        const int limitField = Field::LimitBuyOrderVolume + (field - Field::BuyOrderVolume);
        return CStockAttr::CalcPriceDiff(whole, symbol.GetTickField(series, index, limitField));
    });
}

OrderFigures ReadMarketFigures(const CStockKey& index, OrderScope scope, DayMoment moment, AtLimits atLimits)
{
    using namespace TickSeries;
    const auto read = [&](int series) { return ReadOrderFigures(index, series, moment, atLimits); };
    switch (scope) {
    // The series Orders is used as long as MarketOrders has no record.
    case OrderScope::WholeMarket: return read(index.GetTickCurrentIndex(MarketOrders) > 0 ? MarketOrders : Orders);
    case OrderScope::Stocks: return read(StockOrders);
    case OrderScope::Funds: return read(FundOrders);
    case OrderScope::Warrants: return read(CallWarrantOrders) + read(PutWarrantOrders);
    }
    // Reached with a number outside the enum, which a page file could hold; all figures are then
    // unknown.
    return {};
}

OrderFigures ReadOwnFigures(const CStockKey& symbol, DayMoment moment)
{
    if (moment == DayMoment::Now)
        return MakeFigures([&](int field) { return symbol.GetField(field); });
    if (symbol.GetTickCurrentIndex(TickSeries::Orders) == 0)
        return MakeFigures([](int) { return 0; });
    return ReadOrderFigures(symbol, TickSeries::Orders, moment, AtLimits::Included);
}
