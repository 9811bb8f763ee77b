/*
 * Checks the chart pane from its plain functions up to its windows. The first cases call functions
 * for areas, codes and keys directly, on bare settings or none. The others use a fixture with a
 * simulated market and a page holding one pane, and drive it with commands, messages and mouse
 * input. They read the outcome from the settings, the chart's model, or the text shown. The
 * settings are the pane's own, so a case that writes to them directly then needs a command,
 * message or call that makes the chart take them up.
 */
#include "charts/kline/window/TAChartWnd.h"
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/kline/ChartAreas.h"
#include "panes/kline/KChartCommands.h"
#include "panes/kline/KChartPaneWnd.h"
#include "panes/kline/KeyBoardMap.h"
#include "tests/support/Testing.h"

namespace {

constexpr int RSI = 1001;

// Members are built in the order of their declaration, and that order matters: market and colors
// must be there before the page creates its pane, and the two references need the page. The symbol
// is sent last, from the constructor's body.
struct Fixture {
    Fixture()
    {
        SendSymbol(pane, "2330.TW");
        pane.SetFocus();
    }

    // The cast holds only while the pane shows the chart with indicators. Cases that switch to
    // another main chart use CTABaseWnd instead until they switch back.
    const CTAObj& Model() const { return static_cast<CTAChartWnd&>(pane.GetChartWnd()).GetModel(); }
    // Prices are whole hundredths, so 950 reads as 95000. There must be at least one bar.
    int LastClose() const { return Model().GetBars()[Model().GetBarCount() - 1].close; }

    CTestMarket market;
    // A member only so that the colors are loaded between the market and the page.
    bool hasColors = LoadColorSets();
    CTestPage page{{1200, 700}};
    CKChartPaneWnd& pane = static_cast<CKChartPaneWnd&>(*page.AddPane({PaneMode::KChart}).GetActivePaneWnd());
    CKChartModeData& settings = pane.GetKChartModeData();
};

// Lists the indicators from top to bottom for the current frequency, leaving out hidden
// sub-charts.
std::vector<int> ShownIndicators(CKChartModeData& settings)
{
    std::vector<int> ids;
    for (const int position : settings.GetLayout(settings.m_freq).GetShownPositions())
        ids.push_back(settings.GetSubSetting(settings.m_freq, position).GetIndicatorID());
    return ids;
}

}  // namespace

TEST_CASE("a new sub-chart goes below the focused area, and five are the most")
{
    using namespace IndicatorId;
    CKChartModeData settings;
    // Hides the middle one of Volume, MACD and KD, which leaves two sub-charts and room for three
    // more.
    settings.GetSubSetting(FREQ_DAY, 1).SubChart = false;

    CHECK(*InsertSubChart(settings) == 0);
    CHECK(ShownIndicators(settings) == std::vector<int>{RSI, Volume, KD});
    // Index 0 is the main chart, so 3 is the third sub-chart, KD at position 2. The new one goes
    // below it, to position 3, and takes the focus.
    settings.m_focusIndex = 3;
    CHECK(*InsertSubChart(settings) == 3);
    CHECK(ShownIndicators(settings) == std::vector<int>{RSI, Volume, KD, RSI});
    CHECK(GetFocusedPosition(settings) == 3);
    CHECK(InsertSubChart(settings));
    // The call before made the fifth sub-chart, so this one finds no room and returns an error.
    CHECK_FALSE(InsertSubChart(settings));
}

TEST_CASE("areas can be removed until one is left")
{
    CKChartModeData settings;
    REQUIRE(RemoveFocusedArea(settings));
    // The main chart is removed by setting its type to None; the sub-charts stay.
    CHECK(settings.GetMainChartType(FREQ_DAY) == MainChart::None);
    settings.m_focusIndex = 3;
    REQUIRE(RemoveFocusedArea(settings));
    REQUIRE(RemoveFocusedArea(settings));
    // Main chart, KD and MACD are gone by now, and the last area refuses to go.
    CHECK_FALSE(RemoveFocusedArea(settings));
    CHECK(ShownIndicators(settings) == std::vector<int>{IndicatorId::Volume});
}

