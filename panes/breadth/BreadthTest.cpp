/*
 * Tests the indicator lights and the leading indicators, partly by calling their calculations
 * directly and partly through panes on a test page fed by a simulated market. The tests with a
 * market use Desk as their fixture, so each starts with a fresh market and page. Commands to the
 * market move its time, after which the tests look for texts that a pane shows.
 */
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/breadth/AdvPaneWnd.h"
#include "panes/breadth/BarPaneWnd.h"

#include <doctest/doctest.h>

namespace {

// The market is declared first, so it exists before the page and outlives it.
struct Desk {
    CTestMarket market;
    CTestPage page;

    template <class Pane>
    Pane& Add(int mode)
    {
        return dynamic_cast<Pane&>(*page.AddPane({mode}).GetActivePaneWnd());
    }
};

}  // namespace

TEST_CASE("the shares of a bar make a whole, or nothing")
{
    using Shares = std::array<int, 5>;
    CHECK(GetShares({1, 3}, 2) == Shares{2500, 7500});
    CHECK(GetShares({}, 2) == Shares{});
    CHECK(GetShares({}, 5) == Shares{});
    CHECK(GetSegmentEnds({1, 1, 1, 0, 1}, 5) == Shares{2500, 5000, 7500, 7500, 10000});
    // Each third rounds down to 3333, which makes 9999; the sum is whole only if the missing
    // hundredth is added.
    const Shares thirds = GetShares({0, 1, 1, 1, 0}, 5);
    CHECK(thirds[1] + thirds[2] + thirds[3] == 10000);
}

TEST_CASE_FIXTURE(Desk, "every bar has data, and the rising stocks are those that rise")
{
    market.Do("step 60");
    CStockkeyPoolMgr pool;
    for (const int id : GetAllBarIDs()) {
        INFO(id);
        CStockKey* index = pool.AddPoolStockKey(GetBarSymbol(id));
        REQUIRE(index);
        // ReadBar requests nothing itself, so the bar's series has to be updated before it is
        // read.
        index->UpdateTick(GetBarTickKind(id));
        const BarReading reading = ReadBar(id, index);
        CHECK(reading.main != BarRow{});
        CHECK_FALSE(DescribeBar("", reading).Contains("%"));
    }

    // Market 201, place 8: the breadth row of the electronics index.
    constexpr int ELECTRONICS_BREADTH = 209;
    CStockKey& index = *pool.GetPoolStockKey("TSE23.TW");
    index.UpdateDBData(DBBlock::SectorMembers);
    const auto rises = [&](cstr id) { return pool.AddPoolStockKey(id)->GetField(Field::Change) > 0; };
    const BarRow row = ReadBar(ELECTRONICS_BREADTH, &index).main;
    // ReadBar takes the stocks at limit-up out of the rising ones, so both places are needed to
    // count every member with a gain.
    CHECK(row[3] + row[4]
          == std::ranges::count_if(Split(index.GetDBItemStringArrayAt(DBBlock::SectorMembers, 0)->at(0), ','), rises));
}

TEST_CASE_FIXTURE(Desk, "the last light stays on")
{
    CBarPaneWnd& pane = Add<CBarPaneWnd>(PaneMode::Bar);
    pane.Settings().m_barIDs = {1, 3};
    // The default selection is {3}. Switching 3 off puts it straight back; then 1 is added, which
    // gives {3, 1}, and now 3 can go, which leaves only the title of 1 on screen.
    page.Run(CBarPaneWnd::ID_FIRST_LIGHT + 1);
    CHECK(pane.Settings().m_select == std::vector{3});
    page.Run(CBarPaneWnd::ID_FIRST_LIGHT);
    page.Run(CBarPaneWnd::ID_FIRST_LIGHT + 1);
    CHECK(ShowsText(pane, "上市內外盤家數比"));
    CHECK_FALSE(ShowsText(pane, "上市委買委賣張數比"));
}

TEST_CASE("the latest minute replaces a point of the same time, and drops a quarter when it is full")
{
    CAdvDetail detail;
    for (const int time : {1, 2, 3, 4, 4})
        detail.Append(0, {time, 1.0 * time}, 4);
    CHECK(detail.GetCurves()[0].size() == 4);
    // All four slots are taken, and a quarter of them is one point. Time 1 goes, so time 2 is in
    // front.
    detail.Append(0, {5, 5}, 4);
    CHECK(detail.GetCurves()[0].front().time == 2);
}

TEST_CASE("the labels of an axis are one step of their last digit apart, or more")
{
    constexpr int rows = 11;
    struct {
        int indicator;
        double value, leastStep;
    } cases[] = {{7, 94.74, 0.01}, {9, 3, 1}};
    for (const auto& c : cases) {
        INFO(c.value);
        // A single point equal to the reference has no spread of its own, which leaves the width
        // of the scale to its smallest step.
        const AdvCurves curves{{{{33000, c.value}}}};
        const AdvRange range = FitDetailScale(AdvIndicator::Get(c.indicator), curves, c.value, rows);
        // Eleven labels have ten steps between them. Measured in units of the last digit, a step
        // must be a whole number of at least 1; the margins only absorb floating-point error.
        const double steps = (range.high - range.low) / (rows - 1) / c.leastStep;
        CHECK(steps >= 0.999);
        CHECK(steps == doctest::Approx(std::round(steps)));
    }
}

TEST_CASE_FIXTURE(Desk, "leading indicators follow the market, and show no line before the next open")
{
    CAdvPaneWnd& pane = Add<CAdvPaneWnd>(PaneMode::Adv);
    for (int id = 1; id <= AdvIndicator::COUNT; ++id) {
        INFO(id);
        CAdvModeData settings = pane.Settings();
        settings.m_advID = id;
        pane.ApplyModeData(&settings);
        market.Do("step 60");
        // Each pass moves the market on by one minute, so the number of the pass is also the
        // minute expected on screen.
        CHECK(ShowsText(pane, fmt::format("10:{:02}:00", id)));
        CHECK_FALSE(ShowsText(pane, "尚無資料"));
    }
    CAdvModeData ratios;
    ratios.m_advID = 2;
    pane.ApplyModeData(&ratios);
    // Moves on to a morning before trading begins. The times of the day before must be gone, not
    // just joined by a notice.
    market.Do("time 20240613-084600");
    CHECK(ShowsText(pane, "尚無資料"));
    CHECK_FALSE(ShowsText(pane, "10:"));
}
