/*
 * Lets a test market run through a whole trading day while panes are open, then compares what they
 * show with the recorded trades and quotes. The panes are opened before the market runs, so they
 * have to build up their contents from live data. The market is paused before the first
 * comparison, so that the record and the views stand still. The Check functions compute their
 * expected values from the snapshot and share nothing else.
 */
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockKey.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/chart/TickChartWnd.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

namespace {

constexpr int FRIDAY = 20240614;  // a Friday, so that no new day begins before the market is paused again

void RunUntilAfterTheClose(CTestMarket& market)
{
    const char* speed = std::getenv("PELM_TEST_SPEED");
    market.Do(CString("speed ") + (speed ? speed : "3000"));
    // Waits from 8:45 to 13:50 in steps of 60 seconds of market time. If the market stalls, the
    // test fails at that minute and not at the end of the day.
    for (int until = Hms(84500); until <= Hms(135000); until += 60)
        REQUIRE(PumpUntil([&] { return Hms(NyDGetServerTime()) >= until; }));
    market.Do("pause");
}

void CheckChart(CTickChartWnd& chart, const QuoteSnapshot& day)
{
    // Drops the last four digits and adds the seconds: 9001330 becomes 90000, which is 9:00:00.
    const int open = Hms(day.attr->sessions[0] / 10000 * 100);
    std::map<int, CurvePoint> minutes;
    std::map<int, double> volumes;
    for (const Trade& trade : day.trades) {
        // Seconds from the open to the start of the trade's minute: 95 seconds after the open
        // gives 60. The division rounds towards zero, so a trade in the last minute before the
        // open belongs to the first minute.
        const int place = (trade.time - open) / 60 * 60;
        CurvePoint& minute = minutes.try_emplace(place, CurvePoint::Flat(place, trade.price)).first->second;
        // Keeps the open of the first trade and takes the close from the latest one. This relies
        // on the trades being in order of time.
        minute = {place, minute.open, std::max<double>(minute.high, trade.price),
                  std::min<double>(minute.low, trade.price), 1.0 * trade.price};
        volumes[place] += trade.volume;
    }
    const std::span<const Curve> curves = chart.GetPicture().curves;
    // Makes sure that the comparisons below do not succeed on a nearly empty day.
    CHECK(minutes.size() > 200);
    // The map is sorted by time, so its values are in the order of the curve's points. For the
    // volume only the close of a point counts.
    CHECK(std::ranges::equal(FindCurve(curves, CurveName::Price)->points, minutes | std::views::values));
    CHECK(std::ranges::equal(FindCurve(curves, CurveName::Volume)->points, volumes | std::views::values, {},
                             &CurvePoint::close));
    CHECK(ShowsText(chart, CStockAttr(day.attr).GetPriceString(day.quote.high)));
    CHECK(ShowsText(chart, CStockAttr(day.attr).GetPriceString(day.quote.low)));
}

// Needs a day with at least one trade, since the open and the last price come from the first and
// the last of them.
void CheckPanel(CWnd& panel, const QuoteSnapshot& day)
{
    const CStockAttr symbol(day.attr);
    CHECK(GetValueOf(panel, "成交").text == symbol.GetPriceString(day.trades.back().price));
    CHECK(GetValueOf(panel, "開盤").text == symbol.GetPriceString(day.trades.front().price));
    CHECK(GetValueOf(panel, "最高").text == symbol.GetPriceString(day.quote.high));
    CHECK(GetValueOf(panel, "最低").text == symbol.GetPriceString(day.quote.low));
    CHECK(GetValueOf(panel, "總量").text == std::to_string(day.trades.back().totalVolume));
}

// Checks the list of trades page by page, from the close back to the open.
void CheckTradeList(CWnd& list, const QuoteSnapshot& day)
{
    const int page = static_cast<int>(GetShownRows(list).size()) - 1;
    // Neighboring pages share one trade. With 100 trades and 30 to a page, the first trade shown
    // is 70, then 41, 12 and 0. The day must have at least as many trades as fit on a page.
    for (int first = day.trades.size() - page;; first = std::max(first - page + 1, 0)) {
        const std::vector<ShownRow> rows = GetShownRows(list);
        for (int row = 0; row < page; ++row) {
            const Trade& trade = day.trades[first + row];
            // Row 0 is the header.
            const CString shown = Join(rows.at(row + 1));
            INFO(shown);
            REQUIRE(shown.starts_with(TimeText(trade.time)));
            REQUIRE(
                shown.Contains(fmt::format(" {} {}", CStockAttr(day.attr).GetPriceString(trade.price), trade.volume)));
        }
        if (first == 0)
            break;
        list.SendMessage(WM_KEYDOWN, VK_PRIOR);
    }
}

// Checks the table of volumes by price. Where there are many prices, a row holds several of them.
void CheckPriceVolumeTable(CWnd& table, const QuoteSnapshot& day)
{
    std::map<int, int, std::greater<>> recorded;
    for (const Trade& trade : day.trades)
        recorded[trade.price] += trade.volume;
    const CStockAttr symbol(day.attr);
    const std::vector<ShownRow> rows = GetShownRows(table);
    // How many price steps a recorded price may lie away from its row. It is 0 if there is a row
    // for each price. With 50 prices and 20 rows below the header it is 50 / 20 + 1 = 3.
    const int bandSteps = static_cast<int>(recorded.size() / (rows.size() - 1) + 1) * (recorded.size() >= rows.size());
    auto level = recorded.begin();
    for (const ShownRow& row : rows | std::views::drop(1)) {
        INFO(Join(row));
        const int price = symbol.PriceFromDouble(std::stod(row.at(0).text));
        int unexplained = std::stoi(row.at(1).text);
        // Takes recorded prices from the highest down until they make up the volume of the row: 70
        // is explained by 30 and 40. If the sum goes past the volume, the rest is negative and the
        // test stops. The next row goes on where this one ended, so no price counts twice.
        for (; unexplained > 0 && level != recorded.end(); ++level) {
            CHECK(std::abs(level->first - price) <= bandSteps * symbol.FindSpread(price));
            unexplained -= level->second;
        }
        REQUIRE(unexplained == 0);
    }
    // No recorded price may be left over after the last row.
    CHECK(level == recorded.end());
}

// Checks that all views count the same trades.
void CheckTotals(CTestTickPane& levels, CTestTickPane& power, CTestTickPane& oddTrades, const QuoteSnapshot& day)
{
    int total = 0;
    for (const ShownRow& row : GetShownRows(levels) | std::views::drop(1))
        total += std::stoi(row.at(row.size() - 4).text);  // the volume is the fourth column from the right
    CHECK(total == day.quote.totalVolume);

    const CToolPaneBase& lines = *power.GetShownView(TickKind::BuyingPower);
    // The last bar of the first line holds the whole outer volume of the day, that of the second
    // line the outer minus the inner volume, which may be negative.
    CHECK(lines.GetBar(0, lines.GetBarCount(0) - 1).value == day.quote.outerVolume);
    const double gap = day.quote.outerVolume - day.quote.innerVolume;
    CHECK(lines.GetBar(1, lines.GetBarCount(1) - 1).value == gap);

    // The last cell of the last row is the total. It is shown with commas, which the record does
    // not have.
    CString shares = GetShownRows(oddTrades).back().back().text;
    shares.Remove(',');
    CHECK(shares == std::to_string(day.oddQuote.value().totalVolume));
}

}  // namespace

