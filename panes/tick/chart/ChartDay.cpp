#include "panes/tick/chart/ChartDay.h"

#include "app/symbols/QuoteValues.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_FIRST_CDP_KEY = 39149;    // SR0018
constexpr UINT IDS_SKIPPED_MARK = 39146;     // *
constexpr UINT IDS_WITHOUT_AVERAGE = 60085;  // TPFI.TW

constexpr int MINUTE = 60;
constexpr int CDP_LINES = 4;
constexpr int VOLATILITY_INDICATOR = 64;

int GetClosingAllowance(const CStockAttr& symbol, const CTickModeData& settings)
{
    return (settings.m_showBenchmark || symbol.IsIndex() || HasIndexLabels(symbol) ? 10 : 7) * MINUTE;
}

bool HasVolumeData(int symbolType)
{
    constexpr int WITHOUT[] = {5, 7, SymbolType::DerivativesIndex, 10, 14, 19, 21, 22, 23, 24, 25, 28, 29, 30};
    return std::ranges::count(WITHOUT, symbolType) == 0;
}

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

template <class Bar>
CurvePoint PointOf(const Bar& bar, double factor = 1)
{
    return {0, bar.open * factor, bar.high * factor, bar.low * factor, bar.close * factor};
}

bool IsPrice(int value, const CStockAttr& symbol)
{
    return IsValidValueForKind(value, symbol.GetSymbolType(), symbol.GetSubType());
}

}  // namespace

int GetIndicatorLineColor(int line)
{
    return Color::ChartPriceUp + line;
}

CChartDay::CChartDay(CStockKey& symbol, const CTickModeData& settings, int screenWidth)
    : m_symbol(symbol)
    , m_settings(settings)
    , m_timeAxis(GetTradeSessions(&symbol), GetClosingAllowance(symbol, settings))
{
    symbol.UpdateTick(TickSeries::Minutes);
    symbol.UpdateTick(TickSeries::SpecialTrades);
    if (HasOddPrice() || HasOddGap())
        AddOddLotSessions();
    if (HasFuturesGap())
        symbol.UpdateTick(TickSeries::MinuteStatistics);
    if (settings.m_showBenchmark)
        LoadBenchmarks();
    if (settings.m_showCDP)
        LoadCdpLines();
    if (settings.m_showInd && HasIndicatorData(symbol))
        m_indicator.emplace(*FindIndicator(ResolveIndicator(settings.m_ind, symbol), symbol), symbol);
    if (m_indicator && m_indicator->GetIndicator().id == VOLATILITY_INDICATOR)
        WidenSessionsToIndicator();
    const int mergeSecs = CTickBuckets::ChooseMergeSecs(m_timeAxis.GetLength(), screenWidth);
    if (settings.m_chart == TickChartStyle::Microscope && mergeSecs < MINUTE)
        m_buckets.emplace(mergeSecs);
    ReloadOwnPrices();
}

void CChartDay::ReloadOwnPrices()
{
    if (m_settings.m_showMOPrice)
        m_orders = LoadOrderMarks(m_symbol);
    if (m_settings.m_showAlertPrice)
        m_alertPrices = LoadAlertMarks(m_symbol);
}

bool CChartDay::IsVolumeShown() const
{
    return m_settings.m_volume != VolumeDisplay::None && HasVolumeData(m_symbol.GetSymbolType());
}

bool CChartDay::HasAverage() const
{
    return m_settings.m_showAvgLine && !IsLightningStyle() && m_symbol.GetID() != LoadString(IDS_WITHOUT_AVERAGE);
}

bool CChartDay::HasOddLots() const
{
    return !IsLightningStyle() && m_symbol.GetOddTradeTime(0) > 0;
}

bool CChartDay::HasFuturesGap() const
{
    return m_settings.m_showPriceDiff && !IsLightningStyle() && m_symbol.GetSymbolType() == SymbolType::Futures
           && !m_symbol.IsSpread();
}

void CChartDay::LoadBenchmarks()
{
    const TickBenchmarks chosen = TickBenchmarks::Load(m_symbol.GetID());
    m_benchmarkKind = chosen.kind;
    int color = Color::Benchmark0 + HasAverage();  // the average has the first one's yellow
    for (cstr id : chosen.GetTickedSymbols()) {
        auto record = std::make_unique<CStockKey>();
        if (!record->Setup(id) || !SessionsOverlap(&m_symbol, record.get()))
            continue;
        record->UpdateQuote();
        record->UpdateTick(TickSeries::Minutes);
        if (m_benchmarkKind == BenchmarkKind::Absolute)
            m_timeAxis.Include(GetTradeSessions(record.get()));
        m_benchmarks.push_back({std::move(record), std::min<int>(color++, Color::Benchmark9)});
    }
}