TEST_CASE("codes and keys go by the keyboard type, and a drawing tool keeps most keys")
{
    using namespace KeyBoard;
    CHECK(GetCommandOfCode(SlashCodes, "/27") == KChartCommand::AddSubChart);
    CHECK(GetCommandOfCode(StarCodes, "*04") == KChartCommand::AddSubChart);
    // Covers a code of the other keyboard type, two codes without a command, and empty input; each
    // must give 0.
    for (const char* unknown : {"/27", "*27", "*23", ""})
        CHECK(GetCommandOfCode(StarCodes, unknown) == 0);

    CHECK(GetCommandOfKey(SlashCodes, {VK_F3, ChartKey::Control}, false) == KChartCommand::ShowGrid);
    // The same key with a drawing tool current: the grid command is withheld, while Page Down
    // below still works.
    CHECK(GetCommandOfKey(SlashCodes, {VK_F3, ChartKey::Control}, true) == 0);
    CHECK(GetCommandOfKey(SlashCodes, {VK_NEXT}, true) == PaneCommand::NextSymbol);
    CHECK(GetCommandOfKey(StarCodes, {VK_NEXT}, false) == 0);
}

TEST_CASE_FIXTURE(Fixture, "the chart follows trades, and catches up after its tab was hidden")
{
    market.Do("price 2330.TW 950");
    CHECK(LastClose() == 95000);

    pane.ShowWindow(SW_HIDE);
    pane.SetTabActive(FALSE);
    // A hidden tab has given up its symbol, so the next trade comes while the pane has no stock
    // key. The close of 95500 at the end shows that the pane catches up on its return.
    CHECK(pane.GetStockKey() == nullptr);
    market.Do("price 2330.TW 955");
    pane.ShowWindow(SW_SHOW);
    pane.SetTabActive(TRUE);
    CHECK(LastClose() == 95500);
}

TEST_CASE_FIXTURE(Fixture, "stepping wraps around the list; a locked symbol yields only to force")
{
    const CStockList& list = *pane.GetStockList();
    // Starting from the first symbol makes the very next step back wrap around to the last one.
    SendSymbol(pane, CString(list.GetSymbolID(0)));
    page.Run(PaneCommand::PreviousSymbol);
    CHECK(pane.GetStockKey()->GetID() == list.GetSymbolID(list.GetCount() - 1));
    page.Run(PaneCommand::NextSymbol);
    CHECK(pane.GetStockKey()->GetID() == list.GetSymbolID(0));

    settings.m_lockSymbol = true;
    // The lock stops both ways of changing the symbol, the ordinary message and the step command.
    // Only WM_FORCE_SYMBOL gets through.
    CHECK_FALSE(SendSymbol(pane, "2317.TW"));
    CHECK_FALSE(page.IsEnabled(PaneCommand::NextSymbol));
    CHECK(SendSymbol(pane, "2317.TW", WM_FORCE_SYMBOL));
    CHECK(ShowsText(pane, "鴻海"));

    // An unknown symbol is accepted when forced, but it has no bars, and that disables the export.
    CHECK(SendSymbol(pane, "NO.SUCH", WM_FORCE_SYMBOL));
    CHECK(Model().GetBarCount() == 0);
    CHECK_FALSE(page.IsEnabled(KChartCommand::Export));
}

