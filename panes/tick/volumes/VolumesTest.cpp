/*
 * Tests the volume views, from the folding of prices and the round axis up to painted tables and
 * charts. The first three tests call the calculations directly. The others open a pane on a test
 * market, change the time, the price or the buttons, and compare what the pane shows with the
 * market's own records. Sums of the shown volumes reveal trades that were lost or counted twice.
 */
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockKey.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/volumes/TickPVHWnd.h"
#include "panes/tick/volumes/VolumePlot.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

#include <numeric>
#include <ranges>

namespace {

// Narrow enough for one group and tall enough for a long table, so that the tests can read its
// rows in order.
constexpr CSize ONE_TALL_GROUP{180, 3000};

std::vector<int> ShownVolumes(CWnd& table)
{
    std::vector<int> volumes;
    // The first row is the heading; the second cell of the others holds the volume.
    for (const ShownRow& row : GetShownRows(table) | std::views::drop(1))
        volumes.push_back(std::stoi(row.at(1).text));
    return volumes;
}

int Sum(const std::vector<int>& volumes)
{
    return std::reduce(volumes.begin(), volumes.end());
}

Quote MarketQuote(cstr id)
{
    return NyDGetQuote(NyDGetBaseAttr(id)->handle).quote;
}

}  // namespace

TEST_CASE("levels fold into bands of whole price steps and lose no volume")
{
    CSessionArray volumes;
    for (int price = 1000; price < 1035; price += 5)
        volumes.fnReplaceTick(price, 1);
    // fnReplaceTick adds to the volume already there: 1005 now has 11, so the band from 1000 to
    // 1010 has 1 + 11 + 1 = 13.
    volumes.fnReplaceTick(1005, 10);
    CHECK(volumes.GetLevels(7).size() == 7);
    CHECK(volumes.GetLevels(3)
          == std::vector<CSession>{{1030, 1030, 1030, 1}, {1020, 1025, 1015, 3}, {1005, 1010, 1000, 13}});
    CHECK(volumes.GetLevels(1) == std::vector<CSession>{{1015, 1030, 1000, 17}});
}

TEST_CASE("the volume axis ends at a round number")
{
    // 300 needs room up to 1.2 * 300 = 360, which is a multiple of 40 already and stays as it is.
    const std::pair<double, double> cases[] = {{0, 12}, {7, 20}, {150, 200}, {300, 360}, {1234, 2000}, {45000, 60000}};
    for (const auto& [largest, end] : cases)
        CHECK(GetVolumeAxisMax(largest) == end);
}

TEST_CASE("the volume axis has as many labels as its width allows")
{
    // With labels of 30 and gaps of 12, 600 pixels have room for 14 parts, so divisibility
    // decides: 2000 takes 8, 60 takes 6, and 100, which neither divides, takes 5.
    const struct {
        double axisMax;
        int width;
        int count;
    } cases[] = {{2000, 480, 4}, {2000, 600, 8}, {60, 600, 6},  {100, 600, 5}, {360, 130, 3},
                 {2000, 130, 2}, {2000, 150, 4}, {2000, 70, 2}, {2000, 30, 1}, {2000, 20, 0}};
    for (const auto& c : cases) {
        INFO(c.axisMax, " on ", c.width);
        CHECK(GetVolumeLabelCount(c.axisMax, c.width, 30, 12) == c.count);
    }
}

TEST_CASE("after a whole day the table agrees with the market's volume by price")
{
    CTestMarket market;
    // The pane opens before the first trade, so the table must build up the whole day while it is
    // open.
    market.Do("time 20240613-084600");
    CTestTickPane pane("2317.TW", OnlyKind(TickKind::PriceVolumeTable), ONE_TALL_GROUP);
    CHECK(ShowsText(pane, "尚無成交資料"));
    RunToTheClose(market, pane);
    const FieldSeries record = NyDGetFieldSeries(NyDGetBaseAttr("2317.TW")->handle, TickSeries::VolumeByPrice);
    const std::vector<ShownRow> rows = GetShownRows(pane);
    REQUIRE(record.size() > 3);
    REQUIRE(std::ssize(rows) == record.size() + 1);
    for (int level = 0; level < record.size(); ++level) {
        const double price = record.Get(level, Field::Last);
        // The record holds prices in hundredths: 10450 is shown as 104.50.
        CHECK(Join(rows[level + 1]) == Format("%.2f %.0f", price / 100, record.Get(level, Field::Volume)));
        const bool isMarked = rows[level + 1][1].color == CColorSet().GetColor(Color::PVHTableCurrentVolume);
        CHECK(isMarked == (price == MarketQuote("2317.TW").last));
    }
    CHECK(Sum(ShownVolumes(pane)) == MarketQuote("2317.TW").totalVolume);

    // On the next day the sum must match the new day's total alone, so the volumes of the day
    // before must be gone.
    market.Do("time 20240614-090500");
    CHECK(Sum(ShownVolumes(pane)) == MarketQuote("2317.TW").totalVolume);
}

