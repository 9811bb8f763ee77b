/*
 * Winds a day back to an earlier second: the trades are cut off there, and the quote is rebuilt by
 * replaying those that are left. Board lots and odd lots go through the same steps separately. A
 * marked copy of the attributes tells that the data is late.
 */
#include "simulator/history/LateDay.h"

#include "simulator/market/OrderBook.h"
#include "simulator/market/QuoteRules.h"
#include "simulator/market/TradingHours.h"

namespace {

constexpr int DELAYED = 1;  // value of Field::Entitlement: without a right to the exchange, users get its data late

SharedSeries<Trade> TradesUntil(const SharedSeries<Trade>& trades, int seconds)
{
    // upper_bound keeps the trades stamped exactly `seconds`.
    return trades.First(static_cast<int>(std::ranges::upper_bound(trades, seconds, {}, &Trade::time) - trades.begin()));
}

Quote QuoteAfter(const SharedSeries<Trade>& trades, const Quote& now, const BaseAttr& attr, Lot lot, int seconds)
{
    // High, low and totals start empty, because the replay below fills them. A halted symbol stays
    // halted, whatever the schedule says.
    Quote quote{.tradingDate = now.tradingDate,
                .state = now.state == TradingState::Halted ? now.state : ScheduledState(attr, seconds),
                .reference = now.reference,
                .limitUp = now.limitUp,
                .limitDown = now.limitDown,
                .previousVolume = now.previousVolume,
                .openInterest = now.openInterest};
    for (const Trade& trade : trades)
        ApplyTrade(quote, trade, attr, lot);
    if (HasBook(attr) && !trades.empty()) {
        // Seeded by the number of trades and the ID, so the book stays the same until the next
        // trade.
        CRandom random(trades.size(), attr.id);
        MoveBook(quote, {trades.back().bid, trades.back().ask}, attr, lot, random);
    }
    return quote;
}

}  // namespace

QuoteSnapshot DayUntil(const QuoteSnapshot& day, int seconds)
{
    QuoteSnapshot late = day;
    late.trades = TradesUntil(day.trades, seconds);
    late.quote = QuoteAfter(late.trades, day.quote, *day.attr, Lot::Board, seconds);
    late.oddTrades = TradesUntil(day.oddTrades, seconds);
    if (day.oddQuote)
        late.oddQuote = QuoteAfter(late.oddTrades, *day.oddQuote, *day.attr, Lot::Odd, seconds);
    return late;
}

SharedAttr MarkedLate(const SharedAttr& attr)
{
    // A copy, so that the marks don't reach others who hold the original.
    const auto late = std::make_shared<BaseAttr>(*attr);
    late->numbers[Field::Entitlement] = DELAYED;
    late->numbers[Field::DelayMinutes] = LATE_MINUTES;
    return late;
}