TEST_CASE_FIXTURE(Fixture, "the value column is dragged within its limits, and goes on a shared page")
{
    const auto dragTo = [&](int x) {
        // The drag starts at the column's right edge, where the splitter begins. The result is the
        // width of column and splitter together, since the chart has the rest.
        Drag(pane, {pane.GetInspectWnd()->GetClientRect().right, 100}, {x, 100});
        return pane.GetClientRect().Width() - pane.GetChartWnd().GetClientRect().Width();
    };
    CHECK(dragTo(1000) == pane.GetClientRect().Width() / 3);
    // The mouse at 3 asks for a width of 3 - 1 = 2, which is raised to 15; the splitter adds 2.
    CHECK(dragTo(3) == 17);

    // With two panes and no zoom the chart no longer fills the page, which is what the docked
    // column depends on. The message then makes the pane lay itself out again.
    page.m_state.paneCount = 2;
    pane.SendMessage(WM_LAY_OUT_PANE);
    CHECK(pane.GetInspectWnd() == nullptr);
    CHECK(pane.GetChartWnd().GetClientRect().Width() == pane.GetClientRect().Width());
}

TEST_CASE_FIXTURE(Fixture, "scroll bar and buttons move the view")
{
    const CRect client = pane.GetClientRect();
    const int visible = Model().GetView().GetVisibleCount();
    // Hits the scroll bar in the bottom bar, away from its right end, so the view moves back from
    // the newest bar.
    Click(pane, {400, client.bottom - 12});
    CHECK_FALSE(Model().GetView().ShowsNewestBar());
    Click(pane, {client.right - 84, client.bottom - 12});
    CHECK(Model().GetView().GetVisibleCount() > visible);
    // One click on this button restores both the number of bars and the newest bar, though the
    // scrolling above had moved away from it.
    Click(pane, {client.right - 36, client.bottom - 12});
    CHECK(Model().GetView().GetVisibleCount() == visible);
    CHECK(Model().GetView().ShowsNewestBar());
}

TEST_CASE_FIXTURE(Fixture, "every indicator of the menu goes into the focused sub-chart, also a maximized one")
{
    // Index 2 is the sub-chart at position 1, which is why the model is asked for sub-chart 1
    // below.
    settings.m_focusIndex = 2;
    page.Run(KChartCommand::MagnifyArea);
    for (const int category : IndicatorCategory::IN_ORDER) {
        for (int position = 0; position < GetIndicatorCategoryInfo(category).count; ++position) {
            const TAIndexCatalogEntry entry = GetIndicatorCatalogEntry(category, position);
            INFO(entry.title);
            page.Run(entry.command);
            // Stops the case if there is no sub-chart, because the next line uses the pointer.
            REQUIRE(Model().GetSubChart(1));
            CHECK(Model().GetSubChart(1)->GetId() == entry.id);
        }
    }
    // Removing the maximized area brings back the other two and leaves out the one that held all
    // those indicators.
    page.Run(KChartCommand::RemoveArea);
    CHECK(ShownIndicators(settings) == std::vector<int>{IndicatorId::Volume, IndicatorId::KD});
}

TEST_CASE_FIXTURE(Fixture, "an indicator chosen for the main chart gets a sub-chart of its own")
{
    settings.m_focusIndex = 0;
    const auto [first, second] = std::pair(GetIndicatorCatalogEntry(IndicatorCategory::IN_ORDER[0], 0),
                                           GetIndicatorCatalogEntry(IndicatorCategory::IN_ORDER[0], 1));
    page.Run(first.command);
    // The focus is still on the main chart here, so the second indicator gets a sub-chart above
    // the first. Had the focus moved along, it would have replaced the first.
    page.Run(second.command);
    CHECK(ShownIndicators(settings)
          == std::vector<int>{second.id, first.id, IndicatorId::Volume, IndicatorId::MACD, IndicatorId::KD});
}

