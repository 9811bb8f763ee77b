/*
 * Prepares one symbol's day for the tick chart and keeps it current. The constructor subscribes
 * the data, settles the time axis and makes the empty curves. Each Update then reads the source,
 * the indicator and the buckets, works out the reference price and the benchmark factors, and lets
 * the curves grow. The values in m_basis decide whether points are only added or all made again,
 * so code that invalidates existing points must reset it. The Find methods translate between times
 * and records, for the curves as well as for callers.
 */
#include "panes/tick/chart/ChartDay.h"

#include "panes/tick/SymbolTraits.h"
#include "panes/tick/TickChildWnd.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_FIRST_CDP_KEY = 39149;    // SR0018
constexpr UINT IDS_SKIPPED_MARK = 39146;     // *
constexpr UINT IDS_WITHOUT_AVERAGE = 60085;  // TPFI.TW

constexpr int MINUTE = 60;
constexpr int CDP_LINES = 4;
constexpr int VOLATILITY_INDICATOR = 64;

// The time that the axis is given beyond the close, in seconds: 600 with benchmarks, an index or
// index labels, otherwise 420.
int GetClosingAllowance(const CStockAttr& symbol, const CTickModeData& settings)
{
    return (settings.m_showBenchmark || symbol.IsIndex() || HasIndexLabels(symbol) ? 10 : 7) * MINUTE;
}

}  // namespace

// The initializers depend on the order of the members in the class: m_symbol refers to the symbol
// inside m_source, and m_timeAxis needs both. In the body, everything that can widen the time axis
// comes before its length is read, and the benchmarks and the indicator must exist before
// MakeCurves.
CChartDay::CChartDay(std::unique_ptr<CChartSource> source, const CTickModeData& settings, int screenWidth)
    : m_source(std::move(source))
    , m_symbol(m_source->GetSymbol())
    , m_settings(settings)
    , m_timeAxis(m_source->MakeTimeAxis(GetClosingAllowance(m_symbol, settings)))
{
    if (m_source->HasSpecialTrades())
        m_symbol.UpdateTick(TickSeries::SpecialTrades);
    if (HasOtherLot() || HasOddGap())
        AddOddLotSessions();
    if (HasFuturesGap())
        m_symbol.UpdateTick(TickSeries::MinuteStatistics);
    if (settings.m_showBenchmark)
        LoadBenchmarks();
    if (settings.m_showCDP)
        LoadCdpLines();
    if (settings.m_showInd && HasIndicatorData(m_symbol))
        m_indicator.emplace(*FindIndicator(ResolveIndicator(settings.m_ind, m_symbol), m_symbol), m_symbol);
    if (m_indicator && m_indicator->GetIndicator().id == VOLATILITY_INDICATOR)
        WidenSessionsToIndicator();
    // The merge width follows from the final axis length. If it reaches a minute, m_buckets stays
    // empty and the microscope chart is drawn from the minute series instead.
    const int mergeSecs = CTickBuckets::ChooseMergeSecs(m_timeAxis.GetLength(), screenWidth);
    if (settings.m_chart == TickChartStyle::Microscope && mergeSecs < MINUTE)
        m_buckets.emplace(mergeSecs);
    MakeCurves();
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
    return m_settings.m_volume != VolumeDisplay::None && TypeHas(m_symbol.GetSymbolType(), HasVolume);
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

// Symbols that can't be set up or whose sessions don't overlap with this symbol's are left out and
// use up no colour.
void CChartDay::LoadBenchmarks()
{
    const CTickBenchmarkList chosen = CTickBenchmarkList::Load(m_symbol.GetID());
    m_benchmarkKind = chosen.kind;
    int color = Color::Benchmark0 + HasAverage();  // the average line already has the first colour
    for (cstr id : chosen.GetTickedSymbols()) {
        auto record = std::make_unique<CStockKey>();
        if (!record->Setup(id) || !SessionsOverlap(&m_symbol, record.get()))
            continue;
        record->UpdateQuote();
        record->UpdateTick(TickSeries::Minutes);
        // Only absolute benchmarks widen the axis. Points of relative ones that fall outside it
        // are dropped by AtTime.
        if (m_benchmarkKind == BenchmarkKind::Absolute)
            m_timeAxis.Include(GetTradeSessions(record.get()));
        // The colour number stops at Benchmark9, which further benchmarks then share.
        m_benchmarks.push_back({std::move(record), std::min<int>(color++, Color::Benchmark9)});
    }
}

// Loads the CDP levels, which are ordered from the highest to the lowest. Levels with the same price become one.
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
            // Comparing with the last level is enough because the levels arrive in order of price.
            // The later name goes on top: A and then B at one price give "B", a line break and
            // "A".
            if (!m_cdpLevels.empty() && m_cdpLevels.back().price == price)
                m_cdpLevels.back().name = (*info)[1] + "\n" + m_cdpLevels.back().name;
            else if (m_source->IsPrice(price))
                m_cdpLevels.push_back({price, (*info)[1]});
        }
    }
}

// Makes the time axis longer, because odd lots are still traded after the close.
void CChartDay::AddOddLotSessions()
{
    m_symbol.UpdateTick(TickSeries::OddMinutes);
    m_timeAxis.Include(GetOddTradeSessions(&m_symbol));
}

