/*
 * Turns today's entries of a tick series into one record for each of today's bars.
 * FindMinuteSource picks the series and its fields, and GetNewTAMinTickData walks the bars and
 * asks a CMinuteReader for the entries of each. A bar's entries are a half-open range that ends
 * where the next bar's begins, so that no entry counts twice. The reader either sums the trades of
 * the range by side or takes the fields of its last entry, less the totals before the range.
 */
#include "charts/kline/bars/MinuteRecords.h"

#include "modules/records/StockKey.h"
#include "modules/records/TradeSessions.h"
#include "platform/core/Calendar.h"
#include "protocol/feed/SymbolTypes.h"

namespace {

constexpr double HUNDREDTHS = 100;

// Side has to be the second field, since IsBySide recognizes this source by it.
const MinuteRecordSource tradesBySide{DataType::InnerOuterVolume, TickSeries::Trades, {Field::Volume, Field::Side}};
// The order of the fields is the order of the values in KBar::Extra.
const MinuteRecordSource sources[] = {
    {DataType::InnerOuterVolume, TickSeries::StocksAtBidAsk, {Field::InnerVolume, Field::OuterVolume}, true},
    {DataType::Orders, TickSeries::Orders, {Field::BuyOrderVolume, Field::SellOrderVolume, Field::TradedVolume}, true},
    {DataType::AverageOrders,
     TickSeries::Orders,
     {Field::VolumePerBuyOrder, Field::VolumePerSellOrder},
     false,
     HUNDREDTHS},
    {DataType::AverageTrade, TickSeries::Orders, {Field::VolumePerTrade}, false, HUNDREDTHS},
    {DataType::Breadth, TickSeries::Breadth, {Field::Advancing, Field::Declining}},
    {DataType::LimitBreadth, TickSeries::Breadth, {Field::AtLimitUp, Field::AtLimitDown}},
    {DataType::UpDownVolume, TickSeries::BreadthTurnover, {Field::AdvancingTurnover, Field::DecliningTurnover}, true},
    {DataType::Basis, TickSeries::MinuteStatistics, {Field::MinuteBasis}},
};

using Values = decltype(KBar::Extra);

bool IsBySide(const MinuteRecordSource& source)
{
    return source.fields.size() == 2 && source.fields[1] == Field::Side;
}

// Reads the entries of a tick series, and finds those of a bar by bisection.
class CMinuteReader {
public:
    // The count is read once, so all bars of a pass see the same entries. The symbol and the
    // source are kept as references and must outlive the reader.
    CMinuteReader(const CStockKey& symbol, const MinuteRecordSource& source)
        : m_symbol(symbol)
        , m_source(source)
        , m_sessions(GetTradeSessions(&symbol))
        , m_count(symbol.GetTickCurrentIndex(source.series))
    {
    }

    int GetCount() const { return m_count; }

    // The first entry that is not before a bar's start.
    int FindFrom(const KBar& bar) const
    {
        const int start = ToTradingSeconds(Hms(bar.Time), m_sessions);
        const auto entries = std::views::iota(0, m_count);
        // Bisection needs entries in order of trading time. An entry at the very start belongs to
        // the bar: with entries at 9:00:10, 9:04:50 and 9:05:00, a bar from 9:05:00 begins at
        // entry 2. If all are earlier, the result is m_count.
        return static_cast<int>(std::ranges::partition_point(entries,
                                                             [&](int entry) {
                                                                 const int time = m_symbol.GetTickField(
                                                                     m_source.series, entry, Field::Time);
                                                                 return ToTradingSeconds(time, m_sessions) < start;
                                                             })
                                - entries.begin());
    }

    std::optional<Values> Read(int first, int end) const
    {
        if (first >= end)
            return std::nullopt;
        return IsBySide(m_source) ? SumSides(first, end) : ReadLast(first, end);
    }

private:
    Values SumSides(int first, int end) const
    {
        Values values{0, 0};
        for (int entry = first; entry < end; ++entry) {
            const Trade& trade = m_symbol.GetTrades()[entry];
            // The comparison serves as the index: 1 for a trade at the ask, 0 for the other side.
            // Trades of 3 at the ask, 2 at the other side and 4 at neither give {2, 3}.
            if (trade.side != TradeSide::Neither)
                values[trade.side == TradeSide::AtAsk] += trade.volume;
        }
        return values;
    }

    std::optional<Values> ReadLast(int first, int end) const
    {
        Values values{};
        for (std::size_t at = 0; at < m_source.fields.size(); ++at) {
            const double now = m_symbol.GetDoubleTickField(m_source.series, end - 1, m_source.fields[at]);
            // Totals of 100, 140 and 190 with first = 1 and end = 3 give 190 - 100 = 90. From
            // entry 0 on there is nothing to subtract.
            const double before = m_source.countsTotals && first > 0
                                      ? m_symbol.GetDoubleTickField(m_source.series, first - 1, m_source.fields[at])
                                      : 0;
            // One missing field drops the whole record, whereas a missing earlier total counts as
            // 0.
            if (now == NO_DOUBLE)
                return std::nullopt;
            values[at] = (now - (before == NO_DOUBLE ? 0 : before)) / m_source.divisor;
        }
        return values;
    }

    const CStockKey& m_symbol;
    const MinuteRecordSource& m_source;
    TradeSessions m_sessions;
    int m_count;
};

}  // namespace

std::optional<MinuteRecordSource> FindMinuteSource(int dataType, int symbolType)
{
    // This test must come before the search, because the table has a row for the same data type,
    // meant for stock indexes.
    if (dataType == DataType::InnerOuterVolume && !IsStockIndexType(symbolType))
        return tradesBySide;
    const auto found = std::ranges::find(sources, dataType, &MinuteRecordSource::dataType);
    return found == std::end(sources) ? std::nullopt : std::optional(*found);
}

void GetNewTAMinTickData(const CStockKey& symbol, const MinuteRecordSource& source, const TABars& bars, int from,
                         TABars& records)
{
    records.resize(bars.size());
    const CMinuteReader reader(symbol, source);
    // Also answers for the place after the last bar, so the loop can ask about place + 1 without a
    // check of its own.
    const auto isToday = [&](std::size_t place) {
        return place < bars.size() && bars[place].Date != 0 && bars[place].Date == symbol.GetTradingDate();
    };
    int first = -1;
    for (std::size_t place = from; place < bars.size(); ++place) {
        // Cleared first, so that a bar of another day or one without entries ends up blank, with
        // Date 0, and keeps no old values.
        records[place] = {};
        if (!isToday(place))
            continue;
        // Records from before the first bar count as part of the first bar.
        if (first < 0)
            first = place > 0 && isToday(place - 1) ? reader.FindFrom(bars[place]) : 0;
        const int end = isToday(place + 1) ? reader.FindFrom(bars[place + 1]) : reader.GetCount();
        if (const auto values = reader.Read(first, end))
            records[place] = {.Date = bars[place].Date, .Time = bars[place].Time, .Extra = *values};
        // The next bar starts where this one ended; max keeps it from going back.
        first = std::max(first, end);
    }
}
