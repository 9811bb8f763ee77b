/*
 * Tests the numbers that indicators compute and the catalogue that lists them. Most cases build a
 * CTestChart for one indicator, change its bars or its window, calculate again and compare values.
 * Two kinds of calculation are set against each other: Calculate works from all bars, while
 * CalculateLast resumes from the state that the previous calculation left, so the order of these
 * calls matters. The last cases check titles, commands and default parameters without a chart.
 */
#include "platform/resources/Resources.h"
#include "tests/indicators/TestChart.h"
#include "tests/support/Testing.h"

#include <set>

namespace {

// All indicator values in the visible part of the chart.
std::vector<double> ShownValues(CTestChart& chart)
{
    std::vector<double> values;
    // Bar indexes count from the first loaded bar, so the first visible one has the index
    // `before`. The values are strung together bar by bar.
    for (int place = 0; place < CTestChart::VIEW; ++place)
        std::ranges::copy(chart.ValuesAt(chart.GetWindow().before + place), std::back_inserter(values));
    return values;
}

// The tolerance is absolute near 0 and relative for large values: with 1e-9, a value of 1000 may
// be off by about 1e-6. Lists of different lengths are never near.
bool AreNear(const std::vector<double>& a, const std::vector<double>& b, double tolerance)
{
    return std::ranges::equal(a, b,
                              [&](double x, double y) { return std::abs(x - y) <= tolerance * (1 + std::abs(x)); });
}

}  // namespace

// The ticks build on each other on one chart. Each one is first resumed with CalculateLast and
// copied, then calculated in full for comparison; that full calculation is also the state from
// which the next tick resumes.
TEST_CASE_FIXTURE(CStoppedMarket, "after every kind of tick an indicator has the values of a full calculation")
{
    const struct {
        std::string what;
        void (*change)(CTestChart&);
        // The number that CalculateLast is told: 0 when only the last bar changed, 1 when a bar
        // came in.
        int newBars;
    } ticks[] = {
        {"last bar changed", [](CTestChart& chart) { chart.ChangeLastBar(); }, 0},
        {"next day", [](CTestChart& chart) { chart.ChangeLastBar(), chart.AppendBar(); }, 1},
        {"window moved", [](CTestChart& chart) { chart.Load(1); }, 1},
    };
    for (int id : GetIndicatorIds()) {
        CTestChart chart(GetUsualArgument(id));
        chart.Load(3);
        chart.Calculate();
        for (const auto& tick : ticks) {
            INFO(id, ": ", tick.what);
            tick.change(chart);
            chart.CalculateLast(tick.newBars);
            const std::vector<double> resumed = ShownValues(chart);
            chart.Calculate();
            CHECK(AreNear(resumed, ShownValues(chart), 1e-9));
        }
    }
}

// Shows by arithmetic which bars were read. The average spans five bars, so 500 more on the last
// close adds 100, and 5000 more on an earlier close adds 1000 if that bar is read at all.
TEST_CASE_FIXTURE(CStoppedMarket, "a tick reads no earlier bar, but a moved window does")
{
    CTestChart chart(GetUsualArgument(IndicatorId::FirstAverage));
    CTASubBase& average = chart.Indicator();
    const int last = chart.GetLastBar();
    const double before = average.GetValue(0, last);

    TABars bars = chart.GetKBars();
    // This earlier change must stay unnoticed by the first CalculateLast; it is there to reveal a
    // needless full calculation.
    bars[last - 2].Close += 5000;
    bars[last].Close += 500;
    average.CalculateLast(chart.Key(), bars, 0, 0);
    CHECK(average.GetValue(0, last) == before + 100);

    // A new time makes the last bar a different one, so the carried state no longer fits and all
    // bars count again: (5000 + 500) / 5 = 1100.
    bars[last].Time = 1;
    average.CalculateLast(chart.Key(), bars, 0, 0);
    CHECK(average.GetValue(0, last) == before + 1100);
}

// Bars 0 and 10 are blank among bars that all close at 700. If their zeros were counted, the
// averages after them would drop below 700 and the range would no longer be exactly 700 to 700.
TEST_CASE_FIXTURE(CStoppedMarket, "a bar without prices has no values and does not spoil its neighbours")
{
    CTestChart chart(GetUsualArgument(IndicatorId::FirstAverage));
    TABars bars(chart.GetKBars().size(), KBar{20250102, 0, 700, 700, 700, 700, 1});
    bars[0] = bars[10] = KBar{};
    chart.Indicator().Calculate(chart.Key(), bars, 0);
    CHECK(chart.Indicator().GetValue(0, 10) == TA_EMPTY);
    CHECK(chart.Indicator().GetDataRange(0, 0, 20) == TARange{700, 700});
}