TEST_CASE("ten days add the nine before, and zooming only folds rows")
{
    CTestMarket market;
    CTestTickPane pane("2317.TW", OnlyKind(TickKind::VolumeTable), ONE_TALL_GROUP);
    const auto press = [&](UINT id) {
        pane.UpdateWindow();
        Click(*pane.GetShownView(TickKind::VolumeTable)->GetDlgItem(id));
        return ShownVolumes(pane);
    };
    const CStockKey& symbol = *pane.GetStockKey();
    int tenDays = symbol.GetQuote().totalVolume;
    // Today's total and those of the nine days before make ten days.
    for (const VELHistData& day : symbol.GetNewKData(FREQ_DAY, BarKey{}, 9))
        tenDays += symbol.GetHistDaily(day.date)->GetQuote().totalVolume;

    const std::vector<int> all = press(CTickPVHWnd::ID_TEN_DAYS);
    CHECK(Sum(all) == tenDays);
    CHECK(std::ranges::is_sorted(all, std::greater()));
    // Even zoom 1 allows 10 levels, so Converge can fold rows only if there are more than that.
    REQUIRE(all.size() > 10);

    const std::vector<int> folded = press(CTickPVHWnd::ID_CONVERGE);
    CHECK(folded.size() < all.size());
    CHECK(Sum(folded) == tenDays);
    // One step back is enough: Converge stops at the first zoom with another number of rows, so
    // the zoom next to it still shows them all.
    CHECK(press(CTickPVHWnd::ID_DIVERGE) == all);
    press(CTickPVHWnd::ID_CONVERGE);
    CHECK(press(CTickPVHWnd::ID_RESTORE) == all);
    CHECK(Sum(press(CTickPVHWnd::ID_ONE_DAY)) == symbol.GetQuote().totalVolume);

    // After the close, past days include today, which must not be counted twice.
    const int nineDays = tenDays - symbol.GetQuote().totalVolume;
    // Ten days are chosen before the close, so the open view has to change over by itself to the
    // stored volumes that hold today.
    press(CTickPVHWnd::ID_TEN_DAYS);
    market.Do("time 20240612-134000");
    CHECK(Sum(ShownVolumes(pane)) == nineDays + MarketQuote("2317.TW").totalVolume);
}

TEST_CASE("a long table opens with the last price in view")
{
    CTestMarket market;
    // Two prices far apart, each in a new and low pane, show that the opening position follows the
    // last price.
    for (const char* price : {"22900", "21500"}) {
        market.Do(CString("price FITXN06.TF ") + price);
        CTestTickPane pane("FITXN06.TF", OnlyKind(TickKind::PriceVolumeTable), {320, 200});
        CHECK(ShowsText(pane, price));
        KeepPicture(pane, "volume-table");
    }
}

TEST_CASE("the chart marks the bar of the last price and tells its volume")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::PriceVolumeChart), {380, 500});
    market.Do("price 2330.TW 960 500");
    KeepPicture(pane, "volume-chart");
    const std::optional<PaintedText> label = FindPaintedText(pane, "960.00");
    REQUIRE(label);
    // The bar runs to the right of its price label, so a point 10 pixels beyond the label, at its
    // middle height, meets the bar.
    const CPoint onBar(label->rect.right + 10, label->rect.CenterPoint().y);
    CHECK(GetShownColor(pane, onBar) == CColorSet().GetColor(Color::PVHChartCurrentVolume));

    TOOLINFO tip;
    CHECK(pane.GetShownView(TickKind::PriceVolumeChart)->OnToolHitTest(onBar, &tip) >= 0);
    // The tip names a single price, not a band, and just the 500 of the trade made above.
    CHECK(tip.lpszText == "價位 : 960.00, 成交量 : 500");
}
