/*
 * Puts into words what lies at a place of the tick chart. The row builder starts from one trade,
 * picked by the bar of the place; averages, odd lots, benchmarks and indicator values are then
 * looked up by that trade's time, so that they fit together. Prices and volumes that are not found
 * travel as NO_VALUE or NO_DOUBLE until a helper turns them into a "not available" text. The
 * functions at the end describe single trades, lines and values, and the builder uses some of them
 * too.
 */
#include "panes/tick/chart/ChartReadOut.h"

#include "panes/tick/TickKinds.h"
#include "panes/tick/chart/ChartDay.h"
#include "panes/tick/chart/ChartPicture.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_NAME = 39016;            // 商品名稱
constexpr UINT IDS_TRADE_TIME = 39132;      // 時間(成交)
constexpr UINT IDS_PRICE = 39001;           // 成交
constexpr UINT IDS_CHANGE = 40001;          // 漲跌
constexpr UINT IDS_CHANGE_PERCENT = 40002;  // 漲跌幅
constexpr UINT IDS_VOLUME = 39005;          // 單量
constexpr UINT IDS_TOTAL_VOLUME = 39006;    // 總量
constexpr UINT IDS_MINUTE_TIME = 39135;     // 時間(分鐘量)
constexpr UINT IDS_MINUTE_VOLUME = 39136;   // 分鐘量
constexpr UINT IDS_FUTURES_GAP = 63030;     // 即時價差
constexpr UINT IDS_ODD_GAP = 63031;         // 整零價差
constexpr UINT IDS_ODD_PRICE = 63032;       // 零股成交
constexpr UINT IDS_CURSOR = 39018;          // 游標
constexpr UINT IDS_AVERAGE = 40006;         // 均價
constexpr UINT IDS_INDICATOR_TIME = 39133;  // 時間(即時指標)
constexpr UINT IDS_NOT_AVAILABLE = 39129;   // N/A
constexpr UINT IDS_TRADE_LINE = 43756;      // %s 時間:%s 成交:%s 單量:%s 開:%s 高:%s 低:%s 昨收:%s 總量:%s

// Used when the place has no trade, so that the rows can be built without a test in each method;
// AddCursor is the one that checks for it.
constexpr Trade NO_TRADE{NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE, TradeSide::Neither};

// The last second of the minute: 32725 (09:05:25) becomes 32759 (09:05:59).
int EndOfMinute(int time)
{
    return time - time % 60 + 59;
}

// A field of the last record of `series` that is not later than `time`.
double FieldAt(const CChartDay& day, const CStockKey& symbol, int series, int field, int time)
{
    const auto timeOf = [&](int index) { return symbol.GetTickField(series, index, Field::Time); };
    return symbol.GetDoubleTickField(series, day.FindByTime(symbol.GetTickCurrentIndex(series), timeOf, time), field);
}

// The index of the indicator's item that the chart draws at `time`; -1: none.
int IndicatorItemAt(const CChartDay& day, int time)
{
    const std::vector<IndValueItem>& items = day.GetIndicator()->GetItems();
    const auto timeOf = [&](int index) { return items[index].time; };
    // In the minute chart an item counts for its whole minute: for a trade at 09:05:10 an item of
    // 09:05:30 is found too, which a search up to the trade's own time would miss. The lightning
    // chart compares exact times.
    return day.FindByTime(static_cast<int>(items.size()), timeOf, day.IsLightningStyle() ? time : EndOfMinute(time));
}

int GetCompareColour(int reference, int value)
{
    return reference <= 0 || value == reference ? Color::PriceNormal
           : value > reference                  ? Color::PriceUp
                                                : Color::PriceDown;
}

CString VolumeText(const CChartDay& day, double volume)
{
    if (volume == NO_DOUBLE)
        return LoadString(IDS_NOT_AVAILABLE);
    // The volume is passed twice because here it is its own measure, to match the unit that
    // follows. FormatAreaValue passes the day's highest volume instead.
    return day.GetSource().FormatVolume(volume, volume) + day.GetSource().GetVolumeUnit(volume);
}

CString TradeVolumeText(const CChartDay& day, const Trade& trade)
{
    return AreDetailsWithheld(day.GetSymbol()) ? NO_VALUE_TEXT : VolumeText(day, trade.volume);
}

IndicatorFormat FormatOfIndicator(const CChartDay& day)
{
    return GetIndicatorFormat(day.GetIndicator()->GetIndicator().GetUnit(), day.GetSymbol());
}

bool IsTrade(const CChartDay& day, int trade)
{
    return trade >= 0 && trade < day.GetTrades().size();
}

