/*
 * Holds the data behind a K-line chart: the bars, the view on them and the indicators. LoadKData
 * fetches the bars, ApplyChartSettings creates the indicators, and Calculate then copies the bars
 * in view, with those the indicators read around them, into m_places and runs the indicators on
 * these. Afterwards UpdateLiveBars takes in new trades, redoing only the end where it can and
 * calling Calculate otherwise. A slot counts from the start of the history, a place from
 * m_firstLoaded.
 */
#include "charts/kline/model/TAObj.h"

#include "app/settings/SysParam.h"
#include "charts/kline/settings/KChartModeData.h"
#include "modules/quotes/History.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

// Returns the text that names an indicator's data series, such as the id of a compared symbol.
CString BuildIndicatorParamText(const CKChartSubSetting& setting, const CStockKey& symbol)
{
    // Ids of indicators that show a whole product, such as the positions of its large traders.
    constexpr int FIRST_OF_PRODUCT = 215, LAST_OF_PRODUCT = 236;

    const int id = setting.GetIndicatorID();
    if (id == IndicatorId::ComparedSymbol) {
        // For this indicator the parameter text is itself a symbol key. An unknown symbol gives an
        // empty text.
        const CStaticKey other(setting.Param);
        return other.IsKnown() ? fmt::format("{},{}", other.GetID().c_str(), other.GetSymbolType()) : "";
    }
    if (id >= FIRST_OF_PRODUCT && id <= LAST_OF_PRODUCT)
        return GetTADataType(id) != DataType::VolatilityIndex ? symbol.GetBaseAttr().productCode : CString();
    const TASpec* spec = FindTASpec(id);
    return spec && (spec->data.list != 0 || spec->data.type == DataType::HoldersBySize) ? setting.Param : CString();
}

bool IsOffered(int id, const CStockKey& symbol, int frequency)
{
    // A spread has no sub chart but volume. Its overlays still go through the rules below.
    if (symbol.IsSpread() && !FindTASpec(id)->IsOverlay())
        return id == IndicatorId::Volume;
    if (id == IndicatorId::ShortToMarginRatio)
        return symbol.GetExchID() != Exchange::Shanghai && symbol.GetExchID() != Exchange::Shenzhen;
    return id != IndicatorId::VolumePerTrade || CFrequencyUtility::IsDAdjustD(frequency);
}

// Replaces each missing price by another one: of the bar before, or of the bar itself.
KBar ToCleanBar(const VELHistData& record, int closeBefore, bool isSpread)
{
    // A spread is a price difference and may be zero or negative, so only NO_VALUE counts as
    // missing there.
    const auto orElse = [&](int price, int other) {
        return (isSpread ? price != NO_VALUE : price > 0) ? price : other;
    };
    // A bar without any prices thus becomes a flat one: after a close of 100, open, close, high
    // and low are all 100.
    const int open = orElse(record.open, orElse(closeBefore, record.close));
    const int close = orElse(record.close, open);
    // Taking the extremes of all four prices keeps open and close between low and high even when
    // the record contradicts itself.
    const auto [low, high] = std::minmax({open, close, orElse(record.high, close), orElse(record.low, close)});
    KBar bar{record.date, record.time, open, high, low, close, std::max(record.volume, 0.0)};
    bar.ShownDate = record.displayDate > 0 ? record.displayDate : record.date;
    return bar;
}

}  // namespace

int MapKDataFrequency(const CStockAttr& symbol, int frequency)
{
    // With the setting ShowTSEKData, a stock's bars have frequency codes of their own. These follow FREQ_NONE, in this
    // order.
    constexpr int ofOwnExchange[] = {FREQ_DAY, FREQ_WEEK, FREQ_MONTH, FREQ_QUARTER, FREQ_HALF_YEAR, FREQ_YEAR};

    const int* found = std::ranges::find(ofOwnExchange, frequency);
    if (found == std::end(ofOwnExchange) || !GetSysParam().ShowTSEKData || symbol.GetSymbolType() != SymbolType::Stock)
        return frequency;
    // The position in the list gives the code: FREQ_DAY becomes FREQ_NONE + 1, FREQ_MONTH
    // FREQ_NONE + 3.
    return FREQ_NONE + 1 + static_cast<int>(found - ofOwnExchange);
}