// The highest first.
void CChartDay::LoadCdpLines()
{
    m_symbol.UpdateDBData(DBBlock::SupportAndResistance);
    for (int line = 0; line < CDP_LINES; ++line) {
        const CString key = LoadString(IDS_FIRST_CDP_KEY + line);
        const TextRow* info = CStockKey::GetInfoStringArray(InfoTable::SupportAndResistanceKeys, key);
        for (const DBItem& item : m_symbol.GetDBItems(DBBlock::SupportAndResistance)) {
            if (!info || info->size() < 2 || item.texts.size() < 2 || !EqualsNoCase(item.texts[0], key))
                continue;
            const int price = m_symbol.PriceFromDouble(ParseNumber<double>(item.texts[1]).value_or(0));
            if (!m_cdpLevels.empty() && m_cdpLevels.back().price == price)
                m_cdpLevels.back().name = (*info)[1] + "\n" + m_cdpLevels.back().name;
            else if (IsPrice(price, m_symbol))
                m_cdpLevels.push_back({price, (*info)[1]});
        }
    }
}

// Odd lots go on trading after the close.
void CChartDay::AddOddLotSessions()
{
    m_symbol.UpdateTick(TickSeries::OddMinutes);
    m_timeAxis.Include(GetOddTradeSessions(&m_symbol));
}

void CChartDay::WidenSessionsToIndicator()
{
    m_indicator->Update(m_symbol);
    const std::vector<IndValueItem>& items = m_indicator->GetItems();
    const TradeSessions own = GetTradeSessions(&m_symbol);
    if (items.empty() || own.empty() || own.back().end < own.front().start)
        return;
    if (items.front().time < own.front().start)
        m_timeAxis.Include({{items.front().time, own.front().start}});
    if (!m_timeAxis.Contains(items.back().time) && items.back().time > own.back().end)
        m_timeAxis.Include({{own.back().end, items.back().time}});
}

void CChartDay::UpdateSkipSet()
{
    for (; m_specialPricesRead < m_symbol.GetTickCurrentIndex(TickSeries::SpecialTrades); ++m_specialPricesRead) {
        CString mark;
        m_symbol.GetTickFieldString(TickSeries::SpecialTrades, m_specialPricesRead, Field::TradeCode, mark);
        if (mark == LoadString(IDS_SKIPPED_MARK))
            m_skippedTrades.insert(
                m_symbol.GetTickField(TickSeries::SpecialTrades, m_specialPricesRead, Field::TradeIndex));
    }
}

bool CChartDay::DigestForBenchmarks(int event, const NyDNotify& record)
{
    bool changed = false;
    for (const Benchmark& benchmark : m_benchmarks)
        changed |= benchmark.record->OnNyDSDataNotify(event, &record);
    return changed;
}

void CChartDay::Update(int columns)
{
    UpdateSkipSet();
    m_firstTrade = std::max(0, m_symbol.GetTrades().size() - columns);
    m_ranges = {};
    m_ranges.reference = GetReferencePrice();
    m_curves.clear();
    if (IsVolumeShown())
        AddVolume();
    if (HasFuturesGap())
        AddGap(TickSeries::MinuteStatistics, Field::MinuteBasis, -1);
    if (HasOddGap())
        AddGap(TickSeries::OddMinutes, Field::MinuteOddPriceGap, 1);
    if (m_indicator)
        AddIndicator();
    if (HasAverage())
        AddAverage();
    for (const Benchmark& benchmark : m_benchmarks)
        AddBenchmark(benchmark);
    if (HasOddPrice())
        AddOddPrice();
    AddPrice();
    MeasureRanges();
}

int CChartDay::GetReferencePrice() const
{
    const int reference = m_symbol.GetQuote().reference;
    return IsPrice(reference, m_symbol)   ? reference
           : m_symbol.GetTrades().empty() ? NO_VALUE
                                          : m_symbol.GetTrades().front().price;
}

int CChartDay::GetPlaceOfTrade(int trade) const
{
    if (IsLightningStyle())
        return trade;
    const int time = m_symbol.GetTrades()[trade].time;
    return m_timeAxis.GetPlace(time - time % (m_buckets ? m_buckets->GetMergeSecs() : MINUTE));
}