TEST_CASE_FIXTURE(CStoppedMarket, "the values in view do not depend on how many more bars are loaded than asked for")
{
    // The two entries with long periods, 100 and 50, reach much further back than the usual
    // arguments, such as 6 and 12 for 1001.
    std::vector<CTAIndexArgument> arguments{{IndicatorId::FirstAverage, 0, "", {100, 1}}, {1001, 0, "", {50, 30}}};
    for (int id : GetIndicatorIds())
        arguments.push_back(GetUsualArgument(id));
    for (const CTAIndexArgument& argument : arguments) {
        INFO(argument.Id, ", see the `lookBack` of its row");
        CTestChart chart(argument);
        const std::vector<double> asked = ShownValues(chart);
        chart.Load(0, 900);
        chart.Calculate();
        // The tolerance is wider than in the tick test, since a value that builds on all bars
        // before it can keep a small trace of where loading began.
        CHECK(AreNear(asked, ShownValues(chart), 1e-6));
    }
}

TEST_CASE_FIXTURE(CStoppedMarket, "running totals start where their row says")
{
    constexpr int PRICE_VOLUME_TREND = 2014, ON_BALANCE_VOLUME = 2002;
    CTestChart yearly(GetUsualArgument(PRICE_VOLUME_TREND));
    const TABars& bars = yearly.GetKBars();
    // Finds the first loaded bar in the year of the first visible bar; 20250102 / 10000 is 2025.
    // The total must be 0 there and empty one bar earlier, so bars of the previous year have to be
    // loaded too.
    const auto yearStart = std::ranges::find(bars, bars[yearly.GetWindow().before].Date / 10000,
                                             [](const KBar& bar) { return bar.Date / 10000; });
    const int origin = static_cast<int>(yearStart - bars.begin());
    CHECK(yearly.Indicator().GetValue(0, origin) == 0);
    CHECK(yearly.Indicator().GetValue(0, origin - 1) == TA_EMPTY);

    CTestChart balance(GetUsualArgument(ON_BALANCE_VOLUME));
    balance.Indicator().Calculate(balance.Key(), balance.GetKBars(), 699);
    // `before + VIEW - 1` is the last bar in view, and the total has to be 0 at the bar 99 places
    // before it.
    CHECK(balance.Indicator().GetValue(0, balance.GetWindow().before + CTestChart::VIEW - 1 - 99) == 0);
}

TEST_CASE_FIXTURE(CStoppedMarket,
                  "a total over minutes stays while the chart scrolls, though the year's start is not loaded")
{
    constexpr int VOLUME_ACCUMULATION = 2004;
    CTestChart chart(GetUsualArgument(VOLUME_ACCUMULATION));
    chart.PutIntoOneDay();
    std::set<double> levels;
    for (int barsBack = 0; barsBack < 10; ++barsBack) {
        chart.Load(barsBack);
        chart.Calculate();
        // Each step moves the window one bar back, and adding barsBack to the index makes up for
        // it, so the same bar is read every time.
        levels.insert(chart.Indicator().GetValue(0, chart.GetLastBar() - 20 + barsBack));
    }
    // The set drops equal totals. Ten steps may give two levels at most, so the starting point of
    // the total may shift once but not with every step.
    CHECK(levels.size() <= 2);
}

TEST_CASE_FIXTURE(CStoppedMarket, "rows turn a record into their series")
{
    constexpr double NONE = TA_EMPTY;
    // A record has four numbers for one day. Those of the day before are always 10.
    const struct {
        int id;
        std::array<double, 4> record;
        // The expected values of the second bar, one for each series. Indicator 1 gives 12 and its
        // change from the day before, 12 - 10 = 2; 15 gives a share, 700 / (300 + 700) = 70
        // percent, and nothing when both numbers are 0; 216 shows that a difference with a missing
        // number is missing too.
        std::vector<double> values;
    } cases[] = {
        {1, {12, 7, 3, 4}, {12, 2}},
        {2, {12, 7, 3, 4}, {7, -3}},
        {5, {12, 7, 3, 0}, {7, 12}},
        {9, {0.25, 0.5, 0, 0}, {37.5, 25, 50}},
        {11, {3, 0, 0, 0}, {NONE}},
        {14, {3, 7, 0, 0}, {3, 7, 4}},
        {15, {300, 700, 0, 0}, {70}},
        {15, {0, 0, 0, 0}, {NONE}},
        {41, {1, 2, 0, 0}, {NONE}},
        {54, {9, 5, 2, 0}, {7, 3}},
        {55, {1, 1, -1, 0}, {NONE}},
        {56, {1, 2, 3, 0}, {3, 2, 1}},
        {101, {3, 8, 0, 0}, {5}},
        {214, {35.5, 0, 0, 0}, {-35.5}},
        {216, {5, NONE, 0, 0}, {5, NONE, NONE}},
        {234, {1, 2, 9, 4}, {9, 4, 5}},
    };
    for (const auto& c : cases) {
        INFO(c.id);
        CTestChart chart(GetUsualArgument(c.id), "2330.TW");
        TABars records = chart.GetKBars();
        records[0].Extra.fill(10);
        records[1].Extra = c.record;
        chart.Indicator().Calculate(chart.Key(), records, 0);
        CHECK(chart.ValuesAt(1) == c.values);
    }
}