// Starts from nothing: ResetData also drops the indicators and the view's room and margin, so
// these must be set again before Calculate.
void CTAObj::LoadKData(const CStockKey& symbol, int frequency)
{
    ResetData(frequency);
    m_bars = {frequency, GetTradeSessions(&symbol)};
    ReloadKData(symbol);
}

void CTAObj::ReloadKData(const CStockKey& symbol)
{
    // Remembers the first bar in view by its time stamp, because slot numbers shift when the new
    // history has more or fewer old bars. A view that shows the newest bar needs no stamp;
    // SetBarCount keeps it there.
    const auto firstShown = m_view.ShowsNewestBar() ? std::nullopt : std::optional(m_bars.GetStamp(m_view.GetFirst()));
    m_lotSize = GetSharesPerCountedUnit(symbol);
    const int frequency = MapKDataFrequency(symbol, GetFrequency());
    m_bars.SetHistory(symbol.GetHistData(frequency));
    m_isWaiting = !m_bars.HasHistory() && NyDLacksHistory(symbol.GetBaseAttr().handle, frequency);
    if (symbol.GetTradingDate() == m_bars.GetToday())
        m_bars.ForgetTrades();
    if (TakesTrades())
        m_bars.Update(BarSources::Of(symbol));
    m_view.SetBarCount(GetBarCount());
    // Must follow SetBarCount, since scrolling is limited to the slots counted there.
    if (firstShown)
        m_view.ScrollTo(m_bars.FindFrom(*firstShown));
}

void CTAObj::ResetData(int frequency)
{
    m_bars = {frequency, {}};
    m_isWaiting = false;
    m_view = {};
    m_window = {};
    m_firstLoaded = 0;
    m_places.clear();
    m_overlays.clear();
    m_subCharts.clear();
}

void CTAObj::ApplyChartSettings(const CStockKey& symbol, const KChartLayout& layout, bool withOverlays)
{
    // Spreads can be zero or negative, where a logarithm does not exist.
    m_isLogScale = layout.main.Coord == PriceScale::Logarithmic && !symbol.IsSpread();

    const int type = symbol.GetSymbolType();
    m_overlays.clear();
    for (const int id : GetIndicatorIds())
        if (withOverlays && FindTASpec(id)->IsOverlay() && layout.main.IsOverlayShown(id))
            m_overlays.push_back(MakeIndicator(symbol, {id, type, {}, layout.main.GetOverlayParams(id)}));

    m_subCharts.clear();
    for (const int position : layout.GetShownPositions()) {
        const CKChartSubSetting& sub = layout.subs[position];
        const CString key = BuildIndicatorParamText(sub, symbol);
        // An unknown indicator still gets an entry, without lines and not offered. Otherwise the
        // later sub charts would move up, as GetSubChart finds them by position.
        const bool exists = FindIndicatorCategory(sub.GetIndicatorID()).has_value();
        m_subCharts.push_back(exists
                                  ? MakeIndicator(symbol, {sub.GetIndicatorID(), type, key, sub.nParam, sub.ShowLine})
                                  : Indicator{nullptr, false, {}, {}});
    }

    // The widest margin that an offered indicator asks for applies to the whole chart. It changes
    // the slots in view, so Calculate has to come after it.
    int margin = 0;
    ForEachOffered([&](Indicator& indicator) { margin = std::max(margin, indicator.lines->GetRightMarginBars()); });
    m_view.SetMargin(margin);
}

