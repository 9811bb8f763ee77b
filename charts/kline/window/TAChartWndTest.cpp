/*
 * Drives a K-line chart in a simulated market and checks what the user would see. Each case makes
 * the market before the chart, sends it text commands such as trades, time steps or delayed data,
 * and works the chart with settings, mouse and keys. The checks then read the painted text, the
 * model, the scroll bar or the picture. Comparing the live picture with a full repaint shows
 * whether the chart invalidated enough after a trade.
 */
#include "app/settings/SysParam.h"
#include "charts/kline/testing/TestKChart.h"
#include "modules/lists/SymbolTableMgr.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "platform/core/Calendar.h"
#include "platform/windows/WindowPicture.h"
#include "tests/support/Testing.h"
#include "ui/grid/QuoteCell.h"

namespace {

constexpr int RSI = 1001;

// Returns copies, so that they can be compared after the chart has loaded its bars again. A short
// series gives fewer than `count`.
std::vector<VELHistData> GetNewestBars(const CKBarSeries& bars, int count)
{
    std::vector<VELHistData> newest;
    for (int bar = std::max(bars.GetCount() - count, 0); bar < bars.GetCount(); ++bar)
        newest.push_back(bars[bar]);
    return newest;
}

// Pixels in which the chart differs from one that is painted anew.
int CountStalePixels(CTestKChart& chart)
{
    // This picture must be taken before Invalidate, because it holds what partial repainting has
    // left on the screen.
    const CBitmap live = TakeClientPicture(chart.m_chart);
    chart.m_chart.Invalidate();
    const CBitmap anew = TakeClientPicture(chart.m_chart);
    int count = 0;
    for (int y = 0; y < live.GetSize().cy; ++y)
        for (int x = 0; x < live.GetSize().cx; ++x)
            count += live.GetPixel({x, y}) != anew.GetPixel({x, y});
    return count;
}

// Counts back from the newest bar: with 100 bars, 0 means bar 99 and 5 means bar 94. The point
// lies halfway up the area.
CPoint PointOf(const CTestKChart& chart, int barsBack, int area = 0)
{
    const int bar = chart.GetBars().GetCount() - 1 - barsBack;
    return {chart.m_chart.BarToX(area, bar), chart.m_chart.GetAreaRect(area).CenterPoint().y};
}

}  // namespace

TEST_CASE("a new chart shows candles with four averages, volume, MACD and KD")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    market.Do("price 2330.TW 950");
    KeepPicture(chart, "kline-day");
    // The change follows from a reference price of 940: 950 - 940 = 10, and 10 / 940 is 1.06%.
    for (const char* text :
         {"台積電(2330)", "日線圖", "2024/06/12", "950.00", "+10.00(+1.06%)", "SMA60", "成交量", "MACD9", "K(9,3)"}) {
        INFO(text);
        CHECK(ShowsText(chart, text));
    }

    // In the narrow window the title of a halted symbol must keep the halt sign and the close,
    // while the high gives way.
    market.Do("halt 2330.TW 1");
    chart.m_chart.MoveWindow({0, 0, 520, 400});
    CHECK(ShowsText(chart, "停"));
    CHECK(ShowsText(chart, "收"));
    CHECK_FALSE(ShowsText(chart, "高"));
}

TEST_CASE("a low chart keeps its candles high, and names the sub-charts that lack room")
{
    CTestMarket market;
    CTestKChart chart("2330.TW", FREQ_DAY, {900, 340});
    KeepPicture(chart, "kline-low");
    // The price area and the first sub-chart keep a least height. The sub-charts that no longer
    // fit are named in the text checked below.
    CHECK(chart.m_chart.GetAreaRect(0).Height() >= 140);
    CHECK(chart.m_chart.GetAreaRect(1).Height() >= 64);
    CHECK(ShowsText(chart, "+MACD +KD"));
}