void CChartDay::WidenSessionsToIndicator()
{
    // The constructor runs before the first Update, so the items must be fetched here to know
    // their times.
    m_indicator->Update(m_symbol);
    const std::vector<IndValueItem>& items = m_indicator->GetItems();
    const TradeSessions own = GetTradeSessions(&m_symbol);
    // The comparisons below take times as plain numbers, so a day whose end is smaller than its
    // start is left as it is.
    if (items.empty() || own.empty() || own.back().end < own.front().start)
        return;
    // For example, items from 31500 on and a session start of 32400 add the span from 31500 to
    // 32400.
    if (items.front().time < own.front().start)
        m_timeAxis.Include({{items.front().time, own.front().start}});
    if (!m_timeAxis.Contains(items.back().time) && items.back().time > own.back().end)
        m_timeAxis.Include({{own.back().end, items.back().time}});
}

// Reads on from where the last call stopped, so each record is examined once. A new index in the
// set changes the basis in Update, and the curves are made again without that trade.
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

// Needs m_ranges.reference, which Update sets just before. The factor is 0 if the trading dates
// differ or a reference price is missing.
void CChartDay::UpdateBenchmarkFactors()
{
    for (Benchmark& benchmark : m_benchmarks) {
        const CStockKey& other = *benchmark.symbol;
        const int reference = other.GetQuote().reference;
        double factor = 0;
        // Relative makes both reference prices meet: with 5000 here and 2000 there the factor is
        // 2.5, and a price of 2100 is drawn at 5250. Absolute only evens out the decimals: 2 here
        // and 1 there give 10.
        if (other.GetTradingDate() == m_symbol.GetTradingDate() && reference > 0 && m_ranges.reference > 0)
            factor = m_benchmarkKind == BenchmarkKind::Relative
                         ? 1.0 * m_ranges.reference / reference
                         : std::pow(10, m_symbol.GetDecimalPt() - other.GetDecimalPt());
        // Existing points still contain the old factor, so they must all be made again.
        if (std::exchange(benchmark.factor, factor) != factor)
            m_basis.reset();
    }
}

bool CChartDay::UpdateBenchmarks(int event, const NyDNotify& notice)
{
    bool changed = false;
    // The event goes to every benchmark, even after one has reported a change, because |= always
    // evaluates its right side.
    for (const Benchmark& benchmark : m_benchmarks)
        changed |= benchmark.symbol->OnNyDSDataNotify(event, &notice);
    // Other changes leave the basis alone, so the next Update can just add points.
    if (changed && (event == NyDEvent::SymbolTickListChange || RestartsSymbol(event)))
        m_basis.reset();
    return changed;
}

void CChartDay::Update(int columns)
{
    m_source->Update();
    if (m_source->HasSpecialTrades())
        UpdateSkipSet();
    if (m_indicator)
        m_indicator->Update(m_symbol);
    // Must run before m_basis is replaced below, since it compares with the edition of the
    // previous Update. The new buckets are empty and are filled again from the trades.
    if (m_buckets && m_basis && m_basis->sourceEdition != m_source->GetEdition())
        m_buckets = CTickBuckets(m_buckets->GetMergeSecs());
    if (m_buckets)
        m_buckets->UpdateBuckets(GetTrades(), m_skippedTrades);
    m_ranges = {};
    m_ranges.reference = GetReferencePrice();
    UpdateBenchmarkFactors();

    // With 1000 trades and 300 columns the lightning chart starts at trade 700. From then on each
    // further trade moves the start and so restarts the curves; while the trades still fit, the
    // start stays 0.
    const Basis basis{IsLightningStyle() ? std::max(0, GetTrades().size() - columns) : 0, m_ranges.reference,
                      m_source->GetEdition(), m_skippedTrades.size()};
    // An empty m_basis differs from any basis, so the first Update and the one after a reset begin
    // anew.
    const bool beginsAnew = std::exchange(m_basis, basis) != basis;
    for (std::size_t index = 0; index < m_curves.size(); ++index) {
        if (beginsAnew)
            m_growth[index].Restart(m_curves[index], basis.firstTrade);
        m_growth[index].Grow(m_curves[index]);
    }
    MeasureRanges();
}

int CChartDay::GetReferencePrice() const
{
    const int reference = m_source->GetReferencePrice();
    // Falls back to the price of the first trade. NO_VALUE remains if there is no trade either,
    // and MeasureRanges then leaves out the price axis.
    return m_source->IsPrice(reference) ? reference : GetTrades().empty() ? NO_VALUE : GetTrades().front().price;
}

int CChartDay::GetPlaceOfTrade(int trade) const
{
    if (IsLightningStyle())
        return trade;
    const int time = GetTrades()[trade].time;
    // Rounds down to the start of the bucket or minute: 32457 becomes 32450 with buckets of 10
    // seconds and 32400 with minutes.
    return m_timeAxis.GetPlace(time - time % (m_buckets ? m_buckets->GetMergeSecs() : MINUTE));
}

int CChartDay::FindTradeForTime(int time) const
{
    const SharedSeries<Trade>& trades = GetTrades();
    const auto timeOf = [&](int index) { return trades[index].time; };
    return FindByTime(trades.size(), timeOf, time);
}

// A binary search, so the records must be in ascending order once Unroll has been applied. Of
// several records with the same time the last is found: in 100, 160, 160 a search for 160 gives 2,
// and one for 90 gives -1.
int CChartDay::FindByTime(int count, const std::function<int(int)>& timeOf, int time) const
{
    const auto indices = std::views::iota(0, count);
    const auto later = std::ranges::partition_point(
        indices, [&](int index) { return m_timeAxis.Unroll(timeOf(index)) <= m_timeAxis.Unroll(time); });
    return static_cast<int>(later - indices.begin()) - 1;
}

const Minute* CChartDay::FindMinute(const MinuteSeries& minutes, int time) const
{
    const auto timeOf = [&](int index) { return minutes[index].time; };
    const int found = FindByTime(minutes.size(), timeOf, time);
    return found < 0 ? nullptr : &minutes[found];
}