// The result can name a series more than once when several indicators use it.
std::vector<int> CTAObj::GetTickSeries() const
{
    constexpr int ORDERS_AND_TRADES = 54;

    std::vector<int> all;
    for (const std::vector<Indicator>* indicators : {&m_overlays, &m_subCharts})
        for (const Indicator& indicator : *indicators) {
            if (indicator.series && indicator.series->GetTickSeries() != 0)
                all.push_back(indicator.series->GetTickSeries());
            // This indicator reads several tick series at once, more than the single one its data
            // series can report. The check for lines skips the entries of unknown indicators.
            if (indicator.lines && indicator.lines->GetId() == ORDERS_AND_TRADES)
                all.insert(all.end(),
                           {TickSeries::Orders, TickSeries::MarketOrders, TickSeries::FundOrders,
                            TickSeries::StockOrders, TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders});
        }
    return all;
}

void CTAObj::Calculate(const CStockKey& symbol)
{
    // The order matters: the window determines m_firstLoaded, both determine which bars
    // NormaliseBars copies, and the indicators read these copies.
    m_window = CalcWindow();
    m_firstLoaded = m_view.GetFirst() - m_window.before;
    // NormaliseBars only ever sets this flag, so a full calculation has to clear it first.
    m_hasVolume = false;
    NormaliseBars(symbol, 0);
    ForEachOffered([&](Indicator& indicator) {
        indicator.lines->Calculate(symbol, PrepareInput(symbol, indicator, 0), m_view.GetLast());
    });
}

// True if new trades are added to the bars. While a chart of days or longer waits for its history they are not: today
// alone would look like a whole week.
bool CTAObj::TakesTrades() const
{
    return !m_isWaiting || !CFrequencyUtility::IsDayOrLonger(GetFrequency());
}

// Merges new trades into the bars and tells the caller how much to redraw. The short way is open
// only if the view stayed where it was and nothing before the formerly last bar changed.
CTAObj::Change CTAObj::UpdateLiveBars(const CStockKey& symbol)
{
    if (!TakesTrades())
        return Change::None;
    const int countBefore = GetBarCount();
    const std::optional<int> firstChanged = m_bars.Update(BarSources::Of(symbol));
    if (!firstChanged)
        return Change::None;

    const int firstBefore = m_view.GetFirst();
    // On charts of days or longer a new bar pushes the view along; on shorter ones it first uses
    // up the empty slots on the right.
    if (GetBarCount() != countBefore)
        m_view.SetBarCount(GetBarCount(), CFrequencyUtility::IsDayOrLonger(GetFrequency())
                                              ? CChartView::Growth::Scrolls
                                              : CChartView::Growth::FillsEmptySlots);
    const TAWindow window = CalcWindow();
    const bool hasStayed = m_view.GetFirst() == firstBefore && window.view == m_window.view;
    // With 100 bars before, a change from slot 99 on is handled below, while a change in slot 98
    // calculates everything anew.
    if (!hasStayed || *firstChanged < countBefore - 1 || GetBarCount() < countBefore || countBefore == 0) {
        Calculate(symbol);
        return Change::All;
    }

    // Has to be read before m_window is replaced. m_firstLoaded needs no update: the first slot in
    // view is the same, so the same look-back gives the same start.
    const int loadedBefore = GetLoadedCount();
    m_window = window;
    // The view is scrolled back and the change lies to the right of all loaded bars, so there is
    // nothing to calculate.
    if (SlotToPlace(*firstChanged) >= GetLoadedCount())
        return Change::LastBar;
    // Begins with the formerly last bar, not the one after it, because its prices may have changed
    // too.
    NormaliseBars(symbol, loadedBefore - 1);
    ForEachOffered([&](Indicator& indicator) {
        indicator.lines->CalculateLast(symbol, PrepareInput(symbol, indicator, loadedBefore - 1), m_view.GetLast(),
                                       GetLoadedCount() - loadedBefore);
    });
    // A newly loaded bar counts as a change of everything, even though only the end was
    // calculated.
    return GetLoadedCount() == loadedBefore ? Change::LastBar : Change::All;
}

