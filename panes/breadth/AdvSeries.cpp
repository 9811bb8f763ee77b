/*
 * Turns the tick series of a symbol into curves of time and value, and finds the value ranges in
 * which to draw them. A table says which series and fields each indicator reads, and ReadPoint
 * converts one tick accordingly. CAdvDay extends its curves by the ticks that are new since its
 * last update. CAdvDetail is updated after it: it starts from the day's points of the current
 * minute and adds the newest detail tick. The Fit functions then derive scales from the finished
 * curves.
 */
#include "panes/breadth/AdvSeries.h"

#include "modules/records/StockKey.h"

#include <cmath>

namespace {

using Style = AdvIndicator::Style;

constexpr UINT IDS_INDICATOR_BASE = 44004;
constexpr UINT IDS_BY_COUNT = 40550, IDS_BY_TURNOVER = 40551;  // 家數比 金額比
constexpr UINT IDS_BY_LOTS = 40552, IDS_BY_AMOUNT = 40553;     // 張數比 金額比

constexpr double UNITS_PER_HUNDRED_MILLION = 10000;
constexpr int LONGEST_GAP_SECS = 30;

std::vector<AdvSource> BookRatios(int daySeries, int detailSeries)
{
    return {{daySeries, detailSeries, Field::BookBidVolume, Field::BookAskVolume, IDS_BY_LOTS},
            {daySeries, detailSeries, Field::BookBidAmount, Field::BookAskAmount, IDS_BY_AMOUNT}};
}

using namespace TickSeries;

// Must stay above INDICATORS, which reads it while it is built: objects in one source file are
// initialized in the order of their definitions. Both entries are day series; the 0 stands where a
// detail series would be, as this style has none.
const std::vector<AdvSource> LEAD_SOURCES = {{Trades, 0, Field::Last}, {DetailTrades, 0, Field::Last}};

// The rows must be in the order of their ids, without gaps, because Get finds a row by id - 1.
// CAdvDetail::Of uses the same index.
const AdvIndicator INDICATORS[AdvIndicator::COUNT] = {
    {1, Style::Index, "TSE.TW", {{Trades, DetailTrades, Field::Last}, {Trades, DetailTrades, Field::Volume}}},
    {2,
     Style::Ratios,
     "TSE.TW",
     {{StocksAtBidAsk, DetailStocksAtBidAsk, Field::StocksAtAsk, Field::StocksAtBid, IDS_BY_COUNT},
      {AmountsAtBidAsk, DetailAmountsAtBidAsk, Field::OuterVolume, Field::InnerVolume, IDS_BY_TURNOVER}}},
    {3, Style::Ratios, "TSE.TW", BookRatios(BookTotals, DetailBookTotals)},
    {4, Style::Ratios, "TSE.TW", BookRatios(EffectiveBookTotals, DetailEffectiveBookTotals)},
    {5, Style::Ratios, "TSE.TW", BookRatios(WeightedBookTotals, DetailWeightedBookTotals)},
    {6,
     Style::Ratios,
     "TSE.TW",
     {{Breadth, DetailBreadth, Field::Advancing, Field::Declining, IDS_BY_COUNT},
      {BreadthTurnover, DetailBreadthTurnover, Field::AdvancingTurnover, Field::DecliningTurnover, IDS_BY_TURNOVER}}},
    {7, Style::Amount, "TSE.TW", {{BookTotals, DetailBookTotals, Field::BookBidAmount}}},
    {8, Style::Amount, "TSE.TW", {{BookTotals, DetailBookTotals, Field::BookAskAmount}}},
    {9, Style::Count, "TSE.TW", {{HighsLows, DetailHighsLows, Field::NewHighs}}},
    {10, Style::Count, "TSE.TW", {{HighsLows, DetailHighsLows, Field::NewLows}}},
    {11, Style::Lead, "000001.SH", LEAD_SOURCES},
    {12, Style::Lead, "399001.SZ", LEAD_SOURCES},
};

std::optional<AdvPoint> ReadPoint(const CStockKey& symbol, const AdvSource& source, int series, int tick)
{
    const int time = symbol.GetTickField(series, tick, Field::Time);
    const double value = symbol.GetDoubleTickField(series, tick, source.field);
    if (time <= 0 || value < 0)
        return std::nullopt;
    // The value becomes its share of both fields in percent: 30 against 10 gives 75. If both are 0
    // there is no share, and the tick yields no point instead of a division by zero.
    if (source.otherField != 0) {
        const double other = symbol.GetDoubleTickField(series, tick, source.otherField);
        return other >= 0 && value + other > 0 ? std::optional(AdvPoint{time, 100 * value / (value + other)})
                                               : std::nullopt;
    }
    if (source.field == Field::Last)
        return AdvPoint{time, symbol.PriceToDouble(static_cast<int>(value))};
    // Numbers of stocks stay as they are. Volumes and amounts are scaled down, so 25000 becomes
    // 2.5.
    const bool isCount = source.field == Field::NewHighs || source.field == Field::NewLows;
    return AdvPoint{time, isCount ? value : value / UNITS_PER_HUNDRED_MILLION};
}

AdvCurves ReadMinutes(const AdvIndicator& indicator, const CStockKey& symbol)
{
    AdvCurves curves;
    // The day's average value per unit of volume, in hundred millions. With a value of 5e11 and a
    // volume of 1e9 it is 0.000005, so a minute with a volume of 2,000,000 counts as 10. The
    // average changes during the day, which is why all minutes are read again on each update.
    const double unit = symbol.GetStockValue().value_or(0) / std::max(symbol.GetField(Field::TotalVolume), 1) / 1e8;
    for (const int source : {0, 1}) {
        for (const VELMinTick& minute : symbol.GetNewMinTickData(indicator.sources[source].daySeries)) {
            // A minute without a price adds no point to the line, but its volume is still kept.
            if (minute.close > 0)
                curves[source].push_back({minute.seconds, symbol.PriceToDouble(minute.close)});
            if (source == 0)
                curves[2].push_back({minute.seconds, minute.volume * unit});
        }
    }
    return curves;
}

// The lowest and highest value of the curves that are drawn as lines; nothing without points.
std::optional<AdvRange> FindExtremes(const AdvIndicator& indicator, const AdvCurves& curves)
{
    std::optional<AdvRange> range;
    // The second source of style Index is a volume, which would distort the price range. For the
    // other styles both curves count, and an empty one changes nothing.
    for (int source = 0; source < (indicator.style == Style::Index ? 1 : 2); ++source) {
        for (const auto [time, value] : curves[source])
            range =
                range ? AdvRange{std::min(range->low, value), std::max(range->high, value)} : AdvRange{value, value};
    }
    return range;
}

// Widens the range to whole steps above and below the reference, so that the rows are labelled with whole numbers.
AdvRange RoundAround(AdvRange range, double reference, int rows)
{
    // With 5 rows, a reference of 17820 and a range from 17463.6 to 18176.4, the step is 5 and the
    // unit 2 * 5 = 10. Both ends lie 356.4 away, which is rounded up to 360, so the result is
    // 17460 to 18180.
    const double step = range.high > 10000 ? 5 : 2;
    const double unit = std::max((rows - 1) / 2, 1) * step * (range.high - range.low > 1000 ? 10 : 1);
    const double middle = std::ceil(reference / step) * step;
    const double low = middle - std::ceil((middle - range.low) / unit) * unit;
    const double high = middle + std::max(std::ceil((range.high - middle) / unit), 1.0) * unit;
    // A scale that would reach below zero starts at 0 instead, and its top is rounded again to fit
    // the rows. With 5 rows, a reference of 1 and a range from 0 to 1.1, the first result of -2 to
    // 6 becomes 0 to 8.
    if (const int steps = std::max(rows - 1, 1); low < 0)
        return {0, std::ceil(high / steps) * steps};
    // Flat data can put both ends on the same value, such as 40 with a reference of 0. The lower
    // end then moves down by one unit, so that the range is never empty.
    return {std::min(low, high - unit), high};
}

}  // namespace

