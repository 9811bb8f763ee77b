/*
 * Turns a bar's id into its symbol, name and values, by two tables: MARKETS lists the bars of each
 * market, and KINDS tells which fields a kind of bar reads and how. ReadBar looks up the kind,
 * finds the latest record and one from about 15 minutes before, and fills a BarReading with a main
 * and a reference row. GetShares turns a row into shares; GetSegmentEnds builds on it for drawing
 * and DescribeBar for the tip, so both show the same rounding. Nothing is cached between calls.
 */
#include "panes/breadth/BarReadings.h"

#include "modules/records/StockKey.h"
#include "panes/breadth/Plot.h"
#include "platform/resources/Resources.h"

#include <numeric>

namespace {

constexpr UINT IDS_INSIDE = 40151, IDS_OUTSIDE = 40152;  // 內 外
constexpr UINT IDS_BUYING = 40153, IDS_SELLING = 40154;  // 買 賣
constexpr UINT IDS_RISING = 40155, IDS_FALLING = 40156;  // 漲 跌
constexpr UINT IDS_TIP_WINDOW = 43127, IDS_TIP_SNAPSHOT = 43128, IDS_TIP_AVERAGES = 43133;
constexpr UINT IDS_TIP_FIVE_WINDOW = 43131, IDS_TIP_FIVE_SNAPSHOT = 43132;

constexpr int REFERENCE_MINUTES = 15;
// 100 % in hundredths of a percent, the unit of all shares here.
constexpr int WHOLE = 10000;

// How the reference row comes about. Snapshot reads the same fields at an earlier record, and
// Increments subtracts earlier running totals from the latest. OrderAverages divides the volume
// added by the orders added, and TickDirections sums the volumes of single trades by the direction
// of the price.
enum class Method { Snapshot, Increments, OrderAverages, TickDirections };

struct BarKind {
    int series;
    Method method;
    UINT leftLabelId;
    UINT rightLabelId;
    // The fields of a record that the bar's segments show, from left to right. Of five fields, the second includes the
    // values of the first, and the fourth those of the fifth.
    std::vector<int> fields;
};

using namespace Field;

// clang-format off
const BarKind KINDS[] = {
    {TickSeries::StocksAtBidAsk, Method::Snapshot, IDS_INSIDE, IDS_OUTSIDE, {StocksAtBid, StocksAtAsk}},
    {TickSeries::AmountsAtBidAsk, Method::Increments, IDS_INSIDE, IDS_OUTSIDE, {InnerVolume, OuterVolume}},
    {TickSeries::Orders, Method::Increments, IDS_SELLING, IDS_BUYING, {SellOrderVolume, BuyOrderVolume}},
    {TickSeries::Orders, Method::OrderAverages, IDS_SELLING, IDS_BUYING, {VolumePerSellOrder, VolumePerBuyOrder}},
    {TickSeries::BookTotals, Method::Snapshot, IDS_SELLING, IDS_BUYING, {BookAskVolume, BookBidVolume}},
    {TickSeries::BookTotals, Method::Snapshot, IDS_SELLING, IDS_BUYING, {BookAskAmount, BookBidAmount}},
    {TickSeries::EffectiveBookTotals, Method::Snapshot, IDS_SELLING, IDS_BUYING, {BookAskVolume, BookBidVolume}},
    {TickSeries::EffectiveBookTotals, Method::Snapshot, IDS_SELLING, IDS_BUYING, {BookAskAmount, BookBidAmount}},
    {TickSeries::WeightedBookTotals, Method::Snapshot, IDS_SELLING, IDS_BUYING, {BookAskVolume, BookBidVolume}},
    {TickSeries::WeightedBookTotals, Method::Snapshot, IDS_SELLING, IDS_BUYING, {BookAskAmount, BookBidAmount}},
    {TickSeries::Breadth, Method::Snapshot, IDS_FALLING, IDS_RISING,
     {AtLimitDown, Declining, Unchanged, Advancing, AtLimitUp}},
    {TickSeries::BreadthTurnover, Method::Increments, IDS_FALLING, IDS_RISING,
     {LimitDownTurnover, DecliningTurnover, UnchangedTurnover, AdvancingTurnover, LimitUpTurnover}},
    {TickSeries::Trades, Method::TickDirections, IDS_FALLING, IDS_RISING, {Volume, Volume}},
};
// clang-format on

struct BarMarket {
    int firstId;
    const char* symbol;
    int nameOffset;
    // Because these are positions, a new row of KINDS belongs at the end; inserted elsewhere, it
    // would shift the kinds after it.
    std::vector<int> kinds;  // the market's bars, each as a row of KINDS, counted from 1
};

// Must be sorted by firstId, since MarketOf searches it by halves. An id is firstId plus the place
// in `kinds`, and the pane's settings hold such ids, so taking an entry out of a list would give
// the later ids another meaning. The lists differ: id 3 is row 3 of KINDS, but id 203 is row 5.
const BarMarket MARKETS[] = {
    {1, "TSE.TW", 43000, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}},
    {101, "OTC.TW", 42920, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}},
    {201, "TSE23.TW", 42840, {1, 2, 5, 6, 7, 8, 9, 10, 11, 12, 13}},
    {301, "TSE28.TW", 42760, {1, 2, 5, 6, 7, 8, 11, 12, 13}},
    {401, "TW50.TW", 42680, {1, 2, 5, 6, 7, 8, 11, 12, 13}},
    {601, "XVEI.TE", 42520, {3, 4, 11, 12, 13}},
};