TEST_CASE("every frequency ends with the last trade")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    // The price rises by one for each frequency, starting at 931, so a last bar left over from the
    // frequency before would fail the check.
    for (int price = 930; const auto& row : CFrequencyUtility::ALL) {
        INFO(row.code);
        chart.ShowFrequency(row.code);
        market.Do(fmt::format("price 2330.TW {}", ++price));
        KeepPicture(chart, fmt::format("kline-frequency-{}", int{row.code}));
        const VELHistData last = GetNewestBars(chart.GetBars(), 1).at(0);
        CHECK(last.date == CTestMarket::TODAY);
        // Bars hold prices in hundredths: a trade at 931 gives a close of 93100.
        CHECK(last.close == price * 100);
        CHECK(chart.m_chart.GetModel().GetView().ShowsNewestBar());
        // The price area and three sub-charts.
        CHECK(chart.m_chart.GetAreaCount() == 4);
    }
}

TEST_CASE("the history of a stock's own exchange is asked for by its own codes")
{
    CTestMarket market;
    CTestKChart chart("2330.TW", FREQ_QUARTER);
    const std::vector<VELHistData> before = GetNewestBars(chart.GetBars(), 10);
    // With the setting off, the quarter keeps its own code.
    CHECK(MapKDataFrequency(chart.m_symbol, FREQ_QUARTER) == FREQ_QUARTER);

    GetSysParam().ShowTSEKData = true;
    chart.m_chart.ReloadSymbol();
    // With the setting on, only the code of the request changes. Five minutes, and the days of the
    // index, keep theirs, and the bars that arrive must equal those read before.
    CHECK(MapKDataFrequency(chart.m_symbol, FREQ_QUARTER) == 28);
    CHECK(MapKDataFrequency(chart.m_symbol, FREQ_5_MIN) == FREQ_5_MIN);
    CHECK(MapKDataFrequency(CStaticKey("TSE.TW"), FREQ_DAY) == FREQ_DAY);
    CHECK(GetNewestBars(chart.GetBars(), 10) == before);
    // The setting is shared by the whole program, so it must be put back for the cases that
    // follow.
    GetSysParam().ShowTSEKData = false;
}

TEST_CASE("a total that counts from the newest bar shifts as a whole with each trade")
{
    constexpr int OBV = 2002, ORIGIN_PERIOD = 300;

    CTestMarket market;
    CTestKChart chart("2330.TW");
    // Makes the newest bar's index plus this setting a multiple of 300. With 1000 bars, 999 % 300
    // is 99, the setting becomes 201, and 999 + 201 = 1200.
    chart.m_settings.m_nullSize = ORIGIN_PERIOD - (chart.GetBars().GetCount() - 1) % ORIGIN_PERIOD;
    chart.m_settings.m_statusIdx = 21;
    chart.ShowOnly({OBV});
    const CTAObj& model = chart.m_chart.GetModel();
    // Reads the indicator `bars` places before the last one shown; 0 is the newest bar.
    const auto valueBack = [&](int bars) {
        return model.GetSubChart(1)->GetValue(0, model.GetLastShownPlace() - bars);
    };
    // 950 lies above the previous close of 940 and 930 below it, so the day's volume counts once
    // as a rise and once as a fall.
    for (const auto& [price, direction] : {std::pair{950, 1}, {930, -1}}) {
        market.Do(fmt::format("price 2330.TW {} 7", price));
        CHECK(valueBack(0) == 0);
        // The newest value is fixed at 0, so today's volume appears with the opposite sign in the
        // bar before. After a rise on a volume of 500 that bar reads -500. Each trade thus moves
        // the older values too, and the whole line has to be repainted.
        CHECK(valueBack(1) == -direction * chart.m_symbol.GetQuote().totalVolume);
        CHECK(CountStalePixels(chart) == 0);
    }
}

TEST_CASE("the minute turns although the symbol does not trade")
{
    CTestMarket market;
    CTestKChart chart("030001.TW", FREQ_1_MIN);
    // Trading at the reference price gives the symbol a quote; after that only the clock goes on.
    market.Do("price 030001.TW " + chart.m_symbol.GetPriceString(chart.m_symbol.GetQuote().reference));
    market.Do("step 60");
    // Makes sure that no trade came after the minute turned. The 10:01 in the title can then come
    // only from the clock.
    REQUIRE(chart.m_symbol.GetQuote().time < Hms(100100));
    CHECK(ShowsText(chart, "12日 10:01"));
}