const AdvIndicator& AdvIndicator::Get(int id)
{
    return INDICATORS[std::clamp(id, 1, COUNT) - 1];
}

UINT AdvIndicator::GetNameID() const
{
    return IDS_INDICATOR_BASE + id;
}

void CAdvDay::Update(const AdvIndicator& indicator, const CStockKey& symbol)
{
    if (indicator.style == Style::Lead) {
        m_curves = ReadMinutes(indicator, symbol);
        return;
    }
    for (int index = 0; const AdvSource& source : indicator.sources) {
        int& tick = m_readCounts[index];
        AdvCurve& curve = m_curves[index++];
        const int count = symbol.GetTickCurrentIndex(source.daySeries);
        // Fewer ticks than were already read mean that the series has started again, so its curve
        // does too. Ticks that gave no point also count as read and aren't tried again.
        if (count < tick) {
            tick = 0;
            curve.clear();
        }
        for (; tick < count; ++tick) {
            // The volume of the opening auction is left out, because it would dwarf all others.
            const bool isOpeningVolume = source.field == Field::Volume && tick == 0;
            if (const auto point = ReadPoint(symbol, source, source.daySeries, tick); point && !isOpeningVolume)
                curve.push_back(*point);
        }
    }
}

CAdvDetail& CAdvDetail::Of(const AdvIndicator& indicator)
{
    // All panes with the same indicator share one object, which lives until the program ends.
    // Several of them may pass in the same tick, which Append allows for.
    static std::array<CAdvDetail, AdvIndicator::COUNT> all;
    return all[indicator.id - 1];
}