int CChartDay::FindTradeForTime(int time) const
{
    const SharedSeries<Trade>& trades = m_symbol.GetTrades();
    const auto timeOf = [&](int index) { return trades[index].time; };
    return FindByTime(trades.size(), timeOf, time);
}

int CChartDay::FindByTime(int count, const std::function<int(int)>& timeOf, int time) const
{
    const auto indices = std::views::iota(0, count);
    const auto later = std::ranges::partition_point(
        indices, [&](int index) { return m_timeAxis.Unroll(timeOf(index)) <= m_timeAxis.Unroll(time); });
    return static_cast<int>(later - indices.begin()) - 1;
}

// What lies outside the trading hours, or comes out of order, is not drawn.
void CChartDay::AddAtTime(Curve& curve, int time, CurvePoint point) const
{
    if (!m_timeAxis.Contains(time) || point.close == NO_DOUBLE)
        return;
    point.place = m_timeAxis.GetPlace(time);
    if (curve.points.empty() || curve.points.back().place <= point.place)
        curve.points.push_back(point);
}

void CChartDay::AddMinutes(Curve& curve, const MinuteSeries& minutes, double factor) const
{
    curve.points.reserve(minutes.size());
    for (int index = 0; index < minutes.size(); ++index)
        AddAtTime(curve, minutes[index].time, PointOf(minutes[index], factor));
}

void CChartDay::AddForTrades(Curve& curve, const std::function<double(const Trade&)>& valueOf) const
{
    const SharedSeries<Trade>& trades = m_symbol.GetTrades();
    for (int index = m_firstTrade; index < trades.size(); ++index) {
        if (const double value = valueOf(trades[index]); value != NO_DOUBLE && !m_skippedTrades.contains(index))
            curve.points.push_back(CurvePoint::Flat(index, value));
    }
}

void CChartDay::AddVolume()
{
    Curve& curve = m_curves.emplace_back(Curve{ChartArea::Volume, Curve::Bars, Color::ChartVolumeBar});
    if (IsLightningStyle())
        return AddForTrades(curve, &Trade::volume);
    const MinuteSeries& minutes = m_symbol.GetMinutes();
    for (int index = 0; index < minutes.size(); ++index)
        AddAtTime(curve, minutes[index].time, CurvePoint::Flat(0, minutes[index].volume));
}

void CChartDay::AddGap(int series, int field, double factor)
{
    Curve& curve = m_curves.emplace_back(Curve{ChartArea::Gap, Curve::SignBars});
    for (int index = 0, count = m_symbol.GetTickCurrentIndex(series); index < count; ++index) {
        if (const double gap = m_symbol.GetDoubleTickField(series, index, field); gap != NO_DOUBLE)
            AddAtTime(curve, m_symbol.GetTickField(series, index, Field::Time), CurvePoint::Flat(0, gap * factor));
    }
}

void CChartDay::AddIndicator()
{
    m_indicator->Update(m_symbol);
    const std::vector<IndValueItem>& items = m_indicator->GetItems();
    const int count = static_cast<int>(items.size());
    for (int line = 0; line < m_indicator->GetIndicator().GetLineCount(); ++line) {
        Curve& curve = m_curves.emplace_back(Curve{ChartArea::Indicator, Curve::Closes, GetIndicatorLineColor(line),
                                                   std::max(1, m_settings.m_lineWidth - 1)});
        if (IsLightningStyle()) {
            AddForTrades(curve, [&](const Trade& trade) {
                const int found = FindByTime(
                    count, [&](int index) { return items[index].time; }, trade.time);
                return found < 0 ? NO_DOUBLE : m_indicator->GetValue(found, line);
            });
            continue;
        }
        for (int index = 0; index < count; ++index) {
            const int minute = items[index].time / MINUTE;
            const bool endsMinute = index + 1 == count || items[index + 1].time / MINUTE != minute;
            if (endsMinute)
                AddAtTime(curve, minute * MINUTE, CurvePoint::Flat(0, m_indicator->GetValue(index, line)));
        }
    }
}

Curve& CChartDay::AddPriceLine(int color, int width)
{
    return m_curves.emplace_back(Curve{.shape = ShapeOf(m_settings.m_chart),
                                       .color = color,
                                       .width = std::max(1, width),
                                       .startsAtReference = !IsLightningStyle()});
}