// Finds the first market that starts after `id` and steps back one: for 209 that is 301, then 201.
// Ids below 1 are raised to 1, as the step would otherwise leave the array. An id between two
// lists still gets a market; KindOf decides whether the bar exists.
const BarMarket& MarketOf(int id)
{
    return *(std::ranges::upper_bound(MARKETS, std::max(id, 1), {}, &BarMarket::firstId) - 1);
}

// Returns null for an id that stands for no bar. 209 is place 8 of market 201, which holds 11, so
// it gets the eleventh row of KINDS; 14 is place 13 of a list of 13 and gets null.
const BarKind* KindOf(int id)
{
    const BarMarket& market = MarketOf(id);
    const bool isKnown = id > 0 && id - market.firstId < std::ssize(market.kinds);
    return isKnown ? &KINDS[market.kinds[id - market.firstId] - 1] : nullptr;
}

// The records of one kind of bar.
struct Ticks {
    // Both references are borrowed, so a Ticks must not outlive the key it was made from.
    const CStockKey& index;
    const BarKind& kind;

    int GetTime(int tick) const { return index.GetTickField(kind.series, tick, Time); }

    // Returns the value of `field` in record `tick`. Records without a time have no values: the last record before them
    // that has a time is read instead.
    std::int64_t Get(int tick, int field) const
    {
        // Stops at record 0, which is read even if it has no time.
        while (tick > 0 && GetTime(tick) <= 0)
            --tick;
        // Negative values become 0 and fractions are dropped. GetShares counts on rows without
        // negative values.
        return static_cast<std::int64_t>(std::max(index.GetDoubleTickField(kind.series, tick, field), 0.0));
    }

    // The last record that is at least REFERENCE_MINUTES older than `latest`; without one, the first that has values.
    int FindMinutesBefore(int latest) const
    {
        // Compares minutes of the clock, not seconds: 10:15:05 and 10:00:50 are minutes 615 and
        // 600, which counts as 15.
        for (int tick = latest; tick > 0; --tick) {
            if (GetTime(tick) > 0 && GetTime(latest) / 60 - GetTime(tick) / 60 >= REFERENCE_MINUTES)
                return tick;
        }
        // Only a snapshot has to skip empty records at the start, as it shows the record itself.
        // The other methods measure from a starting point, for which zeros will do.
        int first = 0;
        while (kind.method == Method::Snapshot && first < latest && GetRow(first) == BarRow{})
            ++first;
        return first;
    }

    // The places after the kind's last field stay 0. A row has five places, so a kind can't have
    // more fields than that.
    BarRow GetRow(int tick) const
    {
        BarRow row{};
        std::ranges::transform(kind.fields, row.begin(), [&](int field) { return Get(tick, field); });
        return row;
    }

    // The fields are running totals of the day: 5000 now and 4200 then make 800. A total that went
    // down counts as 0.
    BarRow GetIncrements(int from, int to) const
    {
        BarRow row = GetRow(to);
        // If there is only one record, `from` and `to` are the same and the difference would be
        // nothing, so its totals are returned whole.
        if (to > 0)
            std::ranges::transform(row, GetRow(from), row.begin(),
                                   [](std::int64_t now, std::int64_t then) { return now > then ? now - then : 0; });
        return row;
    }

