/*
 * These tests start the market several times in one data folder and compare what each start shows.
 * A Run has its own context and market, so two runs share nothing here but the files in the
 * folder. Most checks set a Picture from a market that lived through some days against one from a
 * later start at the same moment.
 */
#include "simulator/history/PastDays.h"
#include "simulator/market/Market.h"
#include "tests/support/Testing.h"

namespace {

// Run: a start of the market in the data folder.
struct Run {
    Run(int date, int time, const std::string& settings = "")
        : market(Prepare(settings))
    {
        // Times are written as hhmmss without a leading zero, which would make the number octal:
        // 91000 is 09:10:00.
        market.Start(CTime(date, time));
    }

    ServiceContext& Prepare(const std::string& settings)
    {
        context.folder = DataFolder();
        context.settings.AddLines("TradesPerSecond = 2\n" + settings);
        return context;
    }

    // Returns the run itself, so that calls can be chained on a temporary. Picture returns copies,
    // which outlive it.
    Run& Step(int seconds)
    {
        for (int beat = 0; beat < seconds * CMarket::BEATS_PER_SECOND; ++beat)
            market.RunBeat();
        return *this;
    }

    Run& JumpTo(int date, int time)
    {
        market.JumpTo(CTime(date, time));
        return *this;
    }

    // Picture returns the past days and today's trades of some symbols, to compare two starts of the market.
    auto Picture() const
    {
        const CPastDays past(market.Instruments(), market.Seed());
        std::pair<std::vector<VELHistData>, std::vector<Trade>> picture;
        for (const char* id : {"2330.TW", "TSE.TW", "TSE11.TW", "FITXN*1.TF", "TXO22200C5.TF", "030001.TW"}) {
            const CInstrument& instrument = *market.Instruments().Find(id);
            std::ranges::copy(past.Bars(instrument, {}), std::back_inserter(picture.first));
            std::ranges::copy(instrument.Snapshot().trades, std::back_inserter(picture.second));
        }
        return picture;
    }

    // Must stay declared before market, whose initializer calls Prepare and so already uses the
    // context.
    ServiceContext context;
    CMarket market;
};

}  // namespace

TEST_CASE("a restart finds the days that ran before, and the same market")
{
    const CFreshDataFolder folder;
    // 71 seconds after 13:44:00 is 13:45:11, just past the end of the futures' day session.
    const auto lived = Run(20250303, 134400).Step(71).JumpTo(20250305, 91000).Picture();
    CHECK(Run(20250305, 91000).Picture() == lived);

    const auto nextMorning = Run(20250305, 134400).Step(1571).Picture();
    Run(20250305, 91000).JumpTo(20250305, 91100);
    CHECK(Run(20250306, 91000).Picture() == nextMorning);

    // Starts with another seed or a set clock come in between in the same folder; they must not
    // disturb the days kept for the default settings.
    Run(20250306, 91000, "Seed = 2");
    Run(20240612, 91000, "Clock = 20240612-091000");
    CHECK(Run(20250305, 91000).Picture() == lived);
    CHECK(Run(20250306, 91000).Picture() == nextMorning);
}

TEST_CASE("after a restart each earlier day still has its night and its day session")
{
    const CFreshDataFolder folder;
    Run(20250303, 134400).Step(71).JumpTo(20250305, 91000);
    const Run restarted(20250305, 91000);
    const CPastDays past(restarted.market.Instruments(), restarted.market.Seed());
    std::map<int, int> barsByDay;
    for (const VELHistData& bar :
         past.Bars(*restarted.market.Instruments().Find("FITXA*1.TF"), {.unit = BarLength::Minutes, .count = 60}))
        ++barsByDay[bar.date];
    // In bars of 60 minutes, the night session from 15:00 to 05:00 gives 14 and the day session
    // from 08:45 to 13:45 gives 5, so each date must count 19.
    constexpr int nightBars = 14, dayBars = 5;
    for (const auto& [date, count] : barsByDay) {
        INFO(date);
        CHECK(count == nightBars + dayBars);
    }
}

TEST_CASE("an unfinished day ends as it would have, and later ones are the same at each start")
{
    // Declared outside the block, which ends the first folder before the second is made. Only the
    // past days are kept for comparison, not the trades.
    std::vector<VELHistData> livedDays;
    {
        const CFreshDataFolder folder;
        livedDays = Run(20250303, 134400).Step(71).Picture().first;
    }
    const CFreshDataFolder folder;
    // This run ends at 09:10 with the day unfinished. The next start must complete it to the same
    // bars as the day that was lived to its close.
    Run(20250303, 91000);
    CHECK(Run(20250304, 91000).Picture().first == livedDays);
    // No run took place on the days just before the 10th, so they have to be made up. The two
    // starts may be evaluated in either order.
    CHECK(Run(20250310, 91000).Picture() == Run(20250310, 91000).Picture());
}

TEST_CASE("a clock that is set gives one market, whatever has run in the folder")
{
    const CFreshDataFolder folder;
    const std::string wednesday = "Clock = 20250305-091000";
    const auto fresh = Run(20250305, 91000, wednesday).Picture();
    // Leaves earlier days in the folder, which the next start with Wednesday's clock must not take
    // over.
    Run(20250303, 91000, "Clock = 20250303-091000").JumpTo(20250304, 91000);
    CHECK(Run(20250305, 91000, wednesday).Picture() == fresh);

    // The market may have to start on a later day, because the broker's journal forbids an earlier one.
    const auto friday = Run(20250305, 91000, wednesday).JumpTo(20250307, 91000).Picture();
    CHECK(Run(20250307, 91000, wednesday).Picture() == friday);
}

TEST_CASE("a damaged file of days gives a fresh market")
{
    const CFreshDataFolder folder;
    const auto fresh = Run(20250304, 91000).Picture();
    Run(20250303, 91000).JumpTo(20250304, 91000);
    // Without this difference the checks below would pass even if the damaged file were still
    // used.
    REQUIRE(Run(20250304, 91000).Picture() != fresh);

    // Directory order is unspecified, so the folder must hold nothing but the file of days here.
    const Path file = *std::filesystem::directory_iterator(DataFolder());
    const std::string sound = *ReadFile(file);
    std::string changed = sound;
    // The name has 7 characters, so this flips one bit in the third byte after it. The length
    // stays the same, and only the content can show the damage.
    changed[sound.find("2330.TW") + 9] ^= 1;
    for (const std::string& damaged : {std::string(), sound.substr(0, sound.size() / 2), changed}) {
        // Damages the file anew in each round from the copy in memory, as the start before may
        // have written it again.
        REQUIRE(WriteFileAtomically(file, damaged));
        CHECK(Run(20250304, 91000).Picture() == fresh);
    }
}
