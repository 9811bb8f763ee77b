/*
 * Checks the line-break lines and the point-and-figure columns against small price lists worked
 * out by hand, then against random prices. BarsOf turns a price list into a bar series, and
 * LinesOf and ColumnsOf compute the results from it. The last case keeps one pair of objects alive
 * through many live updates and compares it with a fresh computation after each.
 */
#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/model/OXChartData.h"
#include "charts/kline/model/TATLBObj.h"
#include "modules/utility/Frequency.h"
#include "tests/support/Testing.h"

#include <random>

namespace {

struct Day {
    // Not explicit on purpose of use: a plain number in a list stands for a bar whose high, low
    // and close are equal.
    Day(int price)
        : Day(price, price, price)
    {
    }
    Day(int highest, int lowest, int last)
        : high(highest)
        , low(lowest)
        , close(last)
    {
    }

    int high, low, close;
};

CKBarSeries BarsOf(const std::vector<Day>& days, int frequency = FREQ_DAY)
{
    std::vector<VELHistData> history;
    // The date is advanced before use, so the first bar is dated 20240102 and no two bars share a
    // date.
    for (int date = 20240101; const Day& day : days)
        history.push_back({.date = date = AddDays(date, 1), .high = day.high, .low = day.low, .close = day.close});
    CKBarSeries bars(frequency, {});
    bars.SetHistory(SharedSeries(std::move(history)));
    return bars;
}

std::vector<TLBLine> LinesOf(const std::vector<Day>& days, int breakCount = 3)
{
    CTATLBObj lines;
    lines.BuildLines(BarsOf(days), breakCount);
    return lines.GetLines();
}

// The columns as text, such as "X100-140 O110-130". Boxes of 10, and three boxes to turn.
CString ColumnsOf(const std::vector<Day>& days, int frequency = FREQ_DAY)
{
    COXChartData data;
    data.Load(BarsOf(days, frequency), {10, 3, OX_DECIMALS});
    CString text;
    for (const OXColumn& column : data.GetColumns())
        text += fmt::format(" {}{}-{}", column.isRising ? 'X' : 'O', column.bottom, column.top);
    return Trimmed(text);
}

}  // namespace

TEST_CASE("a close beyond the last line adds one, and turns only beyond the last three")
{
    using Lines = std::vector<TLBLine>;
    const Lines rise{{101, 100, true, 0, 1}, {102, 101, true, 1, 2}, {103, 102, true, 2, 3}};

    CHECK(LinesOf({100}).empty());
    CHECK(LinesOf({100, 100, 100}).empty());
    CHECK(LinesOf({100, 101}, 0).empty());
    // Neither the repeated 103 nor the fall to 100 adds a line: 100 only equals the lowest point
    // of the last three lines. A missing price is passed over.
    CHECK(LinesOf({100, 101, 102, 103, 103, 101, 100, NO_VALUE}) == rise);
    CHECK(LinesOf({100, 101, 102, 103, 101, 99}).back() == TLBLine{102, 99, false, 1, 5});
    // With a break count of 1 only the last line, 102 to 103, must be broken, so 101 already
    // turns.
    CHECK(LinesOf({100, 101, 102, 103, 101}, 1).back() == TLBLine{102, 101, false, 3, 4});
    CHECK(LinesOf({0, 100, 100, 98, 100, 101}) == Lines{{100, 98, false, 1, 3}, {101, 100, true, 3, 5}});
}

TEST_CASE("a column grows by whole boxes and turns by three")
{
    // 129 fills boxes only up to 120, which makes two boxes from 100, one too few for a first
    // column.
    CHECK(ColumnsOf({100, 129, 105}) == "");
    // 111 rounds up to 120, two boxes below the top of 140, so the column does not turn.
    CHECK(ColumnsOf({100, 149, 111}) == "X100-140");
    // 110 is three boxes below 140 and turns; 95 extends the fall to 100, as its low is rounded
    // up; 139 reaches 130, three boxes above, and turns again.
    CHECK(ColumnsOf({100, 149, 110, 95, 139}) == "X100-140 O100-130 X110-130");
    CHECK(ColumnsOf({{140, 100, 119}}) == "O100-140");
    // A bar that could both continue the column and turn it continues it.
    CHECK(ColumnsOf({100, 140, {150, 100, 100}}) == "X100-150");
    // 101 and 109 both round up to 110 and start nothing. 95 rounds up to 100, one box lower,
    // which is enough for ticks.
    CHECK(ColumnsOf({101, 109, 95, 130}, FREQ_TICK) == "O100-110 X110-130");
}

TEST_CASE("a box is a price or a share of one, and never nothing")
{
    CHECK(COXChartData::CalcRule({1, 50, 3}, 10000, 2).boxSize == 5000);
    CHECK(COXChartData::CalcRule({0, 25000, 3}, 10000, 2).boxSize == 25000);
    CHECK(COXChartData::CalcRule({1, 50, 3}, NO_VALUE, 2).boxSize == 1);
    CHECK(COXChartData::CalcRule({0, 0, 0}, 10000, 2).reversal == 1);
    CHECK(COXChartData::NormalizePrice(1234567, 6) == 12345);
    CHECK(COXChartData::NormalizePrice(30000000, 2) == 3000000000);
}

TEST_CASE("a live price gives what computing anew gives, also when it turns or takes back")
{
    std::mt19937 random(7);
    std::vector<Day> days{1000};
    CTATLBObj lines;
    COXChartData columns;
    lines.BuildLines(BarsOf(days), 3);
    columns.Load(BarsOf(days), {10, 3, OX_DECIMALS});
    for (int turn = 0; turn < 600; ++turn) {
        const Day next = days.back().close + static_cast<int>(random() % 41) - 20;
        // Either a new bar is added or the last one gets a new price, so the updates both lengthen
        // the series and take back earlier prices.
        if (random() % 3 == 0)
            days.push_back(next);
        days.back() = next;

        const CKBarSeries bars = BarsOf(days);
        const std::vector linesBefore = lines.GetLines();
        const std::vector columnsBefore = columns.GetColumns();
        const bool linesChanged = lines.UpdateLines(bars, bars.GetCount() - 1).has_value();
        const bool columnsChanged = columns.RefreshLive(bars, bars.GetCount() - 1).has_value();
        COXChartData anew;
        anew.Load(bars, {10, 3, OX_DECIMALS});
        REQUIRE(lines.GetLines() == LinesOf(days));
        REQUIRE(columns.GetColumns() == anew.GetColumns());
        // The reported change must match a real difference, so an update that changes nothing must
        // report nothing.
        REQUIRE(linesChanged == (lines.GetLines() != linesBefore));
        REQUIRE(columnsChanged == (columns.GetColumns() != columnsBefore));
    }
    // Makes sure that the random prices turned often enough for the comparisons to mean something.
    CHECK(columns.GetColumns().size() > 10);
}