    // The average size of the orders that came between `from` and `to`. If none came, the average of the whole day.
    BarRow GetOrderAverages(int from, int to) const
    {
        BarRow row = GetRow(to);
        for (int side = 0; const auto& [volume, count] :
                           {std::pair{SellOrderVolume, SellOrderCount}, std::pair{BuyOrderVolume, BuyOrderCount}}) {
            // The factor 100 gives hundredths, which DescribeBar divides out again: 300 more in
            // volume from 120 more orders is 250, or 2.5 for each order. The sides run sell, then
            // buy, as in the kind's fields.
            if (const std::int64_t orders = Get(to, count) - Get(from, count); orders > 0)
                row[side] = std::max<std::int64_t>((Get(to, volume) - Get(from, volume)) * 100 / orders, 0);
            ++side;
        }
        return row;
    }

    // Place 0 gets the volume of trades below the price before them, place 1 that of trades above
    // it. Trades at an unchanged price are left out: prices 100, 101, 101, 100 with volumes 5, 3,
    // 2, 4 give 4 and 3.
    BarRow SumTickDirectionVolume(int from, int to) const
    {
        BarRow row{};
        const SharedSeries<Trade>& trades = index.GetTrades();
        // Record 0 has no trade before it to compare with, so the sum starts at 1 at the earliest.
        for (int tick = std::max(from, 1); tick <= to; ++tick) {
            if (trades[tick].price != trades[tick - 1].price)
                row[trades[tick].price > trades[tick - 1].price] += std::max(trades[tick].volume, 0);
        }
        return row;
    }
};

// Makes the five values disjoint: 40 falling with 5 of them limit-down become 35 and 5. GetShares
// and the tips add the parts together again, so this must be done exactly once for each row.
void TakeLimitsOut(BarRow& row)
{
    row[1] = std::max<std::int64_t>(row[1] - row[0], 0);
    row[3] = std::max<std::int64_t>(row[3] - row[4], 0);
}

CString ShareText(int share)
{
    return fmt::format("{:.2f}", share / 100.0);
}

// The order of the arguments is fixed by the text patterns in the resources. A `divisor` of type
// double prints hundredths with their fraction, while the integer 1 leaves whole numbers whole.
template <class Number>
CString DescribeSides(UINT patternId, cstr name, const BarReading& reading, const BarRow& a, const BarRow& b,
                      Number divisor)
{
    const CString left = LoadString(reading.leftLabelId), right = LoadString(reading.rightLabelId);
    const std::array<int, 5> ofA = GetShares(a, 2), ofB = GetShares(b, 2);
    return Format(LoadString(patternId), name, reading.time, left, a[0] / divisor, right, a[1] / divisor,
                  ShareText(ofA[0]), ShareText(ofA[1]), left, b[0] / divisor, right, b[1] / divisor, ShareText(ofB[0]),
                  ShareText(ofB[1]));
}

// Undoes TakeLimitsOut for the reader: the falling and rising counts include the stocks at their
// limit, as do their shares. Each row gives ten arguments, five counts and then five shares, and
// they must keep this order for the pattern.
CString DescribeBreadth(UINT patternId, cstr name, cstr time, const BarRow& a, const BarRow& b)
{
    const auto argumentsOf = [](const BarRow& row) {
        const std::array<int, 5> shares = GetShares(row, 5);
        return std::tuple(row[0], row[0] + row[1], row[2], row[3] + row[4], row[4], ShareText(shares[0]),
                          ShareText(shares[1]), ShareText(shares[2]), ShareText(shares[3]), ShareText(shares[4]));
    };
    return std::apply([&](const auto&... values) { return Format(LoadString(patternId), name, time, values...); },
                      std::tuple_cat(argumentsOf(a), argumentsOf(b)));
}

}  // namespace

std::vector<int> GetAllBarIDs()
{
    std::vector<int> ids;
    for (const BarMarket& market : MARKETS) {
        for (int place = 0; place < std::ssize(market.kinds); ++place)
            ids.push_back(market.firstId + place);
    }
    return ids;
}

CString GetBarSymbol(int id)
{
    return MarketOf(id).symbol;
}

// For example, 209 gives 42840 + 209 = 43049. An id of 0 gets no offset.
UINT GetBarNameID(int id)
{
    return static_cast<UINT>(id) + (id > 0 ? MarketOf(id).nameOffset : 0);
}

int GetBarTickKind(int id)
{
    return KindOf(id) ? KindOf(id)->series : -1;
}