TEST_CASE("with any indicator, repainting only what a tick changed gives the picture of a full repaint")
{
    CTestMarket market;
    CTestKChart chart("2330.TW", FREQ_DAY, {360, 240});
    chart.m_settings.m_showHighLowPrice = true;
    for (int turn = 0; const int id : GetIndicatorIds()) {
        INFO(id);
        const bool isOverlay = FindTASpec(id)->IsOverlay();
        // Starts from the default overlays again, so the overlay of the turn before does not stay
        // on the chart.
        chart.GetLayout().main = CKChartModeData().GetMainSetting(FREQ_DAY);
        if (isOverlay)
            chart.GetLayout().main.ShowOverlay(id, true);
        // An overlay is drawn in the price area, so volume fills the sub-chart; any other
        // indicator is the sub-chart itself.
        chart.ShowOnly({isOverlay ? IndicatorId::Volume : id});
        // Paints what the change of settings has left invalid. Otherwise the next picture would
        // repaint the whole window and hide a rectangle that the trade failed to invalidate.
        chart.UpdateWindow();
        CHECK(chart.m_chart.GetModel().GetSubChart(1) != nullptr);

        // Odd turns trade at 935 and even ones at 948, so the price moves both up and down between
        // turns.
        market.Do(fmt::format("price 2330.TW {} 50", ++turn % 2 ? 935 : 948));
        CHECK(CountStalePixels(chart) == 0);
    }
}

TEST_CASE("minute and tick charts stay right while bars come")
{
    CTestMarket market;
    for (const int frequency : {FREQ_TICK, FREQ_1_MIN}) {
        CTestKChart chart("2330.TW", frequency, {500, 400});
        // Thirty steps of 10 seconds make five minutes, so new minute bars begin while the chart
        // repaints piece by piece.
        for (int step = 0; step < 30; ++step) {
            market.Do("step 10");
            chart.UpdateWindow();
        }
        CHECK(chart.m_chart.GetModel().GetView().ShowsNewestBar());
        CHECK(CountStalePixels(chart) == 0);

        // In a view of older bars the first slot must stay where it is while new bars come,
        // although the scroll bar's range grows.
        chart.m_chart.ScrollBars(-100);
        const auto before = chart.m_scrollBar;
        market.Do("step 300");
        CHECK(chart.m_scrollBar.first == before.first);
        CHECK(chart.m_scrollBar.slots > before.slots);
    }
}

TEST_CASE("scrolling and zooming keep the view inside the history and a bar's values as they are")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    CTAChartWnd& window = chart.m_chart;
    // A reference, so the checks below read the scroll bar as the last command left it.
    const auto& bar = chart.m_scrollBar;
    const ChartPlace place{0, window.GetBar(0, bar.first + 1)};
    const auto texts = window.BuildToolTexts(place);
    // Three empty places follow the newest bar.
    CHECK(bar.slots == chart.GetBars().GetCount() + 3);

    // The view moves but the place keeps its bar, so its texts must not depend on what is in view.
    window.OnScroll(SB_PAGELEFT, 0);
    window.ScrollBars(5);
    CHECK(window.BuildToolTexts(place) == texts);

    // Copies taken before zooming: the right edge must stay where it is while more bars come in on
    // the left.
    const int last = bar.first + bar.visible, visible = bar.visible;
    window.OnPaneCommand(ChartCommand::MoreBars);
    CHECK(bar.visible > visible);
    CHECK(bar.first + bar.visible == last);

    CHECK(window.OnChartKey(VK_HOME));
    CHECK(bar.first == 0);
    // Turning the wheel down from the oldest bar leads to newer ones.
    TurnWheel(window, {300, 150}, -1);
    CHECK(bar.first > 0);
    window.OnPaneCommand(ChartCommand::DefaultBarWidth);
    CHECK(bar.first == bar.slots - visible);

    // Trades must be taken in windows without any area, too narrow or too low. Back at 900 by 600,
    // the view must show as many bars as before and still end at the newest.
    for (const CSize size : {CSize(0, 0), CSize(30, 700), CSize(700, 90), CSize(900, 600)}) {
        window.MoveWindow({CPoint(), size});
        market.Do("step 2");
        chart.UpdateWindow();
    }
    CHECK(bar.first == bar.slots - visible);
}

