// CChartDay: the points of each curve, and the ranges of the axes.
#include "panes/tick/chart/ChartDay.h"

#include "app/symbols/QuoteValues.h"
#include "ui/style/Colors.h"

namespace {

using Point = std::optional<CurvePoint>;

constexpr int MINUTE = 60;

// A lightning point is a single trade with four equal values, so a line through the closes loses
// nothing.
Curve::Shape ShapeOf(TickChartStyle style)
{
    switch (style) {
    case TickChartStyle::Line:
    case TickChartStyle::Lightning: return Curve::Closes;
    case TickChartStyle::Microscope:
    case TickChartStyle::MinuteBars: return Curve::Columns;
    default: return Curve::Reaches;
    }
}

bool IsPriceOf(const CStockAttr& symbol, int value)
{
    return IsValidValueForKind(value, symbol.GetSymbolType(), symbol.GetSubType());
}

// PointOf leaves out what is no price: a trade without one leaves a 0 in its bar.
template <class Bar>
CurvePoint PointOf(const CStockAttr& symbol, const Bar& bar, double factor = 1)
{
    const auto priceOr = [&](int value, int other) { return IsPriceOf(symbol, value) ? value : other; };
    // The high decides whether the bar counts at all. Without a valid one the point carries
    // NO_DOUBLE, which AtTime turns into no point.
    if (!IsPriceOf(symbol, bar.high))
        return CurvePoint::Flat(0, NO_DOUBLE);
    // Each missing value is taken from one already settled: the open from the high, the close from
    // the open, the low from the smaller of open and close. A bar with open 100, high 105 and 0
    // for the rest gets close 100 and low 100.
    const int open = priceOr(bar.open, bar.high), close = priceOr(bar.close, open);
    const int low = priceOr(bar.low, std::min(open, close));
    return {0, open * factor, bar.high * factor, low * factor, close * factor};
}

}  // namespace

int GetIndicatorLineColor(int line)
{
    return Color::ChartPriceUp + line;
}

// The order of the calls is the drawing order, so the price comes last and lies over the other
// curves. The curves of the benchmarks keep references to elements of m_benchmarks, so that vector
// must not change after this call.
void CChartDay::MakeCurves()
{
    if (IsVolumeShown())
        AddVolume();
    if (HasFuturesGap())
        AddGap(CurveName::FuturesGap, TickSeries::MinuteStatistics, Field::MinuteBasis, -1);
    if (HasOddGap())
        AddGap(CurveName::OddGap, TickSeries::OddMinutes, Field::MinuteOddPriceGap, 1);
    for (int line = 0; m_indicator && line < m_indicator->GetIndicator().GetLineCount(); ++line)
        AddIndicatorLine(line);
    if (HasAverage())
        AddAverage();
    for (const Benchmark& benchmark : m_benchmarks)
        AddBenchmark(benchmark);
    if (HasOtherLot())
        AddOtherLot();
    AddPrice();
}

// Both vectors grow together here, which keeps the pairing by index that Update relies on.
void CChartDay::AddCurve(Curve curve, CGrowingCurve::Records records)
{
    m_curves.push_back(std::move(curve));
    m_growth.emplace_back(std::move(records));
}

// Lines other than the price are one thinner but at least 1 wide: a setting of 3 gives 3 for the
// price and 2 for the rest, a setting of 1 gives 1 for both.
Curve CChartDay::MakePriceLine(CurveName name, int color) const
{
    const bool isMain = name == CurveName::Price;
    return {.name = name,
            .shape = ShapeOf(m_settings.m_chart),
            .color = color,
            .width = std::max(1, m_settings.m_lineWidth - !isMain),
            .isColoredByMove = isMain && m_settings.m_lineColor == LineColoring::ByMove,
            .startsAtReference = isMain && !IsLightningStyle()};
}

// AtTime returns `point` with its position on the time axis. Returns nullopt if `time` is outside the trading hours or
// the point has no value: then nothing is drawn.
Point CChartDay::AtTime(int time, CurvePoint point) const
{
    // The close alone is tested because PointOf and Flat put NO_DOUBLE there whenever a value is
    // missing.
    if (!m_timeAxis.Contains(time) || point.close == NO_DOUBLE)
        return std::nullopt;
    point.place = m_timeAxis.GetPlace(time);
    return point;
}

// The result holds functions, not data: the series is asked for again at each call, so later
// minutes are seen. It also captures `this`, so it must not outlive this object.
CGrowingCurve::Records CChartDay::EachMinute(std::function<const MinuteSeries&()> minutes,
                                             std::function<CurvePoint(const Minute&)> pointOf) const
{
    return {[=] { return minutes().size(); },
            [=, this](int index) { return AtTime(minutes()[index].time, pointOf(minutes()[index])); }};
}

