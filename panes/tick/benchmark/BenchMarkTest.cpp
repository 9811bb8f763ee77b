/*
 * Runs the benchmark view inside a test pane against a test market. Market commands and window
 * messages drive the view, and the checks then read the cell texts, curves and chart plan it
 * shows. One case covers the figures and the scale taken from the pane, the other the scrolling
 * when trades have a column each.
 */
#include "panes/tick/benchmark/BenchMarkWnd.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "tests/support/Testing.h"

TEST_CASE("the benchmark view follows the market, not the pane's symbol, and takes the pane's scale")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW",
                       [](CTickModeData& settings) {
                           settings.m_layout = TickLayout::ChartBeside;
                           settings.m_subchart = TickKind::Market;
                       },
                       {1300, 500});
    auto& view = static_cast<CBenchMarkWnd&>(*pane.GetShownView(TickKind::Market));
    const CStaticKey index("TSE.TW");
    // Reads the quote anew at each call, so the same check works after the market has moved on;
    // the figure and the end of the curve must both show that level.
    const auto checkLevel = [&] {
        const int level = NyDGetQuote(NyDGetSymbol("TSE.TW")).quote.last;
        CHECK(GetValueOf(view, "指數").text == index.GetPriceString(level));
        CHECK(FindCurve(view.GetPicture().curves, CurveName::Price)->points.back().close == level);
    };
    market.Do("step 300");
    checkLevel();
    const auto figure = [&](cstr row) { return std::stod(GetValueOf(view, row).text); };
    // The shown difference is rounded on its own: sides of 1.006 and 0.004 read 1.01 and 0.00, but
    // their difference reads 1.00, so a deviation of one hundredth is allowed.
    CHECK(std::abs(figure("買賣差") - (figure("委買") - figure("委賣"))) < 0.011);

    pane.SendMessage(WM_COMMAND, TickCommand::PriceLabelBase + static_cast<UINT>(PriceLabelMode::Percent));
    CHECK(view.GetPicture().plan.areas[ChartArea::Price].labels.front().text.ends_with("%"));

    market.Do("time 20240613-091000");
    checkLevel();
}

TEST_CASE("with a column for each trade, the newest stands in the last fifth of the chart")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW",
                       [](CTickModeData& settings) {
                           settings.m_layout = TickLayout::Single;
                           settings.m_subchart = TickKind::Market;
                           settings.m_chart = TickChartStyle::Lightning;
                       },
                       {700, 500});
    const auto& view = static_cast<CBenchMarkWnd&>(*pane.GetShownView(TickKind::Market));
    std::set<int> places;
    for (int turn = 0; turn < 40; ++turn) {
        market.Do("step 20");
        pane.UpdateWindow();
        const ChartPicture& picture = view.GetPicture();
        const CRect& frame = picture.plan.frame;
        const int newest =
            std::lround(picture.plan.places.ToX(FindCurve(picture.curves, CurveName::Price)->points.back().place));
        // Just after a scroll the newest trade stands near 80 % of the width; 78 leaves room for
        // rounding to whole columns and pixels.
        CHECK(newest >= frame.left + frame.Width() * 78 / 100);
        CHECK(newest < frame.right);
        places.insert(newest);
    }
    CHECK(places.size() > 3);  // the newest trade moves to the right, until the chart scrolls
}