TEST_CASE_FIXTURE(Fixture, "the export has a titled column of plain numbers for every line, and a row for every bar")
{
    market.Do("price 2330.TW 950");
    const TextTable table = pane.GetChartWnd().ExportData();
    // One row more than the bars shown, for the titles.
    REQUIRE(std::ssize(table) == Model().GetWindow().shown + 1);
    CHECK(table[0][4] == "收盤價");
    CHECK(table.back()[0] == "2024/06/12");
    CHECK(table.back()[4] == "950.00");
    SendSymbol(pane, "0005.HK");  // the volume of 0005.HK is drawn as "14.27M", but must be exported in digits
    // The first table was exported before the symbol changed, so the loop checks the last rows of
    // both symbols.
    for (const TextRow& row : {table.back(), pane.GetChartWnd().ExportData().back()}) {
        // Column 0 holds the date, which is no number.
        for (std::size_t column = 1; column < row.size(); ++column)
            CHECK(ParseNumber<double>(row[column]));
    }
}

TEST_CASE_FIXTURE(Fixture, "a chart without a symbol falls back to the default one while its list is empty")
{
    REQUIRE(settings.m_listID.FromString("6,ALLMYSTOCKLISTS"));
    // Written directly, with no notice to the pane; the refresh message makes it look for a symbol
    // again.
    settings.m_symbolID.clear();
    pane.SendMessage(WM_REFRESH_PANE);
    CHECK(settings.m_symbolID == "2330.TW");
    CHECK(Model().GetBarCount() > 0);
}

TEST_CASE_FIXTURE(Fixture, "each kind of main chart gets its window, and the indicators come back with the candles")
{
    const int areas = pane.GetChartWnd().GetAreaCount();
    const int bars = Model().GetBarCount();
    for (const auto& [command, key] : {std::pair{8608, "3"}, {8609, "4"}, {8610, "5"}}) {
        CAPTURE(command);
        page.Run(command);
        // Fetched anew after each command, because another kind of main chart has another window.
        CTABaseWnd& chart = pane.GetChartWnd();
        CHECK(chart.GetAreaKey(0) == key);
        REQUIRE(chart.GetAreaCount() == 1);
        REQUIRE(chart.GetBarCount(0) > 10);

        // A drawing keeps the date and time of a point, which must lead back to its bar.
        const CToolLogicPoint last = chart.GetBar(0, chart.GetBarCount(0) - 1);
        CHECK(chart.FindBar(0, last.date, last.time) == last.bar);
        // Goes from bar and value to a pixel and back. The bar must be exact, but the value may
        // differ by half a percent, as a pixel stands for a whole range of prices.
        const auto clicked = chart.PointToLogical(0, chart.LogicalToPoint({0, last}));
        REQUIRE(clicked);
        CHECK(clicked->point.bar == last.bar);
        CHECK(clicked->point.value == doctest::Approx(last.value).epsilon(0.005));
    }
    // Back to the candles, whose areas and bars must match the numbers noted at the start.
    page.Run(KChartCommand::FirstMainChart + 1);
    CHECK(pane.GetChartWnd().GetAreaCount() == areas);
    CHECK(Model().GetBarCount() == bars);
}

TEST_CASE_FIXTURE(Fixture, "the dual-axis chart follows the compared symbol's trades, and does without one")
{
    // Collects the values the chart reports for its last bar. The chart is fetched on each call,
    // so the function still works after its window has been replaced.
    const auto describe = [&] {
        CTABaseWnd& chart = pane.GetChartWnd();
        std::vector<CString> values;
        for (const InspectorRow& row : chart.BuildToolTexts({0, chart.GetBar(0, chart.GetBarCount(0) - 1)}))
            values.push_back(row.value);
        return values;
    };
    settings.SetCompareSymbol("2317.TW");
    page.Run(8609);
    const CStockKey& compared = *pane.GetChartWnd().GetSecondStockKey();
    // A price at the lower limit is not yet among the values, as the next line checks. Once it is
    // traded, it can only come from that trade.
    const CString price = compared.GetPriceString(compared.GetQuote().limitDown);
    CHECK(std::ranges::count(describe(), price) == 0);
    market.Do("price 2317.TW " + price + " 1");
    CHECK(std::ranges::count(describe(), price) == 2);  // the new price is shown both as the low and as the close

    const size_t rowsOfTwo = describe().size();
    for (const char* other : {"2330.TW", "NOSUCH.TW"}) {
        settings.SetCompareSymbol(other);
        pane.OnFontChanged();
        // One row is shared and the others come once per symbol. With 11 rows for two symbols, (11
        // + 1) / 2 = 6 remain for one: the shared row and five more. Comparing with its own symbol
        // or an unknown one must give that.
        CHECK(describe().size() == (rowsOfTwo + 1) / 2);
    }
}

