/*
 * Runs one indicator over the day bars of a symbol, so that tests can calculate, alter and paint
 * it. The constructor sets up the key, creates the indicator, reads the history, loads a window
 * and calculates, in that order, since each step reads what the former ones left. Bars flow from
 * m_history through FillWindow into m_bars for prices and m_input for the indicator. Loading or
 * changing bars afterwards does not recalculate: the caller follows it with Calculate or
 * CalculateLast.
 */
#include "tests/indicators/TestChart.h"

#include "modules/quotes/Connection.h"
#include "modules/utility/Frequency.h"
#include "platform/drawing/Scoped.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"

namespace {

bool IsOfOptions(int dataType)
{
    return dataType == DataType::IntrinsicValue
           || (dataType >= DataType::TimeValue && dataType <= DataType::OpenInterestPutCall);
}

CString GetSymbolFor(int id)
{
    // This test comes before the category, so an indicator of order totals gets the index whatever
    // category it is listed under.
    if (const int type = GetTADataType(id); type >= DataType::OpeningOrders && type <= DataType::AverageOrders)
        return "TSE.TW";  // an index, since stocks have no order totals
    switch (FindIndicatorCategory(id).value_or(IndicatorCategory::Technical)) {
    case IndicatorCategory::Market: return "TSE.TW";
    case IndicatorCategory::Derivatives: return IsOfOptions(GetTADataType(id)) ? "TXO22200C5.TF" : "FITXN*1.TF";
    case IndicatorCategory::Warrants: return "030001.TW";
    default: return "2330.TW";
    }
}

}  // namespace

CStoppedMarket::CStoppedMarket()
    : m_services(CEmbeddedServices::Start({.settings = "Speed = 0\nClock = 20250303-090100"}))
{
    REQUIRE(NyDInitData());
    REQUIRE(LoadColorSets());
}

CStoppedMarket::~CStoppedMarket()
{
    // The body runs before the members are destroyed, so both calls still find the services that
    // m_services holds.
    CStockKey::FreeInfoData();
    NyDFiniData();
}

CTAIndexArgument GetUsualArgument(int id)
{
    constexpr int distribution = 48;  // number of an indicator that no menu offers, so it has no default parameters
    const std::map<int, TAParams> others{
        {distribution, {5, 20}},
        {IndicatorId::KD, {9, 3, 3, 2}},
        {IndicatorId::KDJ, {9, 3, 3, 1}},
        {IndicatorId::MACD, {12, 26, 9, 2}},
        {IndicatorId::Volume, {5, 10, 20, 60}},
    };
    // The argument of value_or is worked out even when it isn't needed, so the lookup must not
    // throw for an id missing from the map.
    const TADefaultParams usual =
        GetBuiltinTADefaultParams(id).value_or(TADefaultParams{others.contains(id) ? others.at(id) : TAParams{}});
    return {id, 0, usual.text, usual.params, {true, true, true, true}};
}

CTestChart::CTestChart(CTAIndexArgument argument, cstr symbol)
{
    REQUIRE(m_key.Setup(symbol.empty() ? GetSymbolFor(argument.Id) : symbol));
    m_key.LoadQuote();
    // The symbol type is known only after Setup, and CreateIndicator must already get it.
    argument.SymbolType = m_key.GetSymbolType();
    m_indicator = CreateIndicator(argument, *this);
    ReadHistory();
    Load();
    Calculate();
}

void CTestChart::ReadHistory()
{
    const int type = GetTADataType(m_indicator->GetId());
    std::map<int, TAData> records;
    if (type != 0)
        for (const TAData& record :
             m_key.GetNewTAData(type, FREQ_DAY, m_indicator->GetArgumentText(), BarKey::NEWEST, 2000))
            records[record.date] = record;
    for (const VELHistData& day : m_key.GetHistData(FREQ_DAY)) {
        KBar& bar =
            m_history.emplace_back(KBar{day.date, day.time, day.open, day.high, day.low, day.close, day.volume});
        // Records are joined to bars by date. A record without a bar is dropped, and a bar without
        // a record keeps its initial Extra.
        if (records.contains(day.date))
            bar.Extra = records[day.date].values;
    }
}

void CTestChart::Load(int barsBack, std::optional<int> before)
{
    const int end = static_cast<int>(m_history.size()) - barsBack;
    // With 500 bars, no right margin and a look-back of 100, `end` is 500, `shown` 67 and `before`
    // 100. So m_firstLoaded is 333 and m_lastSlot 502, three free places after bar 499. A short
    // history gives fewer bars, but barsBack must not exceed its length.
    const int shown = std::min(VIEW - std::max(FREE_PLACES, m_indicator->GetRightMarginBars()), end);
    m_window = {
        .view = VIEW, .shown = shown, .before = std::min(before.value_or(m_indicator->GetLookBackBars()), end - shown)};
    m_firstLoaded = end - shown - m_window.before;
    m_lastSlot = end - shown + VIEW - 1;
    FillWindow();
}

