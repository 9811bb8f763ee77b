/*
 * Tests the pane of charts in a test page with a test market. The fixture applies a list and a
 * grid as a settings dialog would, then the tests send keys, symbols or market commands and look
 * at the view's charts, scale and texts, and at the live settings. The last test needs no window
 * and checks only how an address is read.
 */
#include "market/testing/TestMarket.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/multichart/MultiChartPaneWnd.h"
#include "tests/support/Testing.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

struct Fixture {
    void Show(cstr symbols, int columns, int rows)
    {
        // A copy is edited, because ApplyModeData compares the new settings with the live ones.
        CMultiChartModeData edited = settings;
        REQUIRE(edited.m_listID.FromString(std::to_string(static_cast<int>(ListType::Symbols)) + "," + symbols));
        edited.m_col = columns;
        edited.m_row = rows;
        pane.ApplyModeData(&edited);
    }

    CTestMarket market;
    // Stands before `page` because members are initialised in this order: the colours are loaded
    // before a window can ask for them.
    bool hasColors = LoadColorSets();
    CTestPage page{{1200, 700}};
    CMultiChartPaneWnd& pane =
        static_cast<CMultiChartPaneWnd&>(*page.AddPane({PaneMode::MultiChart}).GetActivePaneWnd());
    // A reference to the live settings, so the tests see each change of m_screenStart that the
    // view makes.
    CMultiChartModeData& settings = pane.GetSettings<CMultiChartModeData>();
    CMultiChartBase& view = pane.GetView();
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "keys stop at the last full screen, and rotation goes on to the first")
{
    Show("2330.TW,2317.TW,2454.TW,2603.TW,TSE.TW", 2, 1);
    std::vector<int> starts;
    for (int turn = 0; turn < 4; ++turn) {
        view.ShowNextScreen();
        view.UpdateWindow();
        starts.push_back(settings.m_screenStart);
    }
    // Five symbols with two to a screen: the last full screen starts at 5 - 2 = 3, not at 4. From
    // there rotation goes on to 0.
    CHECK(starts == std::vector{2, 3, 0, 2});

    // From 2 the first key leads to 3 and the second stays there, so the last chart is the last
    // symbol.
    view.OnScrollKey(VK_NEXT);
    view.OnScrollKey(VK_NEXT);
    CHECK(view.GetCharts().back().GetSymbolID() == "TSE.TW");
    CHECK(SendSymbol(pane, "2317.TW"));
    // 2317.TW is item 1, so the screen that starts at 0 has it.
    CHECK(settings.m_screenStart == 0);
    CHECK_FALSE(SendSymbol(pane, "2881.TW"));
}

TEST_CASE_FIXTURE(Fixture, "the widest change on the screen, or the benchmark's, sets the scale of all")
{
    Show("2330.TW,2317.TW", 1, 1);
    REQUIRE(view.GetScaleTop() < 900);
    const CStockKey& symbol = *view.GetCharts()[0].GetStockKey();
    market.Do("price 2330.TW " + symbol.GetPriceString(symbol.GetQuote().limitDown) + " 1");
    CHECK(view.GetScaleTop() == 1000);

    // Moves on by one chart, to 2317.TW, whose price has not changed.
    view.OnScrollKey(VK_DOWN);
    CHECK(view.GetScaleTop() < 900);
    CMultiChartModeData edited = settings;
    edited.m_mark = true;
    edited.m_markID = "2330.TW";
    pane.ApplyModeData(&edited);
    // 2330.TW is off the screen now, and sets the scale only as the benchmark.
    CHECK(view.GetScaleTop() == 1000);
    // The list and the grid are the same as before, so ApplyModeData keeps the position.
    CHECK(settings.m_screenStart == 1);
}

TEST_CASE_FIXTURE(Fixture, "the status bar has volumes in the units of the quote table")
{
    Show("TSE.TW,0005.HK", 2, 1);
    for (const int area : {0, 1}) {
        const CStockKey& symbol = *view.GetCharts()[area].GetStockKey();
        const CString text = view.FormatPointText({area, view.GetBar(area, view.GetBarCount(area) - 1)});
        CHECK(GetSubstringAfter(text, "總量:")
              == FormatFieldValue(symbol, Field::TotalVolume, symbol.GetQuote().totalVolume));
    }
}

TEST_CASE_FIXTURE(Fixture, "a share that is suspended keeps its name and price, and says so")
{
    Show("2330.TW,2317.TW", 2, 1);
    // Read before the halt, to show that the same price is still there after it.
    const CString price = view.GetCharts()[0].GetStockKey()->GetFieldText(Field::Last);
    REQUIRE(ShowsText(view, price));
    market.Do("halt 2330.TW 1");
    for (const char* text : {"停", "台積電", price.c_str()}) {
        CAPTURE(text);
        CHECK(ShowsText(view, text));
    }
}

TEST_CASE_FIXTURE(Fixture, "where there is no room for charts, names and prices remain")
{
    Show("2330.TW", 1, 14);
    // Fourteen rows in a page 700 high leave less than 50 for each chart, too little for a price
    // area.
    REQUIRE(view.GetCharts()[0].GetRects().priceArea.IsRectEmpty());
    market.Do("price 2330.TW 931");
    CHECK(ShowsText(view, "台積電"));
    CHECK(ShowsText(view, "931.00"));
}

TEST_CASE("an address gives the grid's columns and rows")
{
    const struct {
        const char* tail;
        int columns, rows;
    } cases[] = {{"MC,4,2", 4, 2}, {"MC,4,", 4, 3}, {"MC", 3, 3}, {"KC,4,2", 3, 3}, {"MC,9,0", 3, 3}};
    // A missing number keeps its default of 3, and another prefix than "MC" changes nothing. In
    // "MC,9,0" neither number is taken, rather than moved to the nearest limit.
    for (const auto& row : cases) {
        CAPTURE(row.tail);
        CMultiChartModeData settings;
        settings.SetInitModeParam(row.tail);
        CHECK(std::pair(settings.m_col, settings.m_row) == std::pair(row.columns, row.rows));
    }
}