TEST_CASE_FIXTURE(Fixture, "the dual-axis chart tells that the compared line is on its way")
{
    // The delay must be set before the compared symbol is asked for, or its data could be there
    // before the text is checked.
    market.Do("delay data 60000");
    settings.SetCompareSymbol("2317.TW");
    page.Run(8609);
    CHECK(ShowsText(pane.GetChartWnd(), "台積電(2330)"));
    CHECK(ShowsText(pane.GetChartWnd(), "資料讀取中"));
    market.Do("delay data 0");
    // With the delay gone the data arrives, and the notice must go without another command.
    CHECK_FALSE(ShowsText(pane.GetChartWnd(), "資料讀取中"));
}

TEST_CASE_FIXTURE(Fixture, "a box so small that there are millions still gives a chart")
{
    settings.SetInAllMainSettings(&CKChartMainSetting::OX, {0, 0, 0});
    page.Run(8608);
    CTABaseWnd& chart = pane.GetChartWnd();
    for (const UINT code : {SB_TOP, SB_BOTTOM}) {
        chart.OnVScroll(code, 0);
        // Paints at once at each end of the range, so that the drawing is tested with millions of
        // rows, not just the scrolling.
        chart.UpdateWindow();
    }
    // After SB_BOTTOM even the value at the top lies below the last column's low, so the view
    // really did move.
    CHECK(chart.YToValue(0, 0) < chart.GetBar(0, chart.GetBarCount(0) - 1).low);
}

TEST_CASE_FIXTURE(Fixture, "the rows of boxes follow the columns that are scrolled into view")
{
    page.Run(8608);
    CTABaseWnd& chart = pane.GetChartWnd();
    // Scrolling back by the number of all columns brings the oldest one to the left edge.
    chart.ScrollBars(-chart.GetBarCount(0));
    const CRect area = chart.GetAreaRect(0);
    const double top = chart.YToValue(0, area.top), bottom = chart.YToValue(0, area.bottom);
    // The column at the right edge, or the last one if the columns end before it.
    const int newest = std::min(chart.XToBar(0, area.right - 2), chart.GetBarCount(0) - 1);
    CHECK(chart.XToBar(0, area.left + 1) == 0);
    // Together with the next check this means that the column's range overlaps the values in view,
    // so part of it is visible.
    CHECK(chart.GetBar(0, newest).low <= top);
    CHECK(chart.GetBar(0, newest).high >= bottom);
}

TEST_CASE_FIXTURE(Fixture, "the value column keeps its figures when the page is refreshed")
{
    // Makes sure the figures are there at first; otherwise the check after the refresh would say
    // nothing about keeping them.
    REQUIRE(ShowsText(*pane.GetInspectWnd(), "收"));
    page.SendMessageToDescendants(WM_REFRESH_PANE);
    CHECK(ShowsText(*pane.GetInspectWnd(), "收"));
}

TEST_CASE_FIXTURE(Fixture, "slicing brings back a maximized chart's areas, up to six")
{
    page.Run(KChartCommand::MagnifyArea);
    page.Run(KChartCommand::NineAreas);
    // Nine areas are asked for, but the sub-charts stop at their highest number, five, which makes
    // six with the main chart.
    CHECK(ShownIndicators(settings).size() == KChartLayout::INDICATOR_POSITIONS);
    page.Run(KChartCommand::OneArea);
    // With a single area only the main chart is left.
    CHECK(ShownIndicators(settings).empty());
}