void CTestChart::FillWindow()
{
    m_bars.assign(m_history.begin() + m_firstLoaded, m_history.begin() + m_firstLoaded + GetLastBar() + 1);
    m_bars.resize(m_window.before + m_window.view);
    m_input = m_bars;
    if (GetTADataType(m_indicator->GetId()) != 0)
        for (KBar& bar : m_input)
            bar.Date = bar.Extra[0] != TA_EMPTY ? bar.Date : 0;
}

void CTestChart::ChangeLastBar()
{
    // The change goes into m_history, because FillWindow overwrites both copies from there.
    KBar& bar = m_history[m_firstLoaded + GetLastBar()];
    bar.Close = bar.High += bar.High / 20;
    bar.Volume += 1000;
    bar.Extra[0] *= bar.Extra[0] != TA_EMPTY ? 1.5 : 1;
    FillWindow();
}

void CTestChart::AppendBar()
{
    // Needs a view loaded with barsBack of at least 1, or there is no further bar to show.
    ++m_window.shown;
    FillWindow();
}

void CTestChart::KeepBars(int count)
{
    m_history.erase(m_history.begin(), m_history.end() - count);
    Load();
}

void CTestChart::PutIntoOneDay()
{
    for (int time = 0; KBar & bar : m_history) {
        // Only m_history changes here, so the window shows it after the next Load.
        bar.Date = m_history.back().Date;
        bar.Time = ++time;
    }
}

std::vector<double> CTestChart::ValuesAt(int bar) const
{
    std::vector<double> values;
    for (int series = 0; series < m_indicator->GetSeriesCount(); ++series)
        values.push_back(m_indicator->GetValue(series, bar));
    return values;
}

std::vector<InspectorRow> CTestChart::GetLegend(TALegendOptions options) const
{
    std::vector<InspectorRow> rows;
    m_indicator->GetLegendItems(m_key, GetLastBar(), rows, options);
    return rows;
}

void CTestChart::Paint(CDC& dc, const CRect& rect)
{
    const TATitleFonts fonts{CFont(FACE_FIGURES, 14), CFont(FACE_FIGURES, 14, FW_BOLD)};
    const CRect area = GetArea(rect), plot = area.Deflated(1, 1);
    TADraw draw{dc, m_key, plot, area, m_window.before, m_window.before + VIEW - 1};
    draw.barWidth = plot.Width() / VIEW - 2;
    draw.font = fonts.digits;

    dc.FillSolidRect(rect, GetChartColor(Color::ChartBG));
    dc.FrameSolidRect(area, GetChartColor(Color::ChartGrid));
    if (FindTASpec(m_indicator->GetId())->IsOverlay()) {
        // The candles come first, because they yield the price range that the indicator then draws
        // in.
        draw.prices = DrawCandles(draw);
    } else {
        m_indicator->CalcValueAxis(m_key, draw.first, draw.last, plot, fonts.digits);
        m_indicator->DrawAxisGridLines(dc, area);
        m_indicator->DrawAxisLabels(dc, {area.right + 2, area.top, rect.right, area.bottom}, fonts.digits);
    }
    m_indicator->Draw(draw);
    if (m_indicator->DrawsOnPriceChart())
        DrawCandles(draw);
    m_indicator->LayoutTitle(
        m_key, fonts, {plot.left + 2, plot.top + 1, plot.right, plot.top + 1 + fonts.text.GetHeight()}, GetLastBar());
    m_indicator->DrawTitle(dc, area);
}

TARange CTestChart::DrawCandles(const TADraw& draw) const
{
    TARange prices = m_indicator->GetValueRange(draw.first, draw.last);
    for (int bar = draw.first; bar <= GetLastBar(); ++bar)
        prices = prices.With(m_bars[bar].High).With(m_bars[bar].Low);
    // Leaves a fifth of the span free above and a twentieth below: 100 to 200 becomes 95 to 220.
    prices = {prices.max + prices.Span() / 5, prices.min - prices.Span() / 20};

    const CSeriesPainter painter(draw, *this, {draw.plot, prices});
    for (int bar = draw.first; bar <= GetLastBar(); ++bar)
        painter.DrawCandle(bar, m_bars[bar].Open, m_bars[bar].High, m_bars[bar].Low, m_bars[bar].Close);
    return prices;
}
