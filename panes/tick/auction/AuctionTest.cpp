/*
 * Tests the two views of trial matches against a test market, by comparing what a pane shows with
 * the records of its symbol. The stock list is checked by its headings and its newest price, then
 * with a symbol that it does not support. The pre-market view starts as a list and is switched to
 * its chart with the second button.
 */
#include "panes/tick/auction/TickPMSChartWnd.h"

#include "panes/tick/TickHostWnd.h"
#include "panes/tick/board/ModeButtons.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "tests/support/Testing.h"

TEST_CASE("a stock's trial matches are listed, and other symbols are told that they have none")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::TrialMatches));
    const CStockKey& symbol = *pane.GetStockKey();
    const int newest = symbol.GetTickCurrentIndex(TickSeries::TrialMatches) - 1;
    CHECK(Join(GetShownRows(pane).front()) == "時間 買進 賣出 試撮價 試撮量");
    // The newest match is expected in the last row; cell 3 is the price, after time, bid and ask.
    CHECK(GetShownRows(pane).back().at(3).text
          == symbol.GetPriceString(symbol.GetTickField(TickSeries::TrialMatches, newest, Field::Last)));

    pane.Change([](CTickModeData& settings) {
        settings.m_rotatePaneID = {TickKind::TrialMatches};
        settings.m_symbolID = "FITXN*1.TF";
    });
    CHECK(ShowsText(pane, "本商品不提供模擬試撮"));
}

TEST_CASE("the pre-market chart has the largest trial volume of each minute, over the hours of the auctions")
{
    CTestMarket market;
    CTestTickPane pane("FITXN*1.TF", OnlyKind(TickKind::PreMarket));
    const CWnd& view = *pane.GetShownView(TickKind::PreMarket);
    CHECK(ShowsText(pane, "單量"));

    constexpr int series = TickSeries::SimulatedMatches;
    const CStockKey& symbol = *pane.GetStockKey();
    std::map<int, double> largest;
    for (int index = 0; index < symbol.GetTickCurrentIndex(series); ++index) {
        // Times are in seconds, so 31530 (08:45:30) belongs to minute 525. A new entry starts at
        // 0.
        double& ofMinute = largest[symbol.GetTickField(series, index, Field::Time) / 60];
        ofMinute = std::max(ofMinute, symbol.GetDoubleTickField(series, index, Field::Volume));
    }
    // With too few minutes, the comparison of the curves would prove little.
    REQUIRE(largest.size() > 5);

    Click(*view.GetDlgItem(CModeButtons::ID_SECOND));
    CHECK(pane.GetTickSettings().m_preMarketSim == 2);
    CHECK(ShowsText(pane, "08:45/13:40"));
    CHECK_FALSE(ShowsText(pane, "單量"));
    auto& chart = static_cast<CTickPMSChartWnd&>(dynamic_cast<CTickHostWnd&>(*view.GetDlgItem(7711)).GetView());
    // The map is sorted by minute, so its values come in the order of the curve's points.
    CHECK(std::ranges::equal(FindCurve(chart.GetPicture().curves, CurveName::Volume)->points,
                             largest | std::views::values, {}, &CurvePoint::close));
}