TEST_CASE("areas are resized by their dividers, focused, maximized and edited")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    CTAChartWnd& window = chart.m_chart;
    const CRect main = window.GetAreaRect(0);
    // The price area is twice as high as a sub-chart, give or take the rounding of pixels.
    CHECK(std::abs(main.Height() - 2 * window.GetAreaRect(1).Height()) <= 2);

    Drag(window, {200, main.bottom}, {200, main.bottom - 50});
    // Lays the chart out again, which shows that the dragged height was stored and not just drawn.
    window.OnSettingsChanged();
    CHECK(window.GetAreaRect(0).bottom == main.bottom - 50);

    // Focuses the second sub-chart, MACD. The first call below maximizes it, so the averages of
    // the price area disappear; the second restores all areas, with focus and divider as they
    // were.
    Click(window, PointOf(chart, 5, 2));
    window.OnSubChartsChanged();
    CHECK(ShowsText(chart, "MACD9"));
    CHECK_FALSE(ShowsText(chart, "SMA5"));
    window.OnSubChartsChanged();
    CHECK(chart.m_settings.m_focusIndex == 2);
    CHECK(window.GetAreaRect(0).bottom == main.bottom - 50);

    // Double-clicking a title row asks the host to edit that area, and KD is in the third
    // sub-chart.
    DoubleClick(window, FindPaintedText(window, "K(9,3)").value().rect.CenterPoint());
    CHECK(chart.m_editedArea == 3);
    Click(chart, {128, 36});
    CHECK(chart.m_commands.back().id == CFrequencyUtility::SwitchKChartPopupID(FREQ_WEEK));

    window.MoveWindow({0, 0, 900, 300});  // too low for all sub-charts
    REQUIRE(window.GetAreaRect(3).IsRectEmpty());
    const int bottom = window.GetAreaRect(0).bottom;
    // The divider must follow the mouse even when some sub-charts have no room. One pixel of
    // rounding is allowed.
    Drag(window, {200, bottom}, {200, bottom - 20});
    window.OnSettingsChanged();
    CHECK(std::abs(window.GetAreaRect(0).bottom - (bottom - 20)) <= 1);
}

TEST_CASE("the inspector reads the bar under the mouse, and drawings keep to their bars")
{
    CTestMarket market;
    CTestKChart chart("2330.TW", FREQ_WEEK, {1100, 700});
    CTAChartWnd& window = chart.m_chart;
    // Leaves room on the left for the inspector column, which is 163 pixels wide.
    window.MoveWindow({165, 0, 1100, 700});
    chart.m_column.Create(&chart, 2);
    chart.m_column.MoveWindow({0, 0, 163, 700});
    window.OnSettingsChanged();
    // With no mouse over the chart, the column describes the newest bar in view.
    CHECK(ShowsText(chart.m_column, "2024/06/12"));

    window.GetToolMgr()->SetCurrentTool(Tool::Segment);
    Drag(window, PointOf(chart, 40), PointOf(chart, 0) - CSize(0, 60));
    // Back to the pointer, so that the mouse actions below do not draw another segment.
    window.GetToolMgr()->SetCurrentTool(Tool::Pointer);
    REQUIRE(window.GetDrawings().GetCount() == 1);

    DoubleClick(window, PointOf(chart, 1, 3));
    // One bar back from Wednesday 2024/06/12 is the week before, whose bar carries its last
    // trading day, Friday 06/07. The chart and the column must agree on it.
    MoveMouse(window, PointOf(chart, 1) + CSize(0, 40));
    CHECK(ShowsText(window, "2024/06/07"));
    CHECK(ShowsText(chart.m_column, "2024/06/07"));
    KeepPicture(chart, "kline-inspector");

    market.Do("time 20240613-090100");
    // The next day belongs to the same week, so a drawing fixed to 06/12 must still find the
    // newest bar.
    CHECK(window.FindBar(0, 20240612, 0) == chart.GetBars().GetCount() - 1);
    chart.ShowSymbol("2317.TW");
    // Drawings belong to their symbol and do not follow the chart to another one.
    CHECK(window.GetDrawings().GetCount() == 0);
}

