/*
 * Tests CKBarSeries through Feed, which plays the part of the quote and the list of trades. Each
 * trade updates the quote, is appended to the list and is passed on at once, so the checks see
 * both the bars and the index that Update reports. The cases cover minutes, the waiting bar,
 * longer periods, late history, night sessions and ticks.
 */
#include "charts/kline/bars/KBarSeries.h"

#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

namespace {

constexpr int FRIDAY = 20240607, MONDAY = 20240610, TUESDAY = 20240611;

// All four prices equal `close`, so a test can tell from them which bar a joined one began with.
VELHistData Day(int date, int close, double volume = 10)
{
    return {date, date, 0, 0, close, close, close, close, volume};
}

// Feeds a CKBarSeries with one symbol's trades, day by day.
struct Feed {
    // Starting Monday here already runs an Update, which uses up the report that all bars changed.
    // The first trade of a test therefore returns the index of its own bar.
    explicit Feed(int frequency, std::vector<VELHistData> history = {},
                  TradeSessions sessions = {{Hms(90000), Hms(133000)}})
        : bars(frequency, std::move(sessions))
    {
        bars.SetHistory(SharedSeries(std::move(history)));
        StartDay(MONDAY);
    }

    // Quote and trades are emptied together, as the series reads a new day's trades from the
    // first.
    void StartDay(int date)
    {
        quote = {};
        quote.tradingDate = date;
        trades = {};
        Update();
    }

    std::optional<int> Trade(int time, int price, int volume = 1)
    {
        // Open and low are set while the quote still shows the state before this trade.
        quote.open = quote.HasTraded() ? quote.open : price;
        quote.low = quote.HasTraded() ? std::min(quote.low, price) : price;
        quote.high = std::max(quote.high, price);
        quote.last = price;
        quote.totalVolume += volume;
        trades.Append({Hms(time), price, volume, quote.totalVolume, 0, 0, 0});
        return Update();
    }

    // Without a clock, a bar that waits is dropped and no other is opened.
    std::optional<int> Update(std::optional<CTime> clock = {})
    {
        return bars.Update({quote, trades.Share(), clock, eveningDate});
    }

    std::vector<int> Each(int VELHistData::*field) const
    {
        std::vector<int> values;
        for (int bar = 0; bar < bars.GetCount(); ++bar)
            values.push_back(bars[bar].*field);
        return values;
    }

    CKBarSeries bars;
    Quote quote;
    int eveningDate = 0;
    GrowingSeries<::Trade> trades;
};

}  // namespace

TEST_CASE("trades fall into the minute bars of their session, and only the bar they touch is reported")
{
    Feed feed(FREQ_45_MIN);
    CHECK(feed.Trade(90000, 100) == 0);
    CHECK(feed.Trade(94459, 103, 2) == 0);
    // Bars are 45 minutes long from 9:00, so 9:44:59 still belongs to the first and 9:45:00 starts
    // the second.
    CHECK(feed.Trade(94500, 99) == 1);
    CHECK(feed.Update() == std::nullopt);
    CHECK(feed.Trade(132459, 98) == 2);
    // The trade at the very end of the session joins the bar of 12:45 instead of opening one at
    // 13:30.
    CHECK(feed.Trade(133000, 97) == 2);
    CHECK(feed.Each(&VELHistData::time) == std::vector{90000, 94500, 124500});
    CHECK(feed.bars[0] == VELHistData{MONDAY, MONDAY, 90000, 0, 100, 103, 100, 103, 3});
}

TEST_CASE("the clock closes a minute bar, and minutes without trades leave none behind")
{
    Feed feed(FREQ_1_MIN);
    feed.Trade(90010, 100);
    CHECK(feed.Update(CTime(MONDAY, 90059)) == std::nullopt);
    CHECK(feed.Update(CTime(MONDAY, 90100)) == 1);
    CHECK(feed.bars[1] == VELHistData{MONDAY, MONDAY, 90100, 0, 100, 100, 100, 100, 0});
    // The waiting bar moves from 9:01 to 9:03 and leaves nothing at 9:01 or 9:02.
    CHECK(feed.Update(CTime(MONDAY, 90300)) == 1);
    CHECK(feed.Each(&VELHistData::time) == std::vector{90000, 90300});

    SUBCASE("the first trade opens the waiting bar")
    {
        CHECK(feed.Trade(90305, 104) == 1);
        CHECK(feed.bars[1] == VELHistData{MONDAY, MONDAY, 90300, 0, 104, 104, 104, 104, 1});
    }
    SUBCASE("a trade that was overtaken by the clock still counts with its own minute")
    {
        // The waiting bar is dropped before the trade is read, so the trade changes bar 0, and
        // that index is returned.
        CHECK(feed.Trade(90059, 101) == 0);
        CHECK(feed.Each(&VELHistData::close) == std::vector{101});
    }
    SUBCASE("no bar waits after the session")
    {
        // Index 1 is reported because the bar there was removed.
        CHECK(feed.Update(CTime(MONDAY, 133100)) == 1);
        CHECK(feed.bars.GetCount() == 1);
    }
}