// Collects the rows for one place. It keeps references to the day, the place and the colours,
// which must outlive it. Build appends to m_rows, so a builder serves for one call; a second would
// repeat the rows.
class CRowBuilder {
public:
    CRowBuilder(const CChartDay& day, const ChartPlace& place, const CColorSet& colors)
        : m_day(day)
        , m_symbol(day.GetSymbol())
        , m_place(place)
        , m_trade(IsTrade(day, place.point.bar) ? day.GetTrades()[place.point.bar] : NO_TRADE)
        , m_colors(colors)
    {
    }

    std::vector<InspectorRow> Build()
    {
        AddTrade();
        if (m_day.IsVolumeShown())
            AddVolumes();
        AddOtherLots();
        // The cursor's row comes here for prices and volumes, but after the indicator's rows if
        // the cursor is in that area. The two conditions exclude each other, so the row cannot
        // appear twice.
        if (m_place.area != ChartArea::Indicator)
            AddCursor();
        if (m_day.HasAverage())
            AddAverage();
        for (const CChartDay::Benchmark& benchmark : m_day.GetBenchmarks())
            AddBenchmark(benchmark);
        if (m_day.GetIndicator())
            AddIndicator();
        if (m_place.area == ChartArea::Indicator)
            AddCursor();
        return m_rows;
    }

private:
    void Add(UINT labelId, cstr value, int color = Color::PriceNormal)
    {
        m_rows.push_back({LoadString(labelId), value, m_colors.GetColor(color), {}});
    }
    void AddPrice(UINT labelId, const CStockKey& symbol, int price, cstr text);
    void AddPrice(UINT labelId, const CStockKey& symbol, int price)
    {
        // Compares addresses, not contents: a caller must pass m_symbol itself to get the format
        // of the chart's source. A copy would count as another symbol.
        AddPrice(labelId, symbol, price,
                 &symbol == &m_symbol ? m_day.GetSource().FormatPrice(price) : symbol.GetPriceString(price));
    }
    double OwnField(int series, int field) const { return FieldAt(m_day, m_symbol, series, field, m_trade.time); }

    void AddTrade();
    void AddVolumes();
    void AddOtherLots();
    void AddAverage();
    void AddBenchmark(const CChartDay::Benchmark& benchmark);
    void AddIndicator();
    void AddLegendRow(cstr name, double value, IndicatorUnit unit, int line);
    void AddCursor();

    const CChartDay& m_day;
    const CStockKey& m_symbol;
    const ChartPlace& m_place;
    Trade m_trade;
    const CColorSet& m_colors;
    std::vector<InspectorRow> m_rows;
};

void CRowBuilder::AddPrice(UINT labelId, const CStockKey& symbol, int price, cstr text)
{
    // A missing price replaces even a finished text, such as that of a change, so callers need not
    // check.
    if (price == NO_VALUE)
        return Add(labelId, LoadString(IDS_NOT_AVAILABLE));
    // The chart's reference price belongs to its own symbol, so NO_VALUE is tested for the others.
    // Where the source does not accept the reference as a price, GetPriceColor chooses the colour.
    const int reference = &symbol == &m_symbol ? m_day.GetSource().GetReferencePrice() : NO_VALUE;
    const COLORREF color = m_day.GetSource().IsPrice(reference) ? GetSignColor(m_colors, price - reference)
                                                                : GetPriceColor(m_colors, &symbol, price);
    m_rows.push_back({LoadString(labelId), text, color, {}});
}

void CRowBuilder::AddTrade()
{
    const int reference = m_day.GetRanges().reference;
    Add(IDS_NAME, m_symbol.GetName());
    Add(IDS_TRADE_TIME, FormatTradeTime(m_day, m_place.point.bar));
    AddPrice(IDS_PRICE, m_symbol, m_trade.price);
    AddPrice(IDS_CHANGE, m_symbol, m_trade.price, m_day.GetSource().FormatPriceChange(m_trade.price, reference));
    AddPrice(IDS_CHANGE_PERCENT, m_symbol, m_trade.price,
             CStockAttr::GetPriceChangeRatioString(m_trade.price, reference));
}

// Adds the volumes of the trade, the day and the minute. The trade's volume is coloured by its side; for an index, by
// the change of its value.
void CRowBuilder::AddVolumes()
{
    // The first trade is compared with itself, so an index shows it in the neutral colour.
    const int before = m_place.point.bar > 0 ? m_day.GetTrades()[m_place.point.bar - 1].price : m_trade.price;
    const bool isUp = m_symbol.IsIndex() ? m_trade.price > before : m_trade.side == TradeSide::AtAsk;
    const bool isDown = m_symbol.IsIndex() ? m_trade.price < before : m_trade.side == TradeSide::AtBid;
    Add(IDS_VOLUME, TradeVolumeText(m_day, m_trade),
        isUp     ? Color::PriceUp
        : isDown ? Color::PriceDown
                 : Color::PriceNormal);
    Add(IDS_TOTAL_VOLUME, VolumeText(m_day, m_trade.totalVolume));
    if (m_day.IsLightningStyle())
        return;
    const Minute* minute = m_day.FindMinute(m_day.GetMinutes(), m_trade.time);
    Add(IDS_MINUTE_TIME, m_symbol.FormatField(Field::Time, minute ? minute->time : NO_VALUE));
    Add(IDS_MINUTE_VOLUME, VolumeText(m_day, minute ? minute->volume : NO_DOUBLE));
}