CGrowingCurve::Records CChartDay::EachOwnMinute(std::function<CurvePoint(const Minute&)> pointOf) const
{
    return EachMinute(std::bind_front(&CChartDay::GetMinutes, this), std::move(pointOf));
}

CGrowingCurve::Records CChartDay::EachTrade(std::function<double(const Trade&)> valueOf) const
{
    // Used for the lightning chart only, where the place is the trade's index instead of a
    // position on the time axis. A skipped trade gives no point but still takes up its index.
    return {[this] { return GetTrades().size(); },
            [=, this](int index) {
                const double value = valueOf(GetTrades()[index]);
                return value == NO_DOUBLE || m_skippedTrades.contains(index) ? Point() : CurvePoint::Flat(index, value);
            }};
}

void CChartDay::AddVolume()
{
    const auto barOf = [](const Minute& minute) { return CurvePoint::Flat(0, minute.volume); };
    AddCurve({CurveName::Volume, ChartArea::Volume, Curve::Bars, Color::ChartVolumeBar},
             IsLightningStyle() ? EachTrade(&Trade::volume) : EachOwnMinute(barOf));
}

void CChartDay::AddGap(CurveName name, int series, int field, double factor)
{
    // The factor sets the sign: with -1 a gap of 5 is drawn as -5. NO_DOUBLE has to be caught
    // before the multiplication, because AtTime would not recognise the product.
    const auto barOf = [=, this](int index) {
        const double gap = m_symbol.GetDoubleTickField(series, index, field);
        const int time = m_symbol.GetTickField(series, index, Field::Time);
        return gap == NO_DOUBLE ? Point() : AtTime(time, CurvePoint::Flat(0, gap * factor));
    };
    AddCurve({name, ChartArea::Gap, Curve::SignBars},
             {[=, this] { return m_symbol.GetTickCurrentIndex(series); }, barOf});
}

void CChartDay::AddIndicatorLine(int line)
{
    const Curve curve{CurveName::Indicator, ChartArea::Indicator, Curve::Closes, GetIndicatorLineColor(line),
                      std::max(1, m_settings.m_lineWidth - 1)};
    const auto count = [this] { return static_cast<int>(m_indicator->GetItems().size()); };
    const auto timeOf = [this](int index) { return m_indicator->GetItems()[index].time; };
    // Each trade gets the value of the last indicator item not later than itself. Trades before
    // the first item get no point.
    const auto valueAtTrade = [=, this](const Trade& trade) {
        const int found = FindByTime(count(), timeOf, trade.time);
        return found < 0 ? NO_DOUBLE : m_indicator->GetValue(found, line);
    };
    // Only the last item of a minute gives a point, placed at the start of that minute. Of items
    // at 32405, 32430 and 32465 the second is drawn at 32400 and the third at 32460. The newest
    // item counts as the last for now, so its point is withdrawn when another item of the same
    // minute follows.
    const auto lastOfMinute = [=, this](int index) {
        const int minute = timeOf(index) / MINUTE;
        const bool endsMinute = index + 1 == count() || timeOf(index + 1) / MINUTE != minute;
        return endsMinute ? AtTime(minute * MINUTE, CurvePoint::Flat(0, m_indicator->GetValue(index, line))) : Point();
    };
    AddCurve(curve, IsLightningStyle() ? EachTrade(valueAtTrade) : CGrowingCurve::Records{count, lastOfMinute});
}

void CChartDay::AddAverage()
{
    Curve curve = MakePriceLine(CurveName::Average, Color::AvgLine);
    // The average has a single value for each minute, so the shape chosen for the price does not
    // apply.
    curve.shape = Curve::Closes;
    AddCurve(curve, EachOwnMinute([this](const Minute& minute) {
                 // Minutes before the first volume have no average and are left out.
                 const bool hasAverage = minute.totalVolume > 0 && m_source->IsPrice(minute.average);
                 return CurvePoint::Flat(0, hasAverage ? minute.average : NO_DOUBLE);
             }));
}

void CChartDay::AddBenchmark(const Benchmark& benchmark)
{
    Curve curve = MakePriceLine(CurveName::Benchmark, benchmark.color);
    // The relative factor maps the benchmark's reference price onto this symbol's, so both lines
    // can start at the same point. The absolute factor does not, so such a line starts at its own
    // first price.
    curve.startsAtReference = m_benchmarkKind == BenchmarkKind::Relative && !IsLightningStyle();
    // The return type must be written out: without it the lambda would return a copy, and the
    // reference handed on by std::function would dangle.
    const auto minutes = [&benchmark]() -> const MinuteSeries& { return benchmark.symbol->GetMinutes(); };
    // The factor is read through the reference at each call, so points made after
    // UpdateBenchmarkFactors use the new value.
    const auto pointOf = [&benchmark](const Minute& minute) {
        return benchmark.factor > 0 ? PointOf(*benchmark.symbol, minute, benchmark.factor)
                                    : CurvePoint::Flat(0, NO_DOUBLE);
    };
    // For each own trade, takes the benchmark's last trade not later than it. A factor of 0 skips
    // the search and gives no point.
    const auto priceAtTrade = [this, &benchmark](const Trade& own) {
        const SharedSeries<Trade>& trades = benchmark.symbol->GetTrades();
        const auto timeOf = [&](int index) { return trades[index].time; };
        const int found = benchmark.factor > 0 ? FindByTime(trades.size(), timeOf, own.time) : -1;
        const bool hasPrice = found >= 0 && IsPriceOf(*benchmark.symbol, trades[found].price);
        return hasPrice ? trades[found].price * benchmark.factor : NO_DOUBLE;
    };
    AddCurve(curve, IsLightningStyle() ? EachTrade(priceAtTrade) : EachMinute(minutes, pointOf));
}

