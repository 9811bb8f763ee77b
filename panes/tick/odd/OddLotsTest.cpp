/*
 * Runs the odd-lot quote, list and chart in a simulated market and compares what they show with
 * the data of the symbol. Each test makes its own market and pane. The list and the chart are also
 * operated through their buttons and menu commands, and then read again.
 */
#include "panes/tick/odd/OddLots.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/chart/ChartCurves.h"
#include "panes/tick/odd/OddTickChart.h"
#include "panes/tick/odd/TickTSOddWnd.h"
#include "tests/support/Testing.h"

TEST_CASE("the odd-lot quote shows the odd lots' own trade and book")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::OddQuote), {440, 440});
    market.Do("step 300");
    const CStockKey& symbol = *pane.GetStockKey();
    const Trade& last = symbol.GetTrades(Lot::Odd).back();

    CHECK(ShowsText(pane, "台積電 零股行情"));
    CHECK(GetValueOf(pane, "成交").text == symbol.GetPriceString(last.price));
    CHECK(GetValueOf(pane, "總成交股數").text == FormatShares(last.totalVolume));
    // The board lots' last price stands beside the odd lots' own, and must not be mixed up with
    // it.
    CHECK(GetValueOf(pane, "整股成交").text == symbol.GetFieldText(Field::Last));
    // Adding 4 to the field of level 1 gives level 5, the last row of the book: bid volume, bid
    // price, ask price, ask volume.
    CHECK(Join(GetShownRows(pane).back())
          == Format("%d %s %s %d", symbol.GetField(Field::OddBidVolume1 + 4),
                    symbol.GetFieldText(Field::OddBidPrice1 + 4), symbol.GetFieldText(Field::OddAskPrice1 + 4),
                    symbol.GetField(Field::OddAskVolume1 + 4)));
    CHECK(FormatShares(1234567) == "1,234,567");
}

TEST_CASE("the odd-lot list switches to the trial matches, and pins the closing trade")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::OddTrades), {600, 300});
    const CWnd& list = *pane.GetShownView(TickKind::OddTrades);
    // Reads the series at each call, so the result is the newest trade at that moment.
    const auto newest = [&] { return pane.GetStockKey()->GetTrades(Lot::Odd).back(); };
    CHECK(Join(GetShownRows(pane).at(1)) == "時間 買進 賣出 成交 價差 股數 總股數");
    // The newest trade is at the bottom, and its last column is the total.
    CHECK(GetShownRows(pane).back().back().text == FormatShares(newest().totalVolume));

    Click(*list.GetDlgItem(CTickTSOddWnd::ID_TRIAL_MATCHES));
    CHECK(pane.GetTickSettings().m_oddTSSimulate);
    // Trial matches have no running total, so that column is missing.
    CHECK(Join(GetShownRows(pane).at(1)) == "時間 買進 賣出 成交 價差 試撮股數");
    CHECK(GetShownRows(pane).size() > 5);

    Click(*list.GetDlgItem(CTickTSOddWnd::ID_TRADES));
    // Checked before the close as well, to prove that the row below appears only with the closing
    // time.
    CHECK_FALSE(ShowsText(pane, "整股盤後定價"));

    market.Do(fmt::format("time {}-143000", CTestMarket::TODAY));
    const std::vector<ShownRow> rows = GetShownRows(pane);
    KeepPicture(pane, "odd-closing");
    // From the bottom up: the pinned row of after-hours trading, the closing match of 14:30, and
    // the trades before it.
    CHECK(rows.back().front().text == "整股盤後定價");
    CHECK(rows.end()[-2].front().text == "14:30:00");
    CHECK(rows.end()[-3].front().text < "14:30:00");
}

TEST_CASE("the odd-lot chart draws odd lots, and its menu lays the board lots beside them")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::OddChart));
    auto& chart = static_cast<COddTickChart&>(*pane.GetShownView(TickKind::OddChart));
    // Looks the curve up in the current picture at each call, because the menu commands below
    // change which curves there are.
    const auto curve = [&](CurveName name) { return FindCurve(chart.GetPicture().curves, name); };
    market.Do("step 300");
    const CStockKey& symbol = *pane.GetStockKey();

    double shares = 0;
    for (const CurvePoint& bar : curve(CurveName::Volume)->points)
        shares += bar.close;
    // A trade left out of the bars, or counted twice, would make the sums differ.
    CHECK(shares == symbol.GetField(Field::OddTotalVolume));
    CHECK(curve(CurveName::Price)->points.back().close == symbol.GetField(Field::OddLast));
    CHECK(curve(CurveName::OtherLot)->points.back().close == symbol.GetField(Field::Last));
    CHECK(ShowsText(pane, "整股成交"));
    const ChartPlace first{ChartArea::Price, chart.GetBar(ChartArea::Price, 0)};
    // Row 2 is the price, after the name and the time.
    CHECK(chart.BuildToolTexts(first).at(2).value == symbol.GetPriceString(symbol.GetTrades(Lot::Odd).front().price));
    // Seven rows about the trade, one for the price gap, one for the cursor and three for the
    // board lots.
    CHECK(chart.BuildToolTexts(first).size() == 12);

    // The two switches turn their curves off. The range command toggles, so it leads from the
    // automatic range to that of the limits, whose upper price is then on the scale.
    for (const UINT id : {COddTickChart::ID_BOARD_LOTS, COddTickChart::ID_PRICE_GAP, COddTickChart::ID_AUTOMATIC_RANGE})
        chart.SendMessage(WM_COMMAND, id);
    CHECK_FALSE(curve(CurveName::OtherLot));
    CHECK_FALSE(curve(CurveName::OddGap));
    // Without the gap and the three board-lot rows, 12 - 4 = 8 are left.
    CHECK(chart.BuildToolTexts(first).size() == 8);
    CHECK(ShowsText(pane, symbol.GetFieldText(Field::LimitUp)));
}
