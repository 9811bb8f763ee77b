/*
 * Turns a market's tick records, which hold running totals, into one row per period, and computes
 * the lines and the scale of a chart from these rows. Reset takes the series, period and unit from
 * the settings and has to run before Update, which reads only what is new. AddRow merges the
 * records of a period. ComputeSeries then takes the rows as totals or as differences, picks the
 * values for the kind of chart and fits an axis around them, with a separate band for an outlying
 * first row.
 */
#include "panes/breadth/bidask/BidAskRows.h"

#include "modules/records/StockKey.h"
#include "panes/breadth/bidask/BidAskModeData.h"

#include <cmath>

namespace {

// In the order of the entries in m_bidAskSet, which Reset reads with the same index.
constexpr int CATEGORY_SERIES[] = {TickSeries::StockOrders, TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders,
                                   TickSeries::FundOrders};
constexpr const char* EMERGING_INDEX = "XVEI.TE";

std::optional<double> Minus(std::optional<double> a, std::optional<double> b)
{
    return a && b ? std::optional(*a - *b) : std::nullopt;
}

int CountTicks(const CStockKey& market, const std::vector<int>& series)
{
    // A tick can be summed only when all series have it, so the shortest one decides: 120 and 118
    // records give 118. The list must not be empty, or the result is INT_MAX.
    int count = INT_MAX;
    for (const int one : series)
        count = std::min(count, market.GetTickCurrentIndex(one));
    return count;
}

BidAskTriple ValuesOf(const BidAskRow& row, BidAskChartKind::Measure measure, double divisor)
{
    const auto& [bid, ask, traded] = row.volumes;
    BidAskTriple values;
    switch (measure) {
    // Returns before the division below: the unit applies to volumes and counts, not to their
    // quotient.
    case BidAskChartKind::Averages: return row.GetAverages();
    case BidAskChartKind::Volumes: values = row.volumes; break;
    case BidAskChartKind::Counts: values = row.counts; break;
    // Orders not yet traded, for each side. The third place stays empty, whereas the gap uses only
    // that one.
    case BidAskChartKind::Outstanding: values = {Minus(bid, traded), Minus(ask, traded), std::nullopt}; break;
    case BidAskChartKind::Gap: values[2] = Minus(bid, ask); break;
    }
    for (std::optional<double>& value : values) {
        if (value)
            *value /= divisor;
    }
    return values;
}

void Widen(BidAskAxis& axis, const BidAskTriple& values)
{
    for (const std::optional<double>& value : values) {
        if (value)
            axis = {std::min(axis.low, *value), std::max(axis.high, *value)};
    }
}

BidAskAxis WholeOutwards(BidAskAxis axis)
{
    // Whole lows stay as they are. A low of -2.5 becomes -3 and one of 2.5 becomes 1.
    return {axis.low == std::trunc(axis.low) ? axis.low : std::trunc(axis.low - 1), std::ceil(axis.high)};
}

}  // namespace

BidAskRow BidAskRow::Since(const BidAskRow& earlier) const
{
    // Keeps the time of the later row. A value missing in either row is missing in the difference.
    BidAskRow period{time};
    std::ranges::transform(volumes, earlier.volumes, period.volumes.begin(), Minus);
    std::ranges::transform(counts, earlier.counts, period.counts.begin(), Minus);
    return period;
}

BidAskTriple BidAskRow::GetAverages() const
{
    BidAskTriple averages;
    std::ranges::transform(volumes, counts, averages.begin(),
                           [](auto volume, auto count) { return volume > 0 && count > 0 ? *volume / *count : 0.0; });
    return averages;
}

void CBidAskRows::Reset(const CBidAskModeData& settings)
{
    *this = {};
    for (int category = 0; category < std::ssize(CATEGORY_SERIES); ++category) {
        if (settings.m_bidAskSet[category])
            m_segmentSeries.push_back(CATEGORY_SERIES[category]);
    }
    // Keeps the list filled, as Update reads its first element.
    if (m_segmentSeries.empty())
        m_segmentSeries = {TickSeries::MarketOrders};
    m_periodSecs = settings.m_freq == BidAskFreq::FiveMinutes ? 300 : settings.m_freq == BidAskFreq::OneMinute ? 60 : 0;
    m_countsLimits = settings.m_upDownLimit;
    // The emerging index is tested first, so it counts in ones whatever categories are chosen.
    m_unit = settings.m_id == EMERGING_INDEX ? Ones : settings.IsCategoryDataWithoutStocks() ? Hundreds : TenThousands;
}

std::vector<int> CBidAskRows::GetSeriesToFollow() const
{
    std::vector<int> series = m_segmentSeries;
    // Followed in any case, because Update falls back on this series while the one for the whole
    // market has no records.
    series.push_back(TickSeries::Orders);
    return series;
}