TEST_CASE("ex-dividend days are marked and explained")
{
    CTestMarket market;
    CTestKChart chart("2330.TW", FREQ_WEEK);
    chart.m_settings.m_showDR = chart.m_settings.m_showHighLowPrice = true;
    chart.m_settings.SetCoordAll(PriceScale::Logarithmic);
    chart.m_colors.ApplyStyle(CColorSet::STYLE_WHITE);
    chart.GetLayout().main.bBBand = chart.GetLayout().main.bIKH = true;
    chart.ShowOnly({IndicatorId::Volume, RSI});
    KeepPicture(chart, "kline-white");

    const int date = chart.m_symbol.GetDBItems(DBBlock::ExRights).back().date;
    // In a weekly chart the event's day need not be the date of a bar, so Find must return the
    // week that holds it.
    const int slot = chart.GetBars().Find({date, 0}).value();
    const CPoint high(chart.m_chart.BarToX(0, slot), chart.m_chart.ValueToY(0, chart.GetBars()[slot].high));
    // The mark sits just above the bar's high, so the mouse goes 8 pixels above it.
    MoveMouse(chart.m_chart, high - CSize(0, 8));
    CWnd* tip = CWnd::FromHandleAs<CBalloonHelp>(CWnd::GetTopLevelWindows().front());
    REQUIRE(tip);
    // The balloon gives the day of the event itself, not the date of the weekly bar.
    CHECK(ShowsText(*tip, "日:" + CTime(date, 0).Format("%Y/%m/%d")));
}

TEST_CASE("a day's volume reads as in a quote table, whatever unit the market trades in")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    for (const char* id : {"2330.TW", "7801.TE", "0005.HK"}) {
        chart.ShowSymbol(id);
        market.Do("step 3");
        // The text of the quote table's own cell is the measure, so title and table must turn the
        // volume into the same unit.
        const CString volume = MakeQuoteCell(id, &chart.m_symbol, Field::TotalVolume, chart.m_colors).text;
        INFO(volume);
        // Without a volume above zero, two empty figures could agree and prove nothing.
        CHECK(chart.m_symbol.GetField(Field::TotalVolume) > 0);
        CHECK(ShowsText(chart, volume));
    }
}

TEST_CASE("any kind of symbol and chart can be shown")
{
    CTestMarket market;
    CTestKChart chart("TSE.TW");
    for (int type = 0; const char* id : {"TSE.TW", "FITXN*1.TF", "030001.TW", "0050.TW", "nothing"}) {
        // Matched to the symbols by position, so each symbol is shown with its own chart type. The
        // fifth symbol does not exist.
        constexpr int types[] = {MainChart::CloseLine, MainChart::OhlcBars, MainChart::Candles, MainChart::None,
                                 MainChart::Candles};
        INFO(id);
        chart.m_settings.SetMainChartTypeAll(types[type++]);
        chart.ShowSymbol(id);
        chart.ShowOnly({IndicatorId::Volume, 5, IndicatorId::ComparedSymbol, 104});
        market.Do("step 3");
        KeepPicture(chart, fmt::format("kline-symbol-{}", type));
        // The volume title must be there for a known symbol and absent for an unknown one.
        CHECK(ShowsText(chart, "成交量") == chart.m_symbol.IsKnown());
    }
}

TEST_CASE("a futures spread is drawn below zero too, and has volume as its only sub-chart")
{
    CTestMarket market;
    const auto symbols = GetStockMgr()->GetSymbolTableMgr().Search({"FITX"});
    const auto spread =
        std::ranges::find_if(symbols, [](const SharedAttr& attr) { return CStockAttr(attr).IsSpread(); });
    // The case needs a spread in the symbol table and stops here if there is none.
    REQUIRE(spread != symbols.end());
    CTestKChart chart((*spread)->id);
    // A logarithm exists only for prices above zero, so the price of -20 below tests that the
    // chart still finds a scale for it.
    chart.m_settings.SetCoordAll(PriceScale::Logarithmic);
    chart.m_chart.OnSettingsChanged();
    market.Do("price " + (*spread)->id + " -20");
    KeepPicture(chart, "kline-spread");
    // The last price must lie inside the price area, not beyond its edge.
    CHECK(chart.m_chart.GetAreaRect(0).PtInRect({100, chart.m_chart.ValueToY(0, chart.m_symbol.GetQuote().last)}));
    CHECK(chart.m_chart.GetModel().GetSubChart(1)->GetSeriesSize() > 0);
    // The second sub-chart exists but has no values, as a spread has only volume.
    CHECK(chart.m_chart.GetModel().GetSubChart(2)->GetSeriesSize() == 0);
    chart.ShowFrequency(FREQ_WEEK);
    // Spreads have no weekly chart: all areas go, and a notice takes their place.
    CHECK(chart.m_chart.GetAreaCount() == 0);
    CHECK(ShowsText(chart, "本商品不提供此圖"));
}