void CAdvDetail::Update(const AdvIndicator& indicator, const CStockKey& symbol, const AdvCurves& day,
                        const CStockKey* detail)
{
    const bool isClosed = symbol.GetField(Field::State) == TradingState::Closed;
    const int date = symbol.GetTradingDate();
    // The exchange has to come first in the condition, so that m_date is stored whatever the other
    // tests give. After the close the curves are emptied on each update and filled again below
    // from the day's last minute.
    if (std::exchange(m_date, date) != date || isClosed || day[0].empty())
        m_curves = {};
    if (day[0].empty())
        return;

    // Integer division cuts off the seconds: 32745, which is 09:05:45, becomes 32700. The first
    // curve sets the minute for all sources.
    const int minuteStart = day[0].back().time / 60 * 60;
    for (int index = 0; const AdvSource& source : indicator.sources) {
        AdvCurve& curve = m_curves[index];
        const int now = day[0].back().time;
        // If the curve's newest point is more than 30 seconds before or after the day's, it is
        // dropped and rebuilt from the day's points.
        if (!curve.empty() && std::abs(now - curve.back().time) > LONGEST_GAP_SECS)
            curve.clear();
        std::erase_if(curve, [&](const AdvPoint& point) { return point.time < minuteStart; });
        if (curve.empty()) {
            // The binary search relies on the day's points being in order of time.
            const auto first = std::ranges::lower_bound(day[index], minuteStart, {}, &AdvPoint::time);
            for (const AdvPoint& point : std::ranges::subrange(first, day[index].end()))
                Append(index, point, indicator.GetDetailSlots());
        }
        const auto newest = detail && !isClosed ? ReadPoint(*detail, source, source.detailSeries, 0) : std::nullopt;
        // `newest` has a value only if `detail` isn't null, so the pointer can be used here. The
        // date test keeps out a tick from another trading day.
        if (newest && newest->time >= minuteStart && detail->GetTradingDate() == m_date)
            Append(index, *newest, indicator.GetDetailSlots());
        ++index;
    }
}

