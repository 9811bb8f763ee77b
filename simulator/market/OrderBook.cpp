#include "simulator/market/OrderBook.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int QUEUE_AT_LIMIT = 15;  // how many times the usual volume waits at a price limit
constexpr int ODD_LOT_DEPTH = 1500;

bool IsInsideLimits(int price, const Quote& quote)
{
    return quote.limitUp == NO_VALUE || (quote.limitDown <= price && price <= quote.limitUp);
}

// The usual volume at a price. The larger the price steps, the more orders gather at each price.
double UsualDepth(const Quote& quote, const BaseAttr& attr)
{
    const double stepShare = attr.spreadRule->StepAt(quote.reference) / std::max(1.0, std::abs(1.0 * quote.reference));
    return 3 + attr.averageVolume * std::min(6 * stepShare, 0.02);
}

template <class NextPrice>
void LaySide(BookSide& side, int best, const Quote& quote, double depth, CRandom& random, NextPrice nextPrice)
{
    if (side[0].price == best)
        return;
    const BookSide before = std::exchange(side, {});
    int price = best;
    for (BookLevel& level : side) {
        if (price == NO_VALUE || !IsInsideLimits(price, quote))
            break;
        const auto kept = std::ranges::find(before, price, &BookLevel::price);
        level = {price, kept != before.end() ? kept->volume : 1 + static_cast<int>(depth * random.Skewed(0.6))};
        price = nextPrice(price);
    }
}

}  // namespace

Touch TouchAround(double fairPrice, const Quote& quote, const SpreadRule& rule)
{
    if (quote.limitUp != NO_VALUE && fairPrice >= quote.limitUp)
        return {.bid = quote.limitUp};
    if (quote.limitDown != NO_VALUE && fairPrice < quote.limitDown)
        return {.ask = quote.limitDown};
    const int bid = rule.RoundDown(static_cast<int>(std::floor(fairPrice)));
    return {bid, rule.NextAbove(bid)};
}

void MoveBook(Quote& quote, Touch touch, const BaseAttr& attr, Lot lot, CRandom& random)
{
    const SpreadRule& rule = *attr.spreadRule;
    const double depth = lot == Lot::Odd ? ODD_LOT_DEPTH : UsualDepth(quote, attr);
    const bool locksUp = touch.ask == NO_VALUE && quote.bids[0].price != touch.bid;
    const bool locksDown = touch.bid == NO_VALUE && quote.asks[0].price != touch.ask;
    LaySide(quote.bids, touch.bid, quote, depth, random, [&](int price) { return rule.NextBelow(price); });
    LaySide(quote.asks, touch.ask, quote, depth, random, [&](int price) { return rule.NextAbove(price); });
    if (locksUp)
        quote.bids[0].volume *= QUEUE_AT_LIMIT;
    if (locksDown)
        quote.asks[0].volume *= QUEUE_AT_LIMIT;
}

void StirBook(Quote& quote, CRandom& random)
{
    BookSide& side = random.Chance(0.5) ? quote.bids : quote.asks;
    BookLevel& level = side[std::min(random.Below(5), random.Below(5))];
    if (level.price != NO_VALUE)
        level.volume = std::max(1, level.volume + static_cast<int>(random.Normal() * (2 + std::sqrt(level.volume))));
}

void TakeFromBook(Quote& quote, const Trade& trade, CRandom& random)
{
    BookSide& side = trade.side == TradeSide::AtBid ? quote.bids : quote.asks;
    if (side[0].price != trade.price)
        return;
    side[0].volume -= trade.volume;
    if (side[0].volume <= 0)
        side[0].volume = 1 + static_cast<int>(std::max(side[1].volume, 1) * random.Uniform());
}
