// CStockKey: reads today's tick series by field number, and makes minute bars from them.
#include "modules/records/StockKey.h"

#include "modules/quotes/Directory.h"
#include "modules/records/TradeSessions.h"

#include <utility>

namespace {

bool IsTradeSeries(int series)
{
    return series == TickSeries::Trades || series == TickSeries::OddTrades;
}

bool IsMinuteSeries(int series)
{
    return series == TickSeries::Minutes || series == TickSeries::ChartMinutes || series == TickSeries::MinuteStatistics
           || series == TickSeries::OddMinutes;
}

Lot LotOf(int series)
{
    return series == TickSeries::OddTrades || series == TickSeries::OddMinutes ? Lot::Odd : Lot::Board;
}

int FieldOf(const Trade& trade, int field)
{
    switch (field) {
    case Field::Time: return trade.time;
    case Field::Last: return trade.price;
    case Field::Bid: return trade.bid;
    case Field::Ask: return trade.ask;
    case Field::Volume: return trade.volume;
    case Field::TotalVolume: return trade.totalVolume;
    case Field::Side: return trade.side;
    default: return NO_VALUE;
    }
}

int FieldOf(const Minute& minute, int field)
{
    switch (field) {
    case Field::Time: return minute.time;
    case Field::MinuteOpen: return minute.open;
    case Field::MinuteHigh: return minute.high;
    case Field::MinuteLow: return minute.low;
    case Field::MinuteClose:
    case Field::Last: return minute.close;
    case Field::MinuteVolume:
    case Field::Volume: return minute.volume;
    case Field::MinuteTotalVolume:
    case Field::TotalVolume: return minute.totalVolume;
    case Field::Average: return minute.average;
    case Field::InnerVolume: return minute.innerVolume;
    case Field::OuterVolume: return minute.outerVolume;
    case Field::TradesAtBid: return minute.tradesAtBid;
    case Field::TradesAtAsk: return minute.tradesAtAsk;
    default: return NO_VALUE;
    }
}

// The closing price of the last minute that started at `time` or before.
int CloseAt(const MinuteSeries& minutes, int time)
{
    if (minutes.current && minutes.current->time <= time)
        return minutes.current->close;
    // Finds the first finished minute that starts after `time` and steps back one. With minutes at
    // 32400 and 32460, a time of 32430 gives the close of 32400; a time before the first minute
    // gives NO_VALUE. `finished` must be sorted by time.
    const Minute* later = std::ranges::upper_bound(minutes.finished, time, {}, &Minute::time);
    return later == minutes.finished.begin() ? NO_VALUE : std::prev(later)->close;
}

// Merges a part into the last bar if both have the same minute, else starts a new bar. Only the
// last bar is compared, so parts must come in time order. Prices 100, 102 and 99 in one minute
// give open 100, high 102, low 99 and close 99.
void Fold(std::vector<VELMinTick>& bars, const VELMinTick& part)
{
    if (bars.empty() || bars.back().seconds != part.seconds)
        return bars.push_back(part);
    VELMinTick& bar = bars.back();
    bar.high = std::max(bar.high, part.high);
    bar.low = std::min(bar.low, part.low);
    bar.close = part.close;
    bar.volume += part.volume;
}

}  // namespace

const SharedSeries<Trade>& CStockKey::GetTrades(Lot lot) const
{
    return lot == Lot::Odd ? m_day.snapshot.oddTrades : m_day.snapshot.trades;
}

const MinuteSeries& CStockKey::GetMinutes(Lot lot) const
{
    return lot == Lot::Odd ? m_day.oddMinutes : m_day.minutes;
}

int CStockKey::GetTickCurrentIndex(int series) const
{
    if (IsTradeSeries(series))
        return GetTrades(LotOf(series)).size();
    if (IsMinuteSeries(series))
        return GetMinutes(LotOf(series)).size();
    // Series other than trades and minutes are in the map only once they have been read; until
    // then their count is 0, which also makes GetDoubleTickField refuse each index.
    const auto found = m_day.fieldSeries.find(series);
    return found == m_day.fieldSeries.end() ? 0 : found->second.size();
}