// Returns 0 without bars. Volumes are not negative here, as ToCleanBar raises them to 0.
double CTAObj::GetHighestVolume() const
{
    double highest = 0;
    for (int place = GetFirstPlace(); place <= GetLastShownPlace(); ++place)
        highest = std::max(highest, m_places[place].Volume);
    return highest;
}

// Sub charts are numbered from 1. The result is null for other numbers and also for a sub chart
// whose indicator is unknown, so callers must check it.
CTASubBase* CTAObj::GetSubChart(int area) const
{
    return area >= 1 && area <= GetSubChartCount() ? m_subCharts[area - 1].lines.get() : nullptr;
}

bool CTAObj::IsSubChartWaiting(int area) const
{
    return area >= 1 && area <= GetSubChartCount() && m_subCharts[area - 1].IsWaiting();
}

bool CTAObj::IsWhole() const
{
    return !m_isWaiting && std::ranges::none_of(m_overlays, &Indicator::IsWaiting)
           && std::ranges::none_of(m_subCharts, &Indicator::IsWaiting);
}

CTAObj::Indicator CTAObj::MakeIndicator(const CStockKey& symbol, const CTAIndexArgument& argument) const
{
    // An indicator that is not offered still gets its lines object but no data series, and
    // ForEachOffered passes it by.
    Indicator indicator{CreateIndicator(argument, *this), IsOffered(argument.Id, symbol, GetFrequency()), {}, {}};
    if (const int dataType = GetTADataType(argument.Id); dataType != 0 && indicator.isOffered)
        indicator.series.emplace(symbol, dataType, GetFrequency(), argument.Text);
    return indicator;
}

// Visits overlays first, then sub charts. Entries without lines are never offered, so they do not
// reach the visitor.
void CTAObj::ForEachOffered(const std::function<void(Indicator&)>& visit)
{
    for (std::vector<Indicator>* indicators : {&m_overlays, &m_subCharts})
        for (Indicator& indicator : *indicators)
            if (indicator.isOffered)
                visit(indicator);
}

TAWindow CTAObj::CalcWindow()
{
    // All indicators share m_places, so the window must satisfy the one that reads furthest in
    // each direction.
    int lookBack = 0, lookAhead = 0;
    ForEachOffered([&](Indicator& indicator) {
        lookBack = std::max(lookBack, indicator.lines->GetLookBackBars());
        lookAhead = std::max(lookAhead, indicator.lines->GetLookAheadBars());
    });
    return m_view.GetWindow(lookBack, lookAhead);
}

void CTAObj::NormaliseBars(const CStockKey& symbol, int from)
{
    const bool isSpread = symbol.IsSpread();
    // Drops the places from `from` on, so that back() below is always the bar before the one being
    // added. The very first place has no such bar, even if older history exists.
    m_places.resize(from);
    for (int place = from; place < GetLoadedCount(); ++place) {
        const int closeBefore = place > 0 ? m_places.back().Close : NO_VALUE;
        m_places.push_back(ToCleanBar(m_bars[m_firstLoaded + place], closeBefore, isSpread));
        m_hasVolume |= m_places.back().Volume > 0;
    }
    // Lengthens the list with default bars where the view reaches beyond the last loaded bar.
    m_places.resize(std::max(GetLoadedCount(), GetLastPlace() + 1));
}

// Returns the chart's own bars, or for an indicator with a data series its records, aligned with
// m_places from `from` on. The reference stays tied to these members, so it is meant for use right
// away.
const TABars& CTAObj::PrepareInput(const CStockKey& symbol, Indicator& indicator, int from) const
{
    if (!indicator.series)
        return m_places;
    indicator.series->AlignTAData(symbol, m_places, from, indicator.records);
    // The live value belongs to today's bar alone. It is left out if the series does not end with
    // today or if the view is scrolled back so far that the newest bar is not loaded.
    if (const int newest = SlotToPlace(GetBarCount() - 1); m_bars.EndsWithToday() && newest < GetLoadedCount())
        indicator.series->UpdateSeriesLive(symbol, indicator.records[newest]);
    return indicator.records;
}