void CChartDay::AddAverage()
{
    Curve& curve = AddPriceLine(Color::AvgLine, m_settings.m_lineWidth - 1);
    curve.shape = Curve::Closes;
    curve.startsAtReference = false;
    const MinuteSeries& minutes = m_symbol.GetMinutes();
    for (int index = 0; index < minutes.size(); ++index) {
        if (minutes[index].totalVolume > 0 && IsPrice(minutes[index].average, m_symbol))
            AddAtTime(curve, minutes[index].time, CurvePoint::Flat(0, minutes[index].average));
    }
}

void CChartDay::AddBenchmark(const Benchmark& benchmark)
{
    const CStockKey& other = *benchmark.record;
    const bool isRelative = m_benchmarkKind == BenchmarkKind::Relative;
    Curve& curve = AddPriceLine(benchmark.color, m_settings.m_lineWidth - 1);
    curve.startsAtReference &= isRelative;
    if (other.GetTradingDate() != m_symbol.GetTradingDate() || other.GetQuote().reference <= 0
        || m_ranges.reference <= 0)
        return;

    const double factor = isRelative ? 1.0 * m_ranges.reference / other.GetQuote().reference
                                     : std::pow(10, m_symbol.GetDecimalPt() - other.GetDecimalPt());
    if (!IsLightningStyle())
        return AddMinutes(curve, other.GetMinutes(), factor);
    const SharedSeries<Trade>& trades = other.GetTrades();
    AddForTrades(curve, [&](const Trade& own) {
        const int found = FindByTime(
            trades.size(), [&](int index) { return trades[index].time; }, own.time);
        return found < 0 ? NO_DOUBLE : trades[found].price * factor;
    });
}

void CChartDay::AddOddPrice()
{
    Curve& curve = AddPriceLine(Color::TickChartOddPrice, m_settings.m_lineWidth - 1);
    curve.startsAtReference = false;
    AddMinutes(curve, m_symbol.GetMinutes(Lot::Odd));
}

void CChartDay::AddPrice()
{
    Curve& curve = AddPriceLine(Color::ChartPriceEven, m_settings.m_lineWidth);
    curve.isColoredByMove = m_settings.m_lineColor == LineColoring::ByMove;
    if (IsLightningStyle())
        return AddForTrades(curve, &Trade::price);
    if (!m_buckets)
        return AddMinutes(curve, m_symbol.GetMinutes());
    m_buckets->UpdateBuckets(m_symbol.GetTrades(), m_skippedTrades);
    curve.points.reserve(m_buckets->GetBuckets().size());
    for (const CChartData& bucket : m_buckets->GetBuckets())
        AddAtTime(curve, bucket.time, PointOf(bucket));
}

void CChartDay::MeasureRanges()
{
    struct Extent {
        double low = HUGE_VAL;
        double high = -HUGE_VAL;
        bool IsEmpty() const { return low > high; }
    };
    std::array<Extent, ChartArea::Count> extents;
    for (const Curve& curve : m_curves) {
        Extent& extent = extents[curve.area];
        for (const CurvePoint& point : curve.points)
            extent = {std::min(extent.low, point.low), std::max(extent.high, point.high)};
    }

    m_ranges.maxVolume = std::max(0.0, extents[ChartArea::Volume].high);
    m_ranges.maxGap = std::max({0.0, extents[ChartArea::Gap].high, -extents[ChartArea::Gap].low});
    if (const Extent& values = extents[ChartArea::Indicator]; !values.IsEmpty()) {
        const bool isRatio = m_indicator->GetIndicator().IsPercentScale();
        m_ranges.indicatorLow = isRatio ? 0 : values.low;
        m_ranges.indicatorHigh = isRatio ? 100 : values.high;
    }
    if (m_ranges.reference == NO_VALUE)
        return;

    const Quote& quote = m_symbol.GetQuote();
    if (IsPrice(quote.limitUp, m_symbol) && IsPrice(quote.limitDown, m_symbol) && quote.limitDown < quote.limitUp)
        m_ranges.limits = {quote.limitDown, quote.limitUp};
    DayPrices day{m_ranges.reference, m_ranges.limits, {m_ranges.reference, m_ranges.reference}};
    if (const Extent& prices = extents[ChartArea::Price]; !prices.IsEmpty()) {
        day.shown.Include(static_cast<int>(prices.low));
        day.shown.Include(static_cast<int>(prices.high));
    }
    m_ranges.drawn = day.shown;
    for (const Level& level : m_cdpLevels) {
        if (!day.limits || day.limits->Contains(level.price))
            day.shown.Include(level.price);
    }
    m_ranges.price = ComputePriceRange(m_symbol, day, m_settings.m_yScale, m_settings.m_percent);
}
