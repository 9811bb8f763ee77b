/*
 * Reads values out of quotes, books and field rows, and builds minute bars from a day's trades.
 * The builder remembers how many trades it has read, so each update must pass the same day's
 * series, grown only at its end. A trade of another minute closes the current bar and opens the
 * next.
 */
#include "protocol/feed/Quote.h"

#include <cmath>

namespace {

int MinuteOf(const Trade& trade)
{
    return trade.time - trade.time % 60;
}

}  // namespace

int FindBestPrice(const BookSide& levels)
{
    const auto best = std::ranges::find_if(
        levels, [](int price) { return price != NO_VALUE && price != MARKET_PRICE; }, &BookLevel::price);
    return best != levels.end() ? best->price : NO_VALUE;
}

double FieldSeries::Get(int index, int field) const
{
    const auto column = std::ranges::find(fields, field);
    if (index < 0 || index >= size() || column == fields.end())
        return NO_DOUBLE;
    // Rows lie end to end: with two fields, row 1 and column 1 give position 1 * 2 + 1 = 3.
    return values[static_cast<int>(index * std::ssize(fields) + (column - fields.begin()))];
}

double QuoteSnapshot::FurtherField(int field) const
{
    for (const FieldValues* values : {further.get(), attr ? &attr->numbers : nullptr}) {
        if (values && values->contains(field))
            return values->at(field);
    }
    return NO_DOUBLE;
}

MinuteSeries CMinuteBuilder::Update(const SharedSeries<Trade>& trades)
{
    for (; m_tradesRead < trades.size(); ++m_tradesRead) {
        const Trade& trade = trades[m_tradesRead];
        if (!m_current || m_current->time != MinuteOf(trade))
            StartMinute(trade);
        Add(trade);
    }
    return {m_finished.Share(), m_current};
}

void CMinuteBuilder::StartMinute(const Trade& trade)
{
    if (m_current)
        m_finished.Append(*m_current);
    // Copying the previous minute carries the day's running totals on, such as innerVolume and
    // tradesAtBid. Only the minute's own values are reset here; Add sets the close.
    Minute minute = m_current.value_or(Minute{});
    minute.time = MinuteOf(trade);
    minute.open = minute.high = minute.low = trade.price;
    minute.volume = 0;
    m_current = minute;
}

void CMinuteBuilder::Add(const Trade& trade)
{
    Minute& minute = *m_current;
    minute.high = std::max(minute.high, trade.price);
    minute.low = std::min(minute.low, trade.price);
    minute.close = trade.price;
    minute.volume += trade.volume;
    minute.totalVolume = trade.totalVolume;
    // Multiplying as double avoids int overflow: a price of 100,000 times 50,000 lots is
    // 5,000,000,000.
    m_priceTimesVolume += static_cast<double>(trade.price) * trade.volume;
    minute.average =
        trade.totalVolume > 0 ? static_cast<int>(std::lround(m_priceTimesVolume / trade.totalVolume)) : trade.price;
    // Trades at neither side count in the volume but in neither of these totals.
    if (trade.side == TradeSide::AtBid) {
        minute.innerVolume += trade.volume;
        ++minute.tradesAtBid;
    } else if (trade.side == TradeSide::AtAsk) {
        minute.outerVolume += trade.volume;
        ++minute.tradesAtAsk;
    }
}