TEST_CASE("a day of the running market ends with every view agreeing with its record")
{
    CTestMarket market(fmt::format("Clock = {}-084000\nAlwaysOpen = 0", FRIDAY));
    struct Watched {
        explicit Watched(cstr id)
            : pane(id, {}, {1000, 900})
            , table(id, OnlyKind(TickKind::PriceVolumeTable), {200, 8000})
        {
        }
        CTestTickPane pane, table;
    };
    Watched stock("2330.TW"), futures("FITXN*1.TF");
    // This pane is very tall because CheckTotals() adds up the rows that are shown, and a price
    // without a row would be missing from the sum.
    CTestTickPane levels("2330.TW", OnlyKind(TickKind::PriceVolumeAnalysis), {800, 4000});
    CTestTickPane power("2330.TW", OnlyKind(TickKind::BuyingPower));
    CTestTickPane oddTrades("2330.TW", OnlyKind(TickKind::OddTrades));

    RunUntilAfterTheClose(market);

    for (Watched* watched : {&stock, &futures}) {
        CTestTickPane& pane = watched->pane;
        const CString id = pane.GetStockKey()->GetID();
        INFO(id);
        const QuoteSnapshot day = NyDGetQuote(NyDGetSymbol(id));
        CHECK(day.quote.tradingDate == FRIDAY);
        KeepPicture(pane, "tick-running-" + id);
        CheckChart(static_cast<CTickChartWnd&>(*pane.GetShownView(TickKind::Chart)), day);
        CheckPanel(*pane.GetShownView(TickKind::Quote), day);
        CheckTradeList(*pane.GetShownView(TickKind::Trades), day);
        CheckPriceVolumeTable(watched->table, day);
    }
    CheckTotals(levels, power, oddTrades, NyDGetQuote(NyDGetSymbol("2330.TW")));
}