void CRowBuilder::AddAverage()
{
    const Minute* minute = m_day.FindMinute(m_day.GetMinutes(), m_trade.time);
    AddPrice(IDS_AVERAGE, m_symbol, minute ? minute->average : NO_VALUE);
}

// Adds the difference between a futures contract and its underlying, and the price of odd lots.
void CRowBuilder::AddOtherLots()
{
    if (m_day.HasFuturesGap()) {
        const double basis = OwnField(TickSeries::MinuteStatistics, Field::MinuteBasis);
        // Shown with the opposite sign: a basis of 5 appears as -5. NO_DOUBLE is passed unchanged,
        // because negated it would no longer be recognised as missing.
        Add(IDS_FUTURES_GAP, m_symbol.FormatField(Field::MinuteBasis, basis == NO_DOUBLE ? basis : -basis));
    }
    if (m_day.HasOtherLot()) {
        const int price = ToFieldValue(OwnField(TickSeries::OddMinutes, Field::MinuteClose));
        // Odd lots have a reference price of their own, so this row does not go through AddPrice,
        // which would colour it by the chart's.
        const int reference = m_symbol.GetField(Field::OddReference);
        if (price == NO_VALUE)
            Add(IDS_ODD_PRICE, LoadString(IDS_NOT_AVAILABLE));
        else
            Add(IDS_ODD_PRICE, m_symbol.GetPriceString(price), GetCompareColour(reference, price));
    }
    if (m_day.HasOddGap())
        Add(IDS_ODD_GAP,
            m_symbol.FormatField(Field::OddPriceGap, OwnField(TickSeries::OddMinutes, Field::MinuteOddPriceGap)));
}

void CRowBuilder::AddBenchmark(const CChartDay::Benchmark& benchmark)
{
    const CStockKey& other = *benchmark.symbol;
    // The other symbol's last price up to the time of the chart's trade, so that both belong to
    // the same moment. Its change is measured against its own reference.
    const int price = ToFieldValue(FieldAt(m_day, other, TickSeries::Trades, Field::Last, m_trade.time));
    Add(IDS_NAME, other.GetName(), benchmark.color);
    AddPrice(IDS_PRICE, other, price);
    AddPrice(IDS_CHANGE_PERCENT, other, price,
             CStockAttr::GetPriceChangeRatioString(price, other.GetQuote().reference));
}

void CRowBuilder::AddIndicator()
{
    const CIndValue& values = *m_day.GetIndicator();
    const IndicatorDef& indicator = values.GetIndicator();
    const int item = IndicatorItemAt(m_day, m_trade.time);
    Add(IDS_INDICATOR_TIME, m_symbol.FormatField(Field::Time, item >= 0 ? values.GetItems()[item].time : NO_VALUE),
        Color::ChartPriceEven);

    const std::vector<CString> names = GetLegendNames(indicator, m_symbol);
    const int figures = static_cast<int>(names.size()) - indicator.GetLineCount();
    for (int figure = 0; figure < figures; ++figure)
        AddLegendRow(names[figure], item >= 0 ? values.GetItems()[item].figures[figure] : NO_DOUBLE,
                     indicator.source.unit, figure);
    for (int line = 0; line < indicator.GetLineCount(); ++line)
        AddLegendRow(names.at(figures + line), item >= 0 ? values.GetValue(item, line) : NO_DOUBLE, indicator.GetUnit(),
                     line);
}

void CRowBuilder::AddLegendRow(cstr name, double value, IndicatorUnit unit, int line)
{
    const IndicatorFormat format = GetIndicatorFormat(unit, m_symbol);
    // With size 1000 and one decimal, 12340 becomes 12.3, followed by the unit's word.
    const CString text = value == NO_DOUBLE ? LoadString(IDS_NOT_AVAILABLE)
                                            : CString(FormatFixed(value / format.size, format.decimals) + format.word);
    m_rows.push_back({name, text, m_colors.GetColor(GetIndicatorLineColor(line)), {}});
}