TEST_CASE("today joins the history's last period, or starts the next")
{
    // `count` is 1 when Monday, 10 June lies in the same period as the history's last date, else
    // 2.
    const struct {
        int frequency, lastDate, count;
    } cases[] = {
        {FREQ_DAY, FRIDAY, 2},         {FREQ_WEEK, FRIDAY, 2},      {FREQ_MONTH, FRIDAY, 1},
        {FREQ_MONTH, 20240531, 2},     {FREQ_QUARTER, 20240401, 1}, {FREQ_QUARTER, 20240329, 2},
        {FREQ_HALF_YEAR, 20240102, 1}, {FREQ_YEAR, 20231229, 2},
    };
    for (const auto& c : cases) {
        INFO(c.frequency, " after ", c.lastDate);
        Feed feed(c.frequency, {Day(c.lastDate, 100)});
        feed.Trade(90000, 105, 2);
        CHECK(feed.Trade(90001, 95, 3) == c.count - 1);
        REQUIRE(feed.bars.GetCount() == c.count);
        // A joined bar keeps the history's open of 100 and adds 5 to its volume of 10. A new one
        // opens at 105 with a volume of 5.
        CHECK(feed.bars[c.count - 1]
              == VELHistData{MONDAY, MONDAY, 0, 0, c.count == 1 ? 100 : 105, 105, 95, 95, c.count == 1 ? 15.0 : 5.0});
        // The joined bar now bears Monday's date, yet the old date still finds it, since both lie
        // in one period.
        CHECK(feed.bars.Find({c.lastDate, 0}) == 0);
    }
}

TEST_CASE("a finished day is there once, whenever the history learns of it")
{
    const struct {
        int frequency;
        bool isEarly;  // true: the history arrives before the next day starts
    } cases[] = {{FREQ_TICK, true}, {FREQ_5_MIN, true}, {FREQ_5_MIN, false}, {FREQ_DAY, true},
                 {FREQ_DAY, false}, {FREQ_WEEK, true},  {FREQ_WEEK, false}};
    for (const auto& c : cases) {
        const int frequency = c.frequency;
        INFO(frequency, c.isEarly ? " early" : " late");
        const std::vector old{Day(FRIDAY, 100)}, complete{Day(FRIDAY, 100), Day(MONDAY, 105, 2)};
        Feed feed(frequency, old);
        const auto volume = [&] { return feed.bars[feed.bars.GetCount() - 1].volume; };
        // Monday and Tuesday share a week, so the weekly bars end with one close, 107, where the
        // others have 105 and 107.
        const std::vector closes = frequency == FREQ_WEEK ? std::vector{100, 107} : std::vector{100, 105, 107};
        feed.Trade(90000, 105, 2);

        if (c.isEarly) {
            feed.bars.SetHistory(SharedSeries(complete));
            feed.Update();
            CHECK(feed.Each(&VELHistData::close) == std::vector{100, 105});
            CHECK(volume() == 2);
        }
        feed.StartDay(TUESDAY);
        feed.Trade(90000, 107);
        CHECK(feed.Each(&VELHistData::close) == closes);

        // Only `complete` can be taken: the other two end earlier than the history already there,
        // or are empty, and must change nothing.
        for (const auto& history : {complete, old, {}}) {
            feed.bars.SetHistory(SharedSeries(history));
            feed.Update();
            CHECK(feed.Each(&VELHistData::close) == closes);
            // The week's volume is Monday's 2 plus Tuesday's 1.
            CHECK(volume() == (frequency == FREQ_WEEK ? 3 : 1));
        }
    }
}