// Looks for the field in three places: in the record itself, in the field series, and last among
// the values calculated from other fields of the same record.
double CStockKey::GetDoubleTickField(int series, int index, int field) const
{
    if (index < 0 || index >= GetTickCurrentIndex(series))
        return NO_DOUBLE;

    const int own = IsTradeSeries(series)    ? FieldOf(GetTrades(LotOf(series))[index], field)
                    : IsMinuteSeries(series) ? FieldOf(GetMinutes(LotOf(series))[index], field)
                                             : NO_VALUE;
    if (own != NO_VALUE)
        return own;
    if (const auto found = m_day.fieldSeries.find(series); found != m_day.fieldSeries.end()) {
        if (const double value = found->second.Get(index, field); value != NO_DOUBLE)
            return value;
    }

    // Calls back into this method for the same record. This ends because the chain leads to stored
    // fields: ChangePercent needs Change, which needs Last.
    const auto other = [&](int otherField) { return GetTickField(series, index, otherField); };
    switch (field) {
    case Field::TickDate: return GetTradingDate();
    case Field::Change: return CalcPriceDiff(other(Field::Last), GetQuote().reference);
    case Field::ChangePercent: return CalcPriceRatio(other(Field::Change), GetQuote().reference);
    // Compares the board lot's close at this record's time with the record's own price. The board
    // minutes must have been read too, or CloseAt has no price to give.
    case Field::MinuteOddPriceGap: return CalcPriceDiff(CloseAt(m_day.minutes, other(Field::Time)), other(Field::Last));
    case Field::VolumePerBuyOrder: return CalcVolumeAverage(other(Field::BuyOrderVolume), other(Field::BuyOrderCount));
    case Field::VolumePerSellOrder:
        return CalcVolumeAverage(other(Field::SellOrderVolume), other(Field::SellOrderCount));
    case Field::VolumePerTrade: return CalcVolumeAverage(other(Field::TradedVolume), other(Field::TradeCount));
    default: return NO_DOUBLE;
    }
}

int CStockKey::GetTickField(int series, int index, int field) const
{
    return ToFieldValue(GetDoubleTickField(series, index, field));
}

int CStockKey::GetTickFieldString(int series, int index, int field, CString& text, TextOption option) const
{
    const double value = GetDoubleTickField(series, index, field);
    // The value is a symbol's number here and is turned into its ID for the reader; the caller
    // still gets the number as the return value.
    if ((field == Field::RankedSymbol || field == Field::ID) && value != NO_DOUBLE)
        text = CStockAttr(NyDGetBaseAttr(ToFieldValue(value))).GetID();
    else if (series == TickSeries::OddPriceGap && field == Field::Basis)
        text = FormatField(Field::OddPriceGap, value, option);
    else
        text = FormatField(field, value, option);
    return ToFieldValue(value);
}

std::vector<VELMinTick> CStockKey::GetNewMinTickData(int series) const
{
    std::vector<VELMinTick> bars;
    for (int index = 0, count = GetTickCurrentIndex(series); index < count; ++index) {
        const int time = GetTickField(series, index, Field::Time);
        const int price = GetTickField(series, index, Field::Last);
        // Keeps a negative volume from lowering the bar's sum.
        const int volume = std::max(GetTickField(series, index, Field::Volume), 0);
        // Cuts the time to its minute, for example 32475 to 32460. A record gives its one price as
        // open, high, low and close, and Fold widens the bar from there.
        if (time != NO_VALUE && price != NO_VALUE)
            Fold(bars, {GetTradingDate(), time - time % 60, price, price, price, price, volume});
    }
    return bars;
}

std::vector<std::pair<int, int>> CStockKey::GetTimeSections() const
{
    const TradeSessions sessions = GetTradeSessions(this);
    const SharedSeries<Trade>& trades = GetTrades();
    // The search below needs a key that never falls from one trade to the next. Time of day does
    // so at midnight, so trades and session starts are both converted to trading seconds.
    const auto rising = [&](const Trade& trade) { return ToTradingSeconds(trade.time, sessions); };
    // Gives the index behind a session's last trade, which is that of the first trade at or after
    // the next session's start. The last session takes all trades that are left.
    const auto firstAfter = [&](std::size_t session) {
        if (session + 1 >= sessions.size())
            return trades.size();
        const int nextStart = ToTradingSeconds(static_cast<int>(sessions[session + 1].start), sessions);
        return static_cast<int>(std::ranges::lower_bound(trades, nextStart, {}, rising) - trades.begin());
    };

    std::vector<std::pair<int, int>> sections;
    // Ends with the last session at the latest, as firstAfter then gives trades.size(). With 10
    // trades and a second session from index 4 the sections are (0, 3) and (4, 9); a session
    // without trades has end == first and is skipped.
    for (int session = 0, first = 0; first < trades.size(); ++session) {
        if (const int end = firstAfter(session); end > first)
            sections.emplace_back(std::exchange(first, end), end - 1);
    }
    return sections;
}