void CChartDay::AddOtherLot()
{
    const auto minutes = [this]() -> const MinuteSeries& { return m_symbol.GetMinutes(m_source->GetOtherLot()); };
    AddCurve(MakePriceLine(CurveName::OtherLot, Color::TickChartOddPrice),
             EachMinute(minutes, [this](const Minute& minute) { return PointOf(m_symbol, minute); }));
}

// The price has three sources: single trades in the lightning chart, buckets if m_buckets exists,
// and otherwise the minutes.
void CChartDay::AddPrice()
{
    const Curve curve = MakePriceLine(CurveName::Price, Color::ChartPriceEven);
    if (IsLightningStyle())
        return AddCurve(curve, EachTrade([this](const Trade& trade) {
                            return m_source->IsPrice(trade.price) ? trade.price : NO_DOUBLE;
                        }));
    if (!m_buckets)
        return AddCurve(curve, EachOwnMinute([this](const Minute& minute) { return PointOf(m_symbol, minute); }));
    const auto pointOf = [this](int index) {
        const CChartData& bucket = m_buckets->GetBuckets()[index];
        return AtTime(bucket.time, PointOf(m_symbol, bucket));
    };
    AddCurve(curve, {[this] { return static_cast<int>(m_buckets->GetBuckets().size()); }, pointOf});
}

// Reads the extremes of the curves, so it has to follow their growth in Update, which has also
// cleared m_ranges and set the reference.
void CChartDay::MeasureRanges()
{
    // Starts inverted, so the first curve replaces both ends, and an area without points can be
    // told by low > high.
    struct Extent {
        double low = HUGE_VAL;
        double high = -HUGE_VAL;
        bool IsEmpty() const { return low > high; }
    };
    std::array<Extent, ChartArea::Count> extents;
    for (const Curve& curve : m_curves) {
        if (Extent& extent = extents[curve.area]; curve.extremes)
            extent = {std::min(extent.low, curve.extremes->lowest.low),
                      std::max(extent.high, curve.extremes->highest.high)};
    }

    m_ranges.maxVolume = std::max(0.0, extents[ChartArea::Volume].high);
    // The gap axis is symmetric around 0, so the larger distance counts: gaps from -8 to 5 give 8.
    // Without gaps both infinite ends are negative here and 0 remains.
    m_ranges.maxGap = std::max({0.0, extents[ChartArea::Gap].high, -extents[ChartArea::Gap].low});
    if (const Extent& values = extents[ChartArea::Indicator]; !values.IsEmpty()) {
        // Only AddIndicatorLine puts curves into this area, so m_indicator is set whenever the
        // extent is not empty.
        const bool isRatio = m_indicator->GetIndicator().IsPercentScale();
        m_ranges.indicatorLow = isRatio ? 0 : values.low;
        m_ranges.indicatorHigh = isRatio ? 100 : values.high;
    }
    // Without a reference price the price ranges keep their initial values.
    if (m_ranges.reference == NO_VALUE)
        return;

    m_ranges.limits = m_source->GetLimits();
    // The shown range begins as the reference price alone, so that price stays within it whatever
    // the curves add.
    DayPrices day{m_ranges.reference, m_ranges.limits, {m_ranges.reference, m_ranges.reference}};
    if (const Extent& prices = extents[ChartArea::Price]; !prices.IsEmpty()) {
        day.shown.Include(static_cast<int>(prices.low));
        day.shown.Include(static_cast<int>(prices.high));
    }
    // Taken before the CDP levels are included, so those widen the axis but not the range of the
    // curves.
    m_ranges.drawn = day.shown;
    // A level beyond the price limits does not stretch the axis: with limits from 9000 to 11000 a
    // level at 11200 is ignored. Without limits every level counts.
    for (const Level& level : m_cdpLevels) {
        if (!day.limits || day.limits->Contains(level.price))
            day.shown.Include(level.price);
    }
    m_ranges.price = ComputePriceRange(m_symbol, day, m_settings.m_yScale, m_settings.m_percent);
}
