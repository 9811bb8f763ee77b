/*
 * Keeps a quote's daily figures consistent as trades arrive, and decides which symbols have an
 * order book and price limits. The longer ApplyTrade works out the dollar value with DollarsOf,
 * passes it to the shorter one, and then divides an index's volume between buyers and sellers.
 */
#include "simulator/market/QuoteRules.h"

#include "simulator/catalog/Listing.h"

#include <algorithm>
#include <cmath>

namespace {

void AppendToTrend(Quote& quote, int price)
{
    // The first trade has no earlier price to compare with, so it adds no letter.
    if (!quote.HasTraded())
        return;
    auto end = std::ranges::find(quote.trend, '\0');
    // The last character must stay '\0' as the terminator. In a full trend the oldest letter is
    // dropped, and the new one goes into the place that is freed.
    if (end == quote.trend.end() - 1)
        end = std::shift_left(quote.trend.begin(), end, 1);
    *end = price > quote.last ? 'U' : price < quote.last ? 'D' : 'E';
}

// Adds a trade of an index to the volumes that were bought and sold. An index has no buyers and sellers of its own:
// when it rises, more of its volume counts as bought.
void SplitBetweenSides(Quote& quote, const Trade& trade)
{
    // An unchanged price counts as a fall. The rest goes to the other side, so nothing is lost in
    // rounding: of 101 units in a rise, 60 are bought and 41 sold.
    const int bought = static_cast<int>(trade.volume * (trade.price > quote.previousTrade ? 0.6 : 0.4));
    quote.outerVolume += bought;
    quote.innerVolume += trade.volume - bought;
}

}  // namespace

bool HasBook(const BaseAttr& attr)
{
    using namespace SymbolType;
    return !attr.tradeCode.empty() || attr.type == Rate || attr.type == BrokerQuoted
           || (attr.type == Futures && attr.subType != SubType::BlockTables);
}

bool HasPriceLimits(const BaseAttr& attr)
{
    return HasBook(attr) && (attr.exchange == Exchange::Taiwan || attr.exchange == Exchange::TaiwanFutures);
}

double DollarsOf(const BaseAttr& attr, Lot lot, int price, int volume)
{
    if (attr.type == SymbolType::BillTrades || attr.type == SymbolType::BillRate)
        return 1.0 * volume * attr.tradingUnit;
    if (!HasBook(attr))
        return volume * DOLLARS_PER_INDEX_UNIT;
    // Odd lots are counted in single units. Otherwise a price of 5000 at scale 100, with volume 2
    // and unit 1000, makes 50 * 2 * 1000 = 100000 dollars.
    const int units = lot == Lot::Odd ? 1 : std::max(attr.tradingUnit, attr.multiplier);
    return price / PriceScale(attr) * volume * units;
}

void SetLimits(Quote& quote, double distance, const SpreadRule& rule)
{
    // The small addition keeps a product such as 28.999999999999996 from being cut to 28 instead
    // of 29.
    const int wholeDistance = static_cast<int>(distance + 1e-6);
    if (wholeDistance == 0)
        return;
    quote.limitUp = rule.RoundDown(quote.reference + wholeDistance);
    quote.limitDown = rule.RoundUp(std::max(1, quote.reference - wholeDistance));
}

void ApplyTrade(Quote& quote, const Trade& trade, double dollars)
{
    // This must run before `last` is overwritten, and the check of HasTraded below must still see
    // the quote as it was before this trade.
    AppendToTrend(quote, trade.price);
    if (!quote.HasTraded())
        quote.open = quote.high = quote.low = trade.price;
    quote.high = std::max(quote.high, trade.price);
    quote.low = std::min(quote.low, trade.price);
    quote.previousTrade = quote.last;
    quote.last = trade.price;
    quote.time = trade.time;
    quote.side = trade.side;
    quote.volume = trade.volume;
    quote.totalVolume = trade.totalVolume;
    quote.innerVolume += trade.side == TradeSide::AtBid ? trade.volume : 0;
    quote.outerVolume += trade.side == TradeSide::AtAsk ? trade.volume : 0;
    quote.priceTimesVolume += static_cast<double>(trade.price) * trade.volume;
    // The average is weighted by volume: 10 at 100 and 30 at 104 give 4120 / 40 = 103. The total
    // comes from the trade itself, so it must include this trade's volume.
    quote.average =
        trade.totalVolume > 0 ? static_cast<int>(std::lround(quote.priceTimesVolume / trade.totalVolume)) : trade.price;
    quote.tradedValue += dollars;
    ++quote.tradeCount;
}

void ApplyTrade(Quote& quote, const Trade& trade, const BaseAttr& attr, Lot lot)
{
    ApplyTrade(quote, trade, DollarsOf(attr, lot, trade.price, trade.volume));
    // Runs after ApplyTrade, because the comparison needs previousTrade to hold the price before
    // this one.
    if (IsIndex(attr))
        SplitBetweenSides(quote, trade);
}