void CRowBuilder::AddCursor()
{
    if (m_trade == NO_TRADE)
        return;
    const double value = m_place.point.value;
    // For prices this may be a percentage, while the rounded value still decides the colour.
    // Volumes are formatted anew with their unit, and an indicator's text gets its word below.
    const CString text = FormatAreaValue(m_day, m_place.area, value);
    if (m_place.area == ChartArea::Price)
        AddPrice(IDS_CURSOR, m_symbol, ToFieldValue(std::round(value)), text);
    else if (m_place.area == ChartArea::Volume)
        Add(IDS_CURSOR, VolumeText(m_day, std::round(value)));
    else
        Add(IDS_CURSOR, text + FormatOfIndicator(m_day).word);
}

}  // namespace

std::vector<InspectorRow> BuildInspectorRows(const CChartDay& day, const ChartPlace& place, const CColorSet& colors)
{
    return CRowBuilder(day, place, colors).Build();
}

CString NameLinesAt(const CChartDay& day, const ChartPicture& picture, CPoint point)
{
    CString names;
    auto benchmark = day.GetBenchmarks().begin();
    // The benchmark iterator moves on at each benchmark curve, whether the point hits it or not;
    // skipping one would shift the names of the rest. This needs the curves in the order of
    // GetBenchmarks, and no more of them than there are benchmarks.
    for (const Curve& curve : picture.curves) {
        const CString name = curve.name == CurveName::Benchmark ? (benchmark++)->symbol->GetName()
                             : curve.name == CurveName::Average ? LoadString(IDS_AVERAGE)
                             : curve.name == CurveName::Price   ? day.GetSymbol().GetName()
                                                                : CString();
        if (!name.empty() && picture.HasLineAt(curve, point))
            names += (names.empty() ? "" : "\n") + name;
    }
    return names;
}

CString DescribeTrade(const CChartDay& day, int trade)
{
    if (!IsTrade(day, trade))
        return {};
    const CChartSource& source = day.GetSource();
    // These are prices of the whole day, not those reached by the time of the trade.
    const auto priceOfDay = [&](int field) { return source.FormatPrice(source.GetDayPrice(field)); };
    const Trade& shown = day.GetTrades()[trade];
    return Format(LoadString(IDS_TRADE_LINE), day.GetSymbol().GetName(), FormatTradeTime(day, trade),
                  source.FormatPrice(shown.price), TradeVolumeText(day, shown), priceOfDay(Field::Open),
                  priceOfDay(Field::High), priceOfDay(Field::Low), priceOfDay(Field::Reference),
                  VolumeText(day, shown.totalVolume));
}

CString FormatTradeTime(const CChartDay& day, int trade)
{
    return day.GetSymbol().FormatField(Field::Time, IsTrade(day, trade) ? day.GetTrades()[trade].time : NO_VALUE);
}

CString FormatAreaValue(const CChartDay& day, int area, double value)
{
    if (area == ChartArea::Volume)
        return day.GetSource().FormatVolume(std::round(value), day.GetRanges().maxVolume);
    if (area == ChartArea::Indicator) {
        const IndicatorFormat format = FormatOfIndicator(day);
        // Uses the decimals for the cursor, not those of the legend, and leaves the unit's word to
        // the caller.
        return FormatFixed(value / format.size, format.cursorDecimals);
    }
    const int price = ToFieldValue(std::round(value));
    const int reference = day.GetRanges().reference;
    // The same condition as in FormatAxisPrice, so that the cursor shows a percentage whenever the
    // axis does.
    const bool isPercent = day.GetSettings().m_yLabel == PriceLabelMode::Percent && reference > 0;
    return isPercent ? CStockAttr::GetPriceChangeRatioString(price, reference) : day.GetSource().FormatPrice(price);
}

double GetValueAtTrade(const CChartDay& day, int area, int trade)
{
    // `trade` must be a valid index, as it is not tested here.
    const Trade& shown = day.GetTrades()[trade];
    if (area == ChartArea::Volume) {
        const Minute* minute = day.FindMinute(day.GetMinutes(), shown.time);
        // The lightning chart takes the trade's own volume, the minute chart that of the whole
        // minute, or NO_DOUBLE if the minute is not found.
        return day.IsLightningStyle() ? shown.volume : minute ? minute->volume : NO_DOUBLE;
    }
    if (area != ChartArea::Indicator)
        return shown.price;
    const int item = IndicatorItemAt(day, shown.time);
    const double value = item >= 0 ? day.GetIndicator()->GetValue(item, 0) : NO_DOUBLE;
    // Without an indicator value the result is the low end of the day's range, so a caller gets a
    // number within that range instead of NO_DOUBLE.
    return value == NO_DOUBLE ? day.GetRanges().indicatorLow : value;
}
