#include "simulator/history/BookSeries.h"

#include "simulator/catalog/Brokers.h"
#include "simulator/market/Random.h"

#include <span>

namespace {

constexpr int BOOK_DEPTH = 30;
constexpr int MOST_QUEUED_BROKERS = 8;  // most brokers that queue at one price

std::span<const BookLevel> LevelsOf(const QuoteSnapshot& symbol, char side)
{
    const BookSide& levels = side == OrderSide::Bid ? symbol.quote.bids : symbol.quote.asks;
    return {levels.begin(), std::ranges::find(levels, NO_VALUE, &BookLevel::price)};
}

// A random sequence that stays the same for as long as `price` stays in the order book.
CRandom RandomAt(const QuoteSnapshot& symbol, int price)
{
    return CRandom(symbol.quote.tradingDate, symbol.attr->handle, price);
}

}  // namespace

FieldSeries BookEntries(const QuoteSnapshot& stock)
{
    const SpreadRule& grid = *stock.attr->spreadRule;
    const double usual =
        2 + stock.attr->averageVolume * 2.0 * grid.StepAt(stock.quote.reference) / stock.quote.reference;
    std::vector<double> values;
    for (const char side : {OrderSide::Bid, OrderSide::Ask}) {
        const std::span<const BookLevel> best = LevelsOf(stock, side);
        int price = best.empty() ? NO_VALUE : best[0].price;
        for (int level = 0;
             level < BOOK_DEPTH && price >= std::max(stock.quote.limitDown, 1) && price <= stock.quote.limitUp;
             ++level) {
            const double volume =
                level < std::ssize(best) ? best[level].volume : std::ceil(usual * RandomAt(stock, price).Skewed(0.8));
            values.insert(values.end(), {1.0 * price, volume, 1.0 * side});
            price = side == OrderSide::Bid ? grid.NextBelow(price) : grid.NextAbove(price);
        }
    }
    return {{Field::Last, Field::Volume, Field::BookSide}, SharedSeries(std::move(values))};
}

// The brokers behind each price level of the order book: two brokers, or one if the volume is too small to be shared.
FieldSeries BrokerQuotes(const QuoteSnapshot& symbol)
{
    std::vector<double> values;
    for (const char side : {OrderSide::Bid, OrderSide::Ask}) {
        std::size_t broker = CRandom(symbol.attr->handle, side).Next() % std::size(QUOTING_BROKERS);
        for (const BookLevel& level : LevelsOf(symbol, side)) {
            const int part = static_cast<int>(level.volume * RandomAt(symbol, level.price).Between(0.1, 0.5));
            for (const int volume : {level.volume - part, part}) {
                const int code = QUOTING_BROKERS[++broker % std::size(QUOTING_BROKERS)].code;
                if (volume > 0)
                    values.insert(values.end(), {1.0 * level.price, 1.0 * code, 1.0 * volume, 0, 1.0 * side});
            }
        }
    }
    return {{Field::Last, Field::BrokerCode, Field::BrokerVolume, Field::OddVolume, Field::BookSide},
            SharedSeries(std::move(values))};
}

// The order book of a Hong Kong stock with the brokers. Values: the number of levels on both sides; price, volume and
// number of brokers of each level; the brokers; five order counts for each side.
FieldSeries BrokerQueue(const QuoteSnapshot& stock)
{
    std::vector<double> values, levels, brokers, orderCounts;
    for (const char side : {OrderSide::Bid, OrderSide::Ask}) {
        values.push_back(static_cast<double>(LevelsOf(stock, side).size()));
        for (const BookLevel& level : LevelsOf(stock, side)) {
            CRandom random = RandomAt(stock, level.price);
            const int count = std::min(level.volume, 1 + random.Below(MOST_QUEUED_BROKERS));
            levels.insert(levels.end(), {1.0 * level.price, 1.0 * level.volume, 1.0 * count});
            for (int i = 0; i < count; ++i) {
                const int first = HONG_KONG_BROKERS[random.Below(std::ssize(HONG_KONG_BROKERS))].code;
                brokers.push_back(first + random.Below(NUMBERS_OF_HONG_KONG_BROKER));
            }
            orderCounts.push_back(count);
        }
        orderCounts.resize(values.size() * std::tuple_size_v<BookSide>);
    }
    for (const auto* run : {&levels, &brokers, &orderCounts})
        values.insert(values.end(), run->begin(), run->end());
    return {{Field::Last}, SharedSeries(std::move(values))};
}