void CBidAskRows::Update(const CStockKey& market)
{
    const bool fallsBack = m_segmentSeries[0] == TickSeries::MarketOrders && CountTicks(market, m_segmentSeries) == 0;
    const std::vector<int> series = fallsBack ? std::vector<int>{TickSeries::Orders} : m_segmentSeries;
    const int count = CountTicks(market, series);
    // Starts again when the series change, for example when the fallback ends, or when there are
    // fewer records than before. The exchange also sets m_readSeries, which SumTickField reads in
    // the loop below.
    if (std::exchange(m_readSeries, series) != series || count < m_readCount) {
        m_rows.clear();
        m_readCount = 0;
    }
    // Begins with the last record that was read: the server may have replaced it since.
    for (int tick = std::max(m_readCount - 1, 0); tick < count; ++tick) {
        using namespace Field;
        const auto sum = [&](int field, int limitField = 0) { return SumTickField(market, tick, field, limitField); };
        // Records without a time are skipped. The first series gives the time for all of them.
        if (const int time = market.GetTickField(series[0], tick, Time); time > 0)
            AddRow(
                {time,
                 {sum(BuyOrderVolume, LimitBuyOrderVolume), sum(SellOrderVolume, LimitSellOrderVolume),
                  sum(TradedVolume)},
                 {sum(BuyOrderCount, LimitBuyOrderCount), sum(SellOrderCount, LimitSellOrderCount), sum(TradeCount)}});
    }
    m_readCount = count;
}

void CBidAskRows::AddRow(const BidAskRow& row)
{
    const auto periodOf = [this](int time) {
        // Rounds up, so a period includes its end: with 300 seconds, the times 301 to 600 give 2,
        // and 601 gives 3.
        return m_periodSecs > 0 ? (time + m_periodSecs - 1) / m_periodSecs : time;
    };
    if (!m_rows.empty() && periodOf(row.time) == periodOf(m_rows.back().time))
        m_rows.back() = row;
    else
        m_rows.push_back(row);
}

std::optional<double> CBidAskRows::SumTickField(const CStockKey& market, int tick, int field, int limitField) const
{
    double sum = 0;
    for (const int series : m_readSeries) {
        const double value = market.GetDoubleTickField(series, tick, field);
        // One missing value makes the whole sum missing; a partial sum would look like a real one.
        if (value == NO_DOUBLE)
            return std::nullopt;
        const bool leavesLimitsOut = !m_countsLimits && limitField != 0;
        // With limits left out, 500 ordered and 80 of them at the limit add 420. A negative limit
        // volume counts as 0.
        sum += value - (leavesLimitsOut ? std::max(market.GetDoubleTickField(series, tick, limitField), 0.0) : 0);
    }
    return sum;
}

BidAskChartKind BidAskChartKind::OfType(int type)
{
    // Indexed by type - 1, so the type has to be from 1 to CHART_COUNT. Type 5 gives the volumes
    // as totals.
    constexpr BidAskChartKind KINDS[CBidAskModeData::CHART_COUNT] = {
        {Averages, false}, {Volumes, false},     {Counts, false},     {Averages, true}, {Volumes, true},
        {Counts, true},    {Outstanding, false}, {Outstanding, true}, {Gap, false},     {Gap, true}};
    return KINDS[type - 1];
}

BidAskAxis RoundAxis(BidAskAxis axis)
{
    if (axis.high <= 3 && axis.low == 0)
        return {0, 3};
    const double step = axis.high - axis.low < 50 ? 2 : axis.high < 5 ? 1 : axis.high < 10 ? 2 : 5;
    const double multiple = step * (axis.high > 300 ? 20 : axis.high > 100 ? 10 : 1);
    const auto roundUp = [](double value, double unit) { return std::ceil(value / unit) * unit; };

    auto [low, high] = WholeOutwards(axis);
    if (high - low > 10)
        low = -roundUp(-low, 10);
    // The minimum of 1 keeps the axis from collapsing when all values are equal: 7 to 7 becomes 7
    // to 10.
    const double height = roundUp(std::max(high - low, 1.0), multiple);
    // The height ends as a multiple of 3, or of 30 from 30 on. A range of 0 to 420 is first
    // rounded to 500, then to 510; -12 to 35 becomes -20 to 40.
    return {low, low + roundUp(height, height >= 30 ? 30 : 3)};
}

BidAskLines ComputeSeries(const CBidAskRows& rows, BidAskChartKind kind)
{
    BidAskLines lines;
    for (int row = 0; row < rows.GetCount(); ++row)
        lines.values.push_back(
            ValuesOf(kind.isTotal ? rows.Get()[row] : rows.GetPeriod(row), kind.measure, rows.GetDivisor()));

    const bool hasBand =
        !kind.isTotal || kind.measure == BidAskChartKind::Outstanding || kind.measure == BidAskChartKind::Gap;
    BidAskAxis main{0, 0}, first{0, 0};
    // The day's averages lie close together and far above 0, except for the opening auction's: the scale leaves that
    // one out.
    const bool isNarrow = kind.isTotal && kind.measure == BidAskChartKind::Averages && lines.values.size() > 1;
    if (isNarrow)
        main.low = main.high = std::ranges::min(lines.values[0]).value_or(0);
    // The loop variable has to stay a reference, because the first row is recognised by its
    // address.
    for (const BidAskTriple& values : lines.values)
        Widen((hasBand || isNarrow) && &values == &lines.values[0] ? first : main, values);
    // With no row but the first, or only zeros after it, the first row sets the scale itself.
    if (main == BidAskAxis{0, 0})
        main = first;
    // The band lies above the axis only, so the axis itself has to reach down to the first row's
    // low.
    main.low = std::min(main.low, hasBand ? first.low : main.low);

    lines.axis = RoundAxis(main);
    // If the other rows reach 40 and the first one 130.2, the axis ends at 60 and the band runs
    // from 60 to 131.
    if (hasBand && first.high > lines.axis.high)
        lines.band = {lines.axis.high, std::ceil(first.high)};
    return lines;
}