TEST_CASE_FIXTURE(CStoppedMarket, "whatever the catalogue offers has a name and a command of its own")
{
    std::set<CString> titles;  // options and warrants share some titles
    for (const int category : IndicatorCategory::IN_ORDER) {
        REQUIRE(GetIndicatorCategoryInfo(category).count > 0);
        for (int position = 0; position < GetIndicatorCategoryInfo(category).count; ++position) {
            const TAIndexCatalogEntry entry = GetIndicatorCatalogEntry(category, position);
            INFO(entry.id);
            CHECK_FALSE(entry.title.empty());
            // Entries of every category go into the one set, but only warrants may repeat a title.
            // This works as long as the options come before the warrants in IN_ORDER.
            const bool isNew = titles.insert(entry.title).second;
            CHECK_MESSAGE((isNew || category == IndicatorCategory::Warrants), entry.title, " is another's name");
            CHECK(GetIndicatorTitle(entry.id) == entry.title);  // no other indicator has this id
            CHECK(GetIndicatorOfCommand(entry.command) == entry.id);
        }
    }
    for (const int id : GetIndicatorIds()) {
        // A text of 0 means that the series names no string, so there is nothing to look up.
        for (const TASeriesSpec& series : FindTASpec(id)->series)
            CHECK_MESSAGE((series.text == 0 || !LoadString(series.text).empty()), "a series of ", GetIndicatorTitle(id),
                          " is titled by string ", series.text, ", which resources lack");
    }
}

// Positions outside a category, 999 and -1, give an entry with id 0, command 0 and no title, and
// command 0 leads back to id 0. The commands are written out since they follow no single offset:
// 58 has 8708, but 103 has 8723.
TEST_CASE_FIXTURE(CStoppedMarket, "the catalogue offers each category's indicators in their order")
{
    CHECK(GetIndicatorCategoryInfo(300).title.empty());

    const struct {
        int category, position, id;
        UINT command;
        const char* title;
    } entries[] = {
        {0, 42, 58, 8708, "現股當沖"},   {0, 43, 61, 8711, "現股當沖金額"},      {0, 999, 0, 0, ""},
        {100, 10, 103, 8723, "ARMS"},    {200, 28, 226, 8776, "前十大法人賣口"}, {1000, -1, 0, 0, ""},
        {2000, 0, 2001, 8851, "成交量"}, {3500, 12, 3513, 8883, "流通在外比率"},
    };
    for (const auto& c : entries) {
        const TAIndexCatalogEntry entry = GetIndicatorCatalogEntry(c.category, c.position);
        CHECK(std::tuple(entry.id, entry.command, entry.title) == std::tuple(c.id, c.command, c.title));
        CHECK(GetIndicatorOfCommand(c.command) == c.id);
    }
}

TEST_CASE_FIXTURE(CStoppedMarket, "remembered parameters go before the built-in ones")
{
    constexpr int RSI = 1001, COMMODITY = 39;
    CTAParamMemory memory;
    CHECK_FALSE(memory.LookupTADefaultParams(IndicatorId::MACD));
    CHECK(memory.LookupTADefaultParams(RSI)->params == TAParams{6, 12, 0, 0});
    CHECK_FALSE(memory.LookupTADefaultParams(COMMODITY)->text.empty());
    // Parameters left out are 0, and the remembered set replaces the built-in one as a whole.
    memory.Remember(RSI, {{5, 10}});
    CHECK(memory.LookupTADefaultParams(RSI)->params == TAParams{5, 10, 0, 0});
}
