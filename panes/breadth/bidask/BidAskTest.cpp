/*
 * Checks the rounding of chart axes, the gathering of records into periods, and a whole pane
 * against a simulated market. The first two cases work on plain values. The last drives one pane
 * through a sequence in which the steps build on the state left by earlier ones, so their order
 * matters.
 */
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/breadth/Plot.h"
#include "panes/breadth/bidask/BidAskPaneWnd.h"
#include "panes/breadth/bidask/BidAskQuoteTable.h"
#include "platform/printing/PrintedTable.h"

#include <doctest/doctest.h>

TEST_CASE("the axis has three whole steps")
{
    // Each pair holds the range of the data and the expected axis. For 12 to 340 the low end goes
    // down to 10 and the step up to 140, so the high end is 10 + 3 * 140 = 430.
    const std::pair<BidAskAxis, BidAskAxis> cases[] = {
        {{0, 2.4}, {0, 3}}, {{1, 3}, {1, 4}}, {{0, 47}, {0, 60}}, {{12, 340}, {10, 430}}, {{-7.5, 20}, {-10, 20}}};
    for (const auto& [data, axis] : cases) {
        INFO(data.high);
        CHECK(RoundAxis(data) == axis);
    }
}

TEST_CASE("a row is replaced until its period ends, even when no record falls on the end")
{
    CBidAskModeData settings;
    settings.m_freq = BidAskFreq::OneMinute;
    CBidAskRows rows;
    rows.Reset(settings);
    // The records at 5, 35 and 60 seconds fall in the first minute, which includes its end; 65
    // falls in the second and 125 in the third.
    for (const auto& [time, bid] : {std::pair{5, 9e5}, {35, 9.5e5}, {60, 1e6}, {65, 1.01e6}, {125, 1.03e6}})
        rows.AddRow({9 * 3600 + time, {bid, bid, 0}, {10, 10, 0}});
    REQUIRE(rows.GetCount() == 3);
    CHECK(FormatClock(rows.Get()[0].time) == "09:01:00");

    const BidAskLines volumes = ComputeSeries(rows, BidAskChartKind::OfType(2));
    // 1.03e6 less 1.01e6 is 20000, or 2 in ten thousands. The first row stands at 100, hence the
    // band.
    CHECK(volumes.values[2][0] == 2);
    CHECK(volumes.axis == BidAskAxis{0, 3});
    CHECK(volumes.band == BidAskAxis{3, 100});
    CHECK(ComputeSeries(rows, BidAskChartKind::OfType(1)).values[1][0] == 0);  // no new orders in the second row
}

TEST_CASE("the pane follows the market, its keys and the next day")
{
    CTestMarket market;
    CTestPage page;
    auto& pane = dynamic_cast<CBidAskPaneWnd&>(*page.AddPane({PaneMode::BidAsk}).GetActivePaneWnd());
    CHECK(DescribeRelation({1, 2, 2}) == "賣=成>買");
    market.Do("step 300");
    CHECK(ShowsText(pane, "10:05:00"));
    pane.SendMessage(WM_KEYDOWN, VK_SPACE);
    CHECK(ShowsText(pane, "上市五分鐘買賣累計筆數分析圖"));

    const double ofMarket = *pane.GetRows().Get().back().volumes[0];
    CBidAskModeData settings = pane.Settings();
    settings.m_dataType = 1111;
    settings.m_showChart = false;
    pane.ApplyModeData(&settings);
    CHECK(*pane.GetRows().Get().back().volumes[0] == doctest::Approx(ofMarket).epsilon(0.001));
    CHECK(std::ssize(pane.PreparePrint()->rows) == pane.GetRows().GetCount() + 1);

    for (CString code : {"*71", "/79"})
        CHECK(pane.RunKeyText(code));
    CHECK_FALSE(SendSymbol(pane, "2330.TW"));
    CHECK(SendSymbol(pane, "XVEI.TE"));
    CHECK(SendSymbol(pane, "OTC.TW"));
    market.Do("time 20240613-084600");
    CHECK(pane.GetRows().GetCount() == 0);
}