BarReading ReadBar(int id, const CStockKey* index)
{
    const BarKind& kind = *KindOf(id);
    BarReading reading{.segmentCount = static_cast<int>(kind.fields.size()),
                       .pairing = kind.method == Method::Snapshot ? BarReading::Pairing::Snapshot
                                                                  : BarReading::Pairing::Window,
                       .isInHundredths = kind.method == Method::OrderAverages,
                       .leftLabelId = kind.leftLabelId,
                       .rightLabelId = kind.rightLabelId};
    // The current index is one past the latest record. Without an index or records the reading
    // returns with its labels and segment count set, so the bar can still be drawn, only empty.
    const int latest = index ? index->GetTickCurrentIndex(kind.series) - 1 : -1;
    if (latest < 0)
        return reading;

    const Ticks ticks{*index, kind};
    const int earlier = ticks.FindMinutesBefore(latest);
    reading.time = FormatClock(std::max(ticks.GetTime(latest), 0));
    // The whole day's row for the running totals, the present state for a snapshot. TickDirections
    // replaces it below, since both its fields name the same volume.
    reading.main = ticks.GetRow(latest);
    switch (kind.method) {
    case Method::Snapshot: reading.reference = ticks.GetRow(earlier); break;
    case Method::Increments: reading.reference = ticks.GetIncrements(earlier, latest); break;
    case Method::OrderAverages: reading.reference = ticks.GetOrderAverages(earlier, latest); break;
    case Method::TickDirections:
        reading.main = ticks.SumTickDirectionVolume(0, latest);
        reading.reference = ticks.SumTickDirectionVolume(earlier, latest);
        break;
    }
    // Comes after the subtraction, because the records hold falling and rising values with the
    // limits included.
    if (reading.segmentCount == 5) {
        TakeLimitsOut(reading.main);
        TakeLimitsOut(reading.reference);
    }
    return reading;
}

std::array<int, 5> GetShares(const BarRow& row, int segmentCount)
{
    // The five values are disjoint by now, so their plain sum is the whole.
    const std::int64_t sum = std::reduce(row.begin(), row.end());
    if (sum <= 0)
        return {};
    if (segmentCount == 2) {
        // The right side takes what is left after rounding down, so the two always make 10000: {1,
        // 2} gives 3333 and 6667.
        const int left = static_cast<int>(row[0] * WHOLE / sum);
        return {left, WHOLE - left};
    }

    // Rounded shares may not add up to 100 %. The one that was closest to being rounded the other way takes the
    // difference.
    std::array<int, 5> shares{};
    std::array<int, 5> doubt{};
    for (int k = 0; const std::int64_t part : {row[0], row[0] + row[1], row[2], row[3] + row[4], row[4]}) {
        // One digit finer than the result. A last digit near 5 was nearly rounded the other way,
        // so a small `doubt` marks the share that a correction distorts least.
        const int fine = static_cast<int>(part * WHOLE * 10 / sum);
        doubt[k] = std::abs(5 - fine % 10);
        shares[k++] = (fine + 5) / 10;
    }
    // Only the inner three are compared and summed, as the outer two are parts of their
    // neighbours. Three equal parts give 3333 each, and the first of them becomes 3334.
    shares[std::min_element(&doubt[1], &doubt[4]) - &doubt[0]] += WHOLE - shares[1] - shares[2] - shares[3];
    return shares;
}

std::array<int, 5> GetSegmentEnds(const BarRow& row, int segmentCount)
{
    const std::array<int, 5> shares = GetShares(row, segmentCount);
    if (segmentCount == 2)
        return {shares[0], shares[0] + shares[1]};
    const int all = shares[1] + shares[2] + shares[3];
    // Turns the nested shares into ends that follow each other. Limit-up lies inside the rising
    // share, so the fourth segment ends where limit-up begins. {1, 1, 1, 0, 1} has the shares
    // 2500, 5000, 2500, 2500, 2500 and so the ends 2500, 5000, 7500, 7500, 10000.
    return {shares[0], shares[1], shares[1] + shares[2], all - shares[4], all};
}

// Names the upper band of the drawn bar first, then the lower one: for a snapshot now and then
// earlier, otherwise the last minutes and then the whole day.
CString DescribeBar(cstr name, const BarReading& reading)
{
    const bool isSnapshot = reading.pairing == BarReading::Pairing::Snapshot;
    const BarRow& first = isSnapshot ? reading.main : reading.reference;
    const BarRow& second = isSnapshot ? reading.reference : reading.main;
    if (reading.segmentCount == 5)
        return DescribeBreadth(isSnapshot ? IDS_TIP_FIVE_SNAPSHOT : IDS_TIP_FIVE_WINDOW, name, reading.time, first,
                               second);
    if (reading.isInHundredths)
        return DescribeSides(IDS_TIP_AVERAGES, name, reading, first, second, 100.0);
    return DescribeSides(isSnapshot ? IDS_TIP_SNAPSHOT : IDS_TIP_WINDOW, name, reading, first, second, 1);
}