TEST_CASE("a night session opens its trading day, and its bars keep their order through midnight")
{
    constexpr int SATURDAY = 20240608;
    const struct {
        int frequency;
        std::vector<int> times, shownDates;
    } cases[] = {
        {FREQ_TICK, {150000, 235959, 1, 50000, 84500, 134500}, {FRIDAY, FRIDAY, SATURDAY, SATURDAY, MONDAY, MONDAY}},
        {FREQ_1_MIN, {150000, 235900, 0, 45900, 84500, 134400}, {FRIDAY, FRIDAY, SATURDAY, SATURDAY, MONDAY, MONDAY}},
        {FREQ_120_MIN, {150000, 230000, 30000, 84500, 124500}, {FRIDAY, FRIDAY, SATURDAY, MONDAY, MONDAY}},
        {FREQ_DAY, {0}, {MONDAY}},
    };
    for (const auto& c : cases) {
        INFO(c.frequency);
        Feed feed(c.frequency, {}, {SessionOfTradeTime(15000500), SessionOfTradeTime(8451345)});
        feed.eveningDate = FRIDAY;
        for (const int time : {150000, 235959, 1, 50000, 84500, 134500})
            feed.Trade(time, 100);
        CHECK(feed.Each(&VELHistData::time) == c.times);
        CHECK(feed.Each(&VELHistData::displayDate) == c.shownDates);
        // The trading date is Monday for the night's bars too; only the date shown differs.
        CHECK(feed.Each(&VELHistData::date) == std::vector(c.times.size(), MONDAY));
        for (int bar = 0; bar < feed.bars.GetCount(); ++bar)
            CHECK(feed.bars.Find(feed.bars.GetStamp(bar)) == bar);
    }
}

TEST_CASE("the clock closes a night's bar at midnight, but not on another day")
{
    Feed feed(FREQ_5_MIN, {}, {SessionOfTradeTime(15000500), SessionOfTradeTime(8451345)});
    // No evening date is given, so the evening is taken to be Monday's.
    feed.StartDay(TUESDAY);
    feed.Trade(235800, 100);
    CHECK(feed.Update(CTime(MONDAY, 235900)) == std::nullopt);
    // Midnight on Wednesday is not the midnight of this night, so no bar is opened.
    CHECK(feed.Update(CTime(TUESDAY + 1, 0)) == std::nullopt);
    CHECK(feed.Update(CTime(TUESDAY, 0)) == 1);
    CHECK(feed.bars[1] == VELHistData{TUESDAY, TUESDAY, 0, 0, 100, 100, 100, 100, 0});
}

TEST_CASE("a stretch of history that comes late takes its place among the days that were seen")
{
    constexpr int WEDNESDAY = 20240612, THURSDAY = 20240613;
    for (const int frequency : {FREQ_TICK, FREQ_60_MIN, FREQ_DAY}) {
        INFO(frequency);
        Feed feed(frequency, {Day(FRIDAY, 100)});
        feed.Trade(90000, 101);
        feed.StartDay(THURSDAY);
        feed.Trade(90000, 104);
        CHECK(feed.Each(&VELHistData::close) == std::vector{100, 101, 104});

        // Monday's close changes from 101 to 111 because the history replaces the bar made from
        // trades. Thursday is newer than the history's end and stays.
        feed.bars.SetHistory(
            SharedSeries(std::vector{Day(FRIDAY, 100), Day(MONDAY, 111), Day(TUESDAY, 102), Day(WEDNESDAY, 103)}));
        // Older bars were changed and inserted, so everything is reported as changed.
        CHECK(feed.Update() == 0);
        CHECK(feed.Each(&VELHistData::close) == std::vector{100, 111, 102, 103, 104});
    }
}

TEST_CASE("ticks of one second can be told apart")
{
    Feed feed(FREQ_TICK);
    // The first three ticks share a second and differ only by their sequences 0, 1 and 2.
    for (const int time : {90000, 90000, 90000, 90001})
        feed.Trade(time, 100);
    for (int bar = 0; bar < 4; ++bar)
        CHECK(feed.bars.Find(feed.bars.GetStamp(bar)) == bar);
    // The search ends at bar 0, but its period differs from Friday's, so nothing is returned.
    CHECK(feed.bars.Find({FRIDAY, 0}) == std::nullopt);
}
