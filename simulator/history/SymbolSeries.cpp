/*
 * Works out today's series for one symbol from its snapshot, as rows of doubles stored one after
 * the other, with a list of fields that names the columns. SymbolSeries picks the builder by the
 * series number and passes numbers without a builder on to the instrument's recorded series.
 * Prices and totals at a given second come from TradeAt, which needs the trades sorted by time.
 * The minute statistics are put together from columns, some of which keep their position between
 * calls, so minutes must be read in rising order.
 */
#include "simulator/history/SymbolSeries.h"

#include "simulator/history/BookSeries.h"
#include "simulator/market/Bills.h"
#include "simulator/market/PriceModel.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <functional>

namespace {

// MinuteColumn: a column of the minute statistics. `read` returns its value at the end of a minute, and is called for
// one minute after the other.
struct MinuteColumn {
    int field;
    std::function<double(int lastSecond)> read;
};

// The last trade up to that second; null: none.
const Trade* TradeAt(const QuoteSnapshot& day, int seconds)
{
    // The search finds the first trade after that second, so the one before it is the answer; of
    // several trades in the same second the last one counts. The result points into the snapshot's
    // trades and must not outlive them.
    const Trade* later = std::ranges::upper_bound(day.trades, seconds, {}, &Trade::time);
    return later == day.trades.begin() ? nullptr : later - 1;
}

int PriceAt(const QuoteSnapshot& day, int seconds)
{
    // Until the first trade the reference price stands in, so callers get a price for any second.
    const Trade* trade = TradeAt(day, seconds);
    return trade ? trade->price : day.quote.reference;
}

double TotalVolumeAt(const QuoteSnapshot& day, int seconds)
{
    const Trade* trade = TradeAt(day, seconds);
    return trade ? trade->totalVolume : 0;
}

FieldSeries VolumeByPrice(const QuoteSnapshot& today)
{
    struct Volumes {
        double all = 0, inner = 0, outer = 0;
    };
    // The order of the map puts the highest price first. A trade that is neither at the bid nor at
    // the ask counts only in `all`, so inner and outer volume may add up to less.
    std::map<int, Volumes, std::greater<>> byPrice;
    for (const Trade& trade : today.trades) {
        Volumes& volumes = byPrice[trade.price];
        volumes.all += trade.volume;
        volumes.inner += trade.side == TradeSide::AtBid ? trade.volume : 0;
        volumes.outer += trade.side == TradeSide::AtAsk ? trade.volume : 0;
    }
    std::vector<double> values;
    for (const auto& [price, volumes] : byPrice)
        values.insert(values.end(), {1.0 * price, volumes.all, volumes.inner, volumes.outer});
    return {{Field::Last, Field::Volume, Field::InnerVolume, Field::OuterVolume}, SharedSeries(std::move(values))};
}

FieldSeries OddPriceGaps(const QuoteSnapshot& today)
{
    // The gap is the board-lot price at that second less the odd-lot price. With 1000 on the board
    // and an odd trade at 995 it is 5, so a positive gap means that the odd lot was cheaper.
    std::vector<double> values;
    for (const Trade& trade : today.oddTrades)
        values.insert(values.end(), {1.0 * trade.time, 1.0 * PriceAt(today, trade.time) - trade.price});
    return {{Field::Time, Field::Basis}, SharedSeries(std::move(values))};
}

// The trades that Hong Kong marks as special, such as deals that were struck outside the order book.
FieldSeries SpecialTrades(const QuoteSnapshot& today)
{
    constexpr std::string_view CODES = "*UDMP";
    constexpr int TRADES_FOR_EACH = 40;
    constexpr int MOST_LOTS = 50;

    // The seed depends only on the date and the id, so that asking again on the same day marks the
    // same trades.
    const std::uint64_t seed = CRandom(today.quote.tradingDate, today.attr->id).Next();
    std::vector<double> values;
    for (int index = 0; IsHongKongStock(*today.attr) && index < today.trades.size(); ++index) {
        // A generator of its own for each trade keeps the choice independent of the other trades:
        // trades that arrive later do not change the rows already given out.
        CRandom random(seed, index);
        // About one trade in 40 is marked.
        if (random.Below(TRADES_FOR_EACH) != 0)
            continue;
        const Trade& trade = today.trades[index];
        const char code = CODES[random.Below(CODES.size())];
        // The codes * and U keep the volume of the real trade; the others get a made-up volume of
        // 1 to 50 lots. The code goes into the row as its character number, for example 42 for *.
        const int volume = code == '*' || code == 'U' ? trade.volume : 1 + random.Below(MOST_LOTS);
        values.insert(values.end(), {1.0 * trade.time, 1.0 * trade.price, 1.0 * volume, 1.0 * code, 1.0 * index});
    }
    return {{Field::Time, Field::Last, Field::Volume, Field::TradeCode, Field::TradeIndex},
            SharedSeries(std::move(values))};
}

// Details of bill trades: a row for each trade.
FieldSeries BillDetails(const QuoteSnapshot& today)
{
    std::vector<double> values;
    for (int index = 0; index < today.trades.size(); ++index) {
        // The details follow from the date and the position of the trade alone, so row n belongs
        // to trade n. No trade may be skipped here.
        const Bill bill = BillAt(today.quote.tradingDate, index);
        for (const int value : {bill.serial, bill.category, bill.tradeKind, bill.tenorDays, bill.remark})
            values.push_back(value);
    }
    return {{Field::BillSerial, Field::BillCategory, Field::BillTradeKind, Field::BillTenor, Field::BillRemark},
            SharedSeries(std::move(values))};
}

// SimulatedMatches returns the trial matches of a contract before its opening and its close. Those of the 15 minutes
// before the opening are made up, and lead from the reference price to the first trade. For the last five minutes
// before the close the actual trades are returned instead.
FieldSeries SimulatedMatches(const QuoteSnapshot& today)
{
    constexpr int OPENING_SECS = 900;
    constexpr int CLOSING_SECS = 300;
    constexpr int STEP_SECS = 5;
    const BaseAttr& attr = *today.attr;
    const Quote& quote = today.quote;
    // The made-up matches lead to the opening price, so there is nothing to show before the first
    // trade.
    if (today.trades.empty() || attr.exchange != Exchange::TaiwanFutures
        || !attr.extended.contains(ExtAttr::SimulationWindows))
        return {};

    std::vector<double> values;
    const auto add = [&](int time, int price, int bid, int ask, double volume) {
        values.insert(values.end(), {1.0 * time, 1.0 * price, 1.0 * bid, 1.0 * ask, volume});
    };
    // Contracts with the same read id share a seed, and so the same noise.
    const std::uint64_t seed = CRandom(quote.tradingDate, attr.readId.empty() ? attr.id : attr.readId).Next();
    // The noise grows with the opening gap but never vanishes, thanks to the four price steps.
    // With a reference of 20000, an open of 20100 and a step of 1 the swing is 30 + 4 = 34.
    const double swing = 0.3 * std::abs(quote.open - quote.reference) + 4 * attr.spreadRule->StepAt(quote.reference);
    for (int elapsed = 0; elapsed < OPENING_SECS; elapsed += STEP_SECS) {
        // The part rises from 5/900 in the first row to exactly 1 in the last, where the noise has
        // no weight left and the wanted price is the open.
        const double part = double(elapsed + STEP_SECS) / OPENING_SECS;
        const double wanted =
            std::lerp(quote.reference, quote.open, part) + (1 - part) * swing * SmoothNoise(seed, elapsed / 45.0);
        // Rounding to a valid price comes first, then the limits of the day cut off what the noise
        // has pushed too far.
        const int price = std::clamp(NearestPrice(attr, wanted), quote.limitDown, quote.limitUp);
        // The volume grows towards the opening: an average volume of 5000 gives 1 in the first
        // row, as 0.28 is rounded up, and 50 in the last.
        add(DAY_START - OPENING_SECS + elapsed, price, price, attr.spreadRule->NextAbove(price),
            std::ceil(attr.averageVolume * 0.01 * part));
    }
    // Takes the trades from five minutes before the close to the end of the list, so those at the
    // closing second are included.
    for (const Trade& trade :
         std::span(std::ranges::lower_bound(today.trades, FUTURES_CLOSE - CLOSING_SECS, {}, &Trade::time),
                   today.trades.end()))
        add(trade.time, trade.price, trade.bid, trade.ask, trade.volume);
    return {{Field::Time, Field::Last, Field::Bid, Field::Ask, Field::Volume}, SharedSeries(std::move(values))};
}

FieldSeries BrokersOf(const QuoteSnapshot& today)
{
    if (IsHongKongStock(*today.attr))
        return BrokerQueue(today);
    const bool isQuotedByBrokers =
        today.attr->type == SymbolType::EmergingStock || today.attr->type == SymbolType::BrokerQuoted;
    return isQuotedByBrokers ? BrokerQuotes(today) : FieldSeries{};
}

// Returns a column with values that the market has recorded: for each minute the last one.
MinuteColumn Recorded(const CInstrument& instrument, int series, int field)
{
    // `next` lives in the lambda and only moves forward, so that a whole day takes a single pass
    // over the rows. A call for an earlier minute would return a value that is too late.
    return {field, [rows = instrument.Series(series), field, next = 0](int lastSecond) mutable {
                while (next < rows.size() && rows.Get(next, Field::Time) <= lastSecond)
                    ++next;
                return rows.Get(next - 1, field);
            }};
}

// A column with the volume of the day's trades so far that rose (`direction` 1) or fell (-1) against the trade before.
MinuteColumn MoveVolume(const QuoteSnapshot& today, int field, int direction)
{
    // The sum carries over from minute to minute. With a reference of 100, prices of 100, 101, 101
    // and 100 and volumes of 5, 3, 2 and 4, the rise is 3 and the fall is 4; trades at an
    // unchanged price count for neither.
    return {field, [today, direction, next = 0, sum = 0.0](int lastSecond) mutable {
                for (; next < today.trades.size() && today.trades[next].time <= lastSecond; ++next) {
                    const int before = next > 0 ? today.trades[next - 1].price : today.quote.reference;
                    sum += (today.trades[next].price - before) * direction > 0 ? today.trades[next].volume : 0;
                }
                return sum;
            }};
}

MinuteColumn Basis(const QuoteSnapshot& index, const QuoteSnapshot& futures)
{
    // The two symbols may store prices in different scales, so both are converted before the
    // subtraction. The result is positive while the index is above the futures.
    return {Field::MinuteBasis, [index, futures](int lastSecond) {
                return PriceAt(index, lastSecond) / PriceScale(*index.attr)
                       - PriceAt(futures, lastSecond) / PriceScale(*futures.attr);
            }};
}

MinuteColumn TurnoverShare(const QuoteSnapshot& part, const QuoteSnapshot& listed, const QuoteSnapshot& overTheCounter)
{
    return {Field::TurnoverShare, [part, listed, overTheCounter](int lastSecond) {
                // The whole is the listed and the over-the-counter market together. With 80 and 20
                // there, a part of 30 gives 30 percent. Before any volume there is no share, and
                // the test avoids a division by zero.
                const double whole = TotalVolumeAt(listed, lastSecond) + TotalVolumeAt(overTheCounter, lastSecond);
                return whole > 0 ? 100 * TotalVolumeAt(part, lastSecond) / whole : NO_DOUBLE;
            }};
}

std::vector<MinuteColumn> MinuteColumnsOf(const CInstrumentTable& table, const CInstrument& instrument)
{
    const QuoteSnapshot today = instrument.Snapshot();
    const BaseAttr& attr = *today.attr;
    const auto snapshotOf = [&](cstr id) { return table.Find(id)->Snapshot(); };

    std::vector<MinuteColumn> columns;
    // An index has no rising or falling trades of its own members in its snapshot, so its two
    // columns come from the recorded breadth; other symbols use their own trades.
    for (const auto& [field, direction] : {std::pair{Field::AdvancingTurnover, 1}, {Field::DecliningTurnover, -1}})
        columns.push_back(IsIndex(attr) ? Recorded(instrument, TickSeries::BreadthTurnover, field)
                                        : MoveVolume(today, field, direction));
    if (attr.exchange == Exchange::TaiwanFutures) {
        for (const int field :
             {Field::BuyOrderVolume, Field::SellOrderVolume, Field::BuyMatchCount, Field::SellMatchCount})
            columns.push_back(Recorded(instrument, TickSeries::Orders, field));
    }
    if (attr.id == MARKET_INDEX_ID)
        columns.push_back(Basis(today, snapshotOf(NEAR_FUTURES_ID)));
    // The same column as for the market index, but here the symbol is the futures side and its
    // underlying the index side.
    if (attr.type == SymbolType::Futures && attr.subType != SubType::Spread && attr.subType != SubType::BlockTables)
        columns.push_back(Basis(snapshotOf(UnderlyingIdOf(attr)), today));
    if (attr.type == SymbolType::Index || attr.type == SymbolType::QuantityIndex)
        columns.push_back(TurnoverShare(today, snapshotOf(MARKET_INDEX_ID), snapshotOf(OTC_INDEX_ID)));
    return columns;
}

// The minute statistics: a row for each of the symbol's minutes.
FieldSeries MinuteStatistics(const CInstrumentTable& table, const CInstrument& instrument)
{
    const MinuteSeries minutes = instrument.Minutes(Lot::Board);
    const std::vector<MinuteColumn> columns = MinuteColumnsOf(table, instrument);
    std::vector<int> fields = {Field::Time};
    // The fields must stand in the order in which the loop below pushes the values: the time, then
    // the columns.
    std::ranges::transform(columns, std::back_inserter(fields), &MinuteColumn::field);

    std::vector<double> values;
    for (int i = 0; i < minutes.size(); ++i) {
        values.push_back(minutes[i].time);
        // A minute bears the time of its first second, so 59 more covers it whole: minute 32400
        // takes in trades up to 32459.
        for (const MinuteColumn& column : columns)
            values.push_back(column.read(minutes[i].time + 59));
    }
    return {fields, SharedSeries(std::move(values))};
}

}  // namespace

FieldSeries SymbolSeries(const CInstrumentTable& table, const CInstrument& instrument, const QuoteSnapshot& today,
                         int series)
{
    // A series that does not suit the type of the symbol comes back as a FieldSeries without
    // fields or rows.
    switch (series) {
    case TickSeries::Trades: return today.attr->type == SymbolType::BillTrades ? BillDetails(today) : FieldSeries{};
    case TickSeries::BookEntries: return today.attr->type == SymbolType::Stock ? BookEntries(today) : FieldSeries{};
    case TickSeries::BrokerQuotes: return BrokersOf(today);
    case TickSeries::SimulatedMatches: return SimulatedMatches(today);
    case TickSeries::VolumeByPrice: return VolumeByPrice(today);
    case TickSeries::OddPriceGap: return OddPriceGaps(today);
    case TickSeries::SpecialTrades: return SpecialTrades(today);
    case TickSeries::MinuteStatistics: return MinuteStatistics(table, instrument);
    default: return instrument.Series(series);
    }
}
