/*
 * Tests the planning of windows, the stored settings, the late start and the result of a download.
 * The clock is a variable that the tests set, so they can jump to a moment without waiting. Tests
 * that download use a CPausedMarket and pump messages until the updater has ended or is gone.
 */
#include "modules/records/testing/PausedMarket.h"
#include "modules/xml/XmlDoc.h"
#include "platform/testing/WindowTesting.h"
#include "settings/schedule/HistTimeDialogs.h"
#include "settings/schedule/Scheduler.h"
#include "tests/support/Testing.h"

namespace {

// A schedule on a Thursday, in a calendar where Fridays and the 9th are holidays.
struct Night {
    Night()
    {
        CXmlDoc document;
        REQUIRE(document.LoadString(R"(<Configuration><HistData><Exch ID="1" WeekDay="6" Holiday="20250309">
            <Symbol Type="1" Name="a"><SchGroup ID="1" Name="b" Default="1" Time="18:00-07:00">
            <TA ID="0" FreqType="8,9"/></SchGroup></Symbol></Exch></HistData></Configuration>)"));
        schedule.Load(document);
    }

    CGroupSchedule& Group() { return schedule.AllGroups().front().group; }

    CFreshDataFolder folder;
    CTime now{20250306, 120000};
    // The clock reads now at each call, so setting now moves the time for the schedule and its
    // groups. It captures this, so a Night must stay where it is.
    CSchedule schedule{[this] { return now; }};
};

}  // namespace

TEST_CASE_FIXTURE(Night, "the next window is today's until it has ended, and never begins on a free day")
{
    // Each case holds the text, the present moment and the expected start. The third is one second
    // past the end, which moves the window on; the last has no length and is asked at its only
    // second, so it still counts as today's.
    const std::tuple<const char*, CTime, CTime> cases[] = {
        {"18:00-07:00", {20250306, 65900}, {20250306, 180000}},   // today's window, though last night's is still open
        {"18:00-07:00", {20250306, 200000}, {20250306, 180000}},  // today's window, which has begun already
        {"10:00-11:00", {20250306, 110001}, {20250308, 100000}},  // Friday is a holiday
        {"10:00-11:00", {20250308, 120000}, {20250310, 100000}},  // Sunday the 9th is a holiday
        {"10:00-10:00", {20250306, 100000}, {20250306, 100000}},
    };
    for (const auto& [text, moment, start] : cases) {
        INFO(std::string(text));
        now = moment;
        CHECK(Group().ParseTime(text)->start == start);
    }
    CHECK(!Group().ParseTime("soon"));
}

TEST_CASE_FIXTURE(Night, "what the user chose and what has run outlives a restart")
{
    now = CTime(20250306, 190000);
    CGroupSchedule& group = Group();
    CHECK(group.GetState() == CGroupSchedule::NotScheduled);
    group.SetPolicy(true);
    // The default is 18:00-07:00, so 23:00 is after its start and 06:00 before its end, and both
    // wishes are kept unchanged.
    group.SetTime(*group.ParseTime(FitIntoWindow(group, 2300, 600)));
    CHECK(group.window.ToText() == "23:00-06:00");
    CHECK(group.GetState() == CGroupSchedule::Scheduled);
    group.SetLastDuty(group.tasks.front());
    CHECK(group.GetState() == CGroupSchedule::Done);

    const Night* const same = this;
    CSchedule restarted{[same] { return same->now; }};
    // The IDs and frequencies must match those in Night, because they form the names under which
    // the settings are found. The group's name plays no part in that.
    CXmlDoc document;
    REQUIRE(document.LoadString(R"(<Configuration><HistData><Exch ID="1" WeekDay="6"><Symbol Type="1">
        <SchGroup ID="1" Time="18:00-07:00"><TA ID="0" FreqType="8,9"/></SchGroup></Symbol></Exch></HistData>
        </Configuration>)"));
    restarted.Load(document);
    const CGroupSchedule& again = restarted.AllGroups().front().group;
    CHECK(again.isScheduled);
    // the next download is on Saturday: that of today is done, and Friday is a holiday
    CHECK(again.window.start == CTime(20250308, 230000));
}

TEST_CASE("a download whose time the clock has leapt over starts late, once")
{
    CPausedMarket market;
    CFreshDataFolder folder;
    CTime now(20250306, 133000);
    CScheduler scheduler([&] { return now; });
    scheduler.LoadConfig();
    CGroupSchedule& group = scheduler.GetSchedule().AllGroups().front().group;
    group.SetPolicy(true);
    scheduler.Start();
    scheduler.Check();
    CHECK_FALSE(group.updater);

    now = CTime(20250307, 84500);
    // The second check comes five seconds later and must leave the running download alone. The
    // check after the download has ended must not start another.
    for (int check = 0; check < 2; ++check) {
        scheduler.Check();
        CHECK(group.GetState() == CGroupSchedule::Running);
        now = now + 5;
    }
    REQUIRE(PumpUntil([&] { return !group.updater; }));
    CHECK(group.window.start.GetDate() == now.GetDate());
    scheduler.Check();
    CHECK_FALSE(group.updater);
}

TEST_CASE("a chosen time lies within the night that is allowed")
{
    const DownloadWindow night{CTime(20250306, 180000), 13 * 3600};
    // The night ends at 07:00, which counts as 3100. Here 01:00 becomes 2500 and is inside; below,
    // 08:00 becomes 3200 and is outside, and 03:00-01:00 is reversed.
    CHECK(IsWithinWindow(night, 2330, 100));
    CHECK(IsWithinWindow(night, 100, 300));
    CHECK_FALSE(IsWithinWindow(night, 800, 900));
    CHECK_FALSE(IsWithinWindow(night, 300, 100));
}

TEST_CASE("a download over a cut line is not done, and is once the line is back")
{
    CPausedMarket market;
    Night night;
    market.Do("delay data 1");
    market.Do("line off");
    // Each run makes a new updater, so the failure of the first cannot carry over. The group has
    // one task, so the count of ended tasks is 0 or 1.
    const auto run = [&] {
        CHistDataUpdater updater(night.schedule.AllGroups().front(), CHistDataUpdater::StartedBy::User);
        updater.Start(market.m_hWnd);
        REQUIRE(PumpUntil([&] { return updater.HasEnded(); }));
        return std::pair(updater.GetEndedTasks(), updater.HasFailed());
    };
    CHECK(run() == std::pair(0, true));
    market.Do("line on");
    CHECK(run() == std::pair(1, false));
}