TEST_CASE("a name too long for the title loses its code, then its end")
{
    CTestMarket market;
    // From wide to narrow: the name with its code, the name alone, then the name cut short with
    // dots.
    const std::pair<int, const char*> cases[] = {{400, "台指近月(FITXN*1)"}, {120, "台指近月"}, {70, "台指..."}};
    for (const auto& [width, name] : cases) {
        CTestKChart chart("FITXN*1.TF", FREQ_DAY, {width, 300});
        CHECK(FindPaintedText(chart, name));
    }
}

TEST_CASE("a title tells that it leaves figures out, and keeps price and change longest")
{
    CTestMarket market;
    // The dots may appear only when figures are left out. The percent sign and bracket end the
    // change, which must be there at both widths.
    for (const auto& [width, isCut] : {std::pair{1200, false}, {600, true}}) {
        CTestKChart chart("2330.TW", FREQ_DAY, {width, 300});
        CHECK(FindPaintedText(chart, "...").has_value() == isCut);
        CHECK(ShowsText(chart, "%)"));
    }
}

TEST_CASE("the name in the title turns into a box that takes another symbol")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    MoveMouse(chart.m_chart, chart.m_chart.GetTitleHotRect().CenterPoint());
    // The box opens only after the mouse has rested on the name, so the test waits until a child
    // of the chart has the focus.
    REQUIRE(PumpUntil([&] { return chart.m_chart.IsChild(CWnd::GetFocus()); }));
    KeepPicture(chart, "kline-symbol-box");
    // Typed without its market; the box must complete it to 2317.TW.
    TypeText("2317");
    PressKey(VK_RETURN);
    REQUIRE(PumpUntil([&] { return chart.m_settings.m_symbolID == "2317.TW"; }));
    CHECK(ShowsText(chart, "鴻海(2317)"));
    // After the entry the focus must return to the pane, which handles the keys.
    CHECK(chart.HasFocus());
}

TEST_CASE("an indicator tells that its figures are on their way")
{
    constexpr int FOREIGN_INVESTORS = 41;
    CTestMarket market;
    CTestKChart chart("2330.TW");
    // The delay starts after the chart has its bars, so only the figures of the new indicator are
    // late. The export stays empty until they arrive, even though the bars are there.
    market.Do("delay data 60000");
    chart.ShowOnly({IndicatorId::Volume, FOREIGN_INVESTORS});
    CHECK(chart.GetBars().GetCount() > 100);
    CHECK(ShowsText(chart, "資料讀取中"));
    CHECK(chart.m_chart.ExportData().empty());
    market.Do("delay data 0");
    CHECK_FALSE(ShowsText(chart, "資料讀取中"));
    CHECK(chart.m_chart.ExportData().size() > 100);
}

TEST_CASE("today's trades never pass for a chart whose history is still on its way")
{
    CTestMarket market;
    // Here the delay starts before the chart exists, so the history itself is late.
    market.Do("delay data 60000");
    CTestKChart chart("2330.TW", FREQ_WEEK);
    market.Do("step 10");
    CHECK(ShowsText(chart, "資料讀取中"));
    CHECK(ShowsText(chart, "台積電(2330)"));
    CHECK_FALSE(ShowsText(chart, "收"));
    // Today's trades alone would look like a complete week, so no weekly bar is made from them.
    CHECK(chart.GetBars().GetCount() == 0);

    CTestKChart minutes("2330.TW", FREQ_5_MIN);
    const int today = minutes.GetBars().GetCount();
    CHECK(today > 0);
    // Minute bars of today may be shown before the history arrives. The upper bound shows that no
    // earlier day is among them, and the notice and the empty export tell that they are not the
    // whole chart.
    CHECK(today <= 54);
    CHECK(ShowsText(minutes, "資料讀取中"));
    CHECK(minutes.m_chart.ExportData().empty());

    market.Do("delay data 0");
    // Once the data arrives, both charts must replace the notice with the full history without
    // being asked again.
    for (CTestKChart* one : {&chart, &minutes}) {
        CHECK_FALSE(ShowsText(*one, "資料讀取中"));
        CHECK(one->GetBars().GetCount() > 100);
    }
}