void CAdvDetail::Append(int source, AdvPoint point, int slots)
{
    AdvCurve& curve = m_curves[source];
    // Keeps times strictly ascending: an older point is ignored, and one with the same time
    // replaces the last.
    if (!curve.empty() && point.time <= curve.back().time) {
        if (point.time == curve.back().time)
            curve.back() = point;
        return;
    }
    // A full curve loses its oldest quarter at once, 15 of 60 points, so that it isn't shifted for
    // every new point.
    if (std::ssize(curve) >= slots)
        curve.erase(curve.begin(), curve.begin() + slots / 4);
    curve.push_back(point);
}

int CountScaleRows(int height, int lineHeight)
{
    const int lines = height / (lineHeight + 2);
    // The counts are odd, so one row lies in the middle of the scale. A height of 100 with lines
    // of 14 has room for 6 lines and gets 5 rows; below 3 lines there are none.
    return lines >= 11 ? 11 : lines >= 5 ? 5 : lines >= 3 ? 3 : 0;
}

AdvRange FitDayScale(const AdvIndicator& indicator, const AdvCurves& curves, double reference, int rows)
{
    const std::optional<AdvRange> data = FindExtremes(indicator, curves);
    if (indicator.style == Style::Ratios)
        return {0, 100};
    if (indicator.style == Style::Amount || indicator.style == Style::Count)
        return RoundAround(data.value_or(AdvRange{0, 100}), 0, rows);
    if (reference <= 0)
        return data ? RoundAround(*data, data->low, rows) : AdvRange{0, 200};

    const auto [low, high] = data.value_or(AdvRange{reference, reference});
    if (indicator.style == Style::Index)
        return RoundAround({std::min(low, reference * 0.98), std::max(high, reference * 1.02)}, reference, rows);
    // The scale reaches equally far up and down, by a whole percentage of at least 1. With a
    // reference of 3000 and values from 2990 to 3040, 1.33 is rounded up to 2, which gives 2940 to
    // 3060.
    const double percent = std::max(std::ceil(100 * std::max(high - reference, reference - low) / reference), 1.0);
    return {reference * (1 - percent / 100), reference * (1 + percent / 100)};
}

AdvRange FitDetailScale(const AdvIndicator& indicator, const AdvCurves& curves, double reference, int rows)
{
    const std::optional<AdvRange> data = FindExtremes(indicator, curves);
    // Values from 48 to 52 give 45 to 55. The upper end is at least 1, so that the range isn't
    // empty when all ratios are 0.
    if (indicator.style == Style::Ratios)
        return data ? AdvRange{std::floor(data->low * 0.95), std::clamp(std::ceil(data->high * 1.05), 1.0, 100.0)}
                    : AdvRange{45, 55};
    const auto [low, high] = data.value_or(AdvRange{reference, reference});
    if (indicator.style == Style::Count)
        return RoundAround({std::min(low, reference * 0.9), std::max(high, reference * 1.1)}, reference, rows);
    const double reach = std::max({high - reference, reference - low, reference * 0.0003, 0.01});
    // keeps labels at least 0.01 apart, because they have two decimals
    const double leastStep = std::max((rows - 1) / 2, 1) * 0.01;
    // A flat index at 17820 has a reach of 5.346, rounded up to 10. A flat amount of 250 with 5
    // rows has a reach of 0.075; with the margin of a tenth and steps of 0.02 this becomes 0.10.
    const double rounded =
        indicator.style == Style::Index ? std::ceil(reach / 5) * 5 : std::ceil(reach * 1.1 / leastStep) * leastStep;
    return {std::max(reference - rounded, 0.0), reference + rounded};
}

// Returns the scale of the volumes. It ends at a round number such as 3, 40 or 500.
AdvRange FitVolumeScale(const AdvCurve& volumes)
{
    const double most = volumes.empty() ? 0 : std::ranges::max(volumes, {}, &AdvPoint::value).value;
    // The logarithm below needs a positive number, so empty or all-zero volumes get a fixed range.
    if (most <= 0)
        return {0, 1};
    const double unit = std::pow(10, std::floor(std::log10(most)));
    return {0, std::ceil(most / unit) * unit};
}
