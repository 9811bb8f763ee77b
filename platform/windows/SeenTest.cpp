/*
 * Checks which value CSeen takes a press to be meant for. The tests pass made-up times to Show and
 * Expect, so that they never wait, and then set the moment of the press with a CSeenPicture, which
 * counts until its scope ends. CSeenPicture::s_hitCameAt is shared by all cases and has to be
 * reset by hand.
 */
#include "platform/windows/Seen.h"
#include "tests/support/Testing.h"

using namespace std::chrono_literals;
using Clock = CSeenPicture::Time::clock;

// A press at 1600 ms gives an aim time of 1100, after the change at 1000, so the new record
// counts; a press at 1400 gives 900, and it doesn't. Where the picture dates from 990, the old
// record is found, which nothing precedes. ChangeBy::Hand skips the comparison of times.
TEST_CASE("a press is for the record that had stood under it for half a second, or that its user has scrolled there")
{
    const auto start = Clock::now();
    const struct {
        const char* when;
        std::chrono::milliseconds changed, shown, pressed;  // times since the start
        ChangeBy by;
        const char* record;  // the record on the screen when the press was made
        bool isMeant;
    } cases[] = {
        {"long after it came", 1000ms, 1600ms, 1600ms, ChangeBy::Program, "new", true},
        {"just after it came", 1000ms, 1400ms, 1400ms, ChangeBy::Program, "new", false},
        {"just before it came, handled later", 1000ms, 990ms, 990ms, ChangeBy::Program, "old", true},
        {"before a busy program had painted it", 1000ms, 990ms, 1600ms, ChangeBy::Program, "old", true},
        {"as soon as the scrolled rows are there", 1000ms, 1010ms, 1010ms, ChangeBy::Hand, "new", true},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        CSeen<std::string> record;
        record.Show("old", start);
        // Expect must come before Show, which uses up the expectation and stores it with the new
        // value.
        record.Expect(c.by, start + c.changed);
        record.Show("new", start + c.changed);
        const CSeenPicture picture(start + c.shown, start + c.pressed);
        REQUIRE(record.GetShown());
        CHECK(*record.GetShown() == c.record);
        CHECK(record.HadStood([](const std::string& shown) { return shown; }) == c.isMeant);
    }
}

TEST_CASE("a record is in doubt where it has replaced another by itself, also where the place was empty between")
{
    const auto now = Clock::now();
    const struct {
        const char* what;
        // The texts that follow "old", one each 100 ms, and who causes them.
        std::vector<std::pair<const char*, ChangeBy>> shown;
        bool isInDoubt;
    } cases[] = {
        {"it has come by itself", {{"new", ChangeBy::Program}}, true},
        {"the user has chosen what is listed", {{"new", ChangeBy::User}}, false},
        {"his choice empties the list, and the answer fills it",
         {{"", ChangeBy::User}, {"new", ChangeBy::Program}},
         false},
        {"the program has emptied the list", {{"", ChangeBy::Program}, {"new", ChangeBy::Program}}, true},
        {"after his choice another one comes",
         {{"", ChangeBy::User}, {"his", ChangeBy::Program}, {"new", ChangeBy::Program}},
         true},
    };
    for (const auto& c : cases) {
        INFO(c.what);
        CSeen<std::string> record;
        record.Show("old", now - 1min);
        auto time = now;
        for (const auto& [text, by] : c.shown) {
            record.Expect(by, time += 100ms);
            record.Show(text, time);
        }
        // The aim time is now + 500 ms and the last change comes at 300 ms at the latest, so
        // HadStood is true in each case. Only the doubt differs: the look-up time is now - 1 s,
        // and a record noted in s_hitCameAt is later than that.
        const CSeenPicture picture(now + 1s, now + 1s);
        // HadStood only ever raises this time, so a value left by the case before would look like
        // a doubt.
        CSeenPicture::s_hitCameAt = {};
        CHECK(record.HadStood([](const std::string& shown) { return shown; }));
        CHECK((CSeenPicture::s_hitCameAt > CSeenPicture::GetLookUpTime()) == c.isInDoubt);
    }
    CSeenPicture::s_hitCameAt = {};
}

TEST_CASE("a price that came and went in a blink is not what a press was for")
{
    struct Quote {
        int bid, volume;
        bool operator==(const Quote&) const = default;
    };
    CSeen<Quote> quote;
    const auto fell = Clock::now();
    quote.Show({880, 1}, fell - 420ms);
    quote.Show({700, 1}, fell - 220ms);
    quote.Show({880, 2}, fell - 200ms);
    quote.Show({880, 3}, fell - 100ms);
    quote.Show({870, 4}, fell);
    quote.Show({870, 5}, fell);
    // A press at 40 ms can answer only what came up to -210 ms. That is the 700, but it stood for
    // just 20 ms, so the 880 before it counts. At 200 ms the limit is -50, and 880 had stood from
    // -200 to 0. At 400 ms the limit is 150, which takes in the 870.
    for (const auto& [pressed, bid] : {std::pair(40ms, 880), {200ms, 880}, {400ms, 870}}) {
        CAPTURE(pressed.count());
        const CSeenPicture picture(CSeenPicture::Time::max(), fell + pressed);
        CHECK(quote.GetAimed(&Quote::bid) == bid);
    }
    // With no picture set, the newest quote counts. Compared as a whole, quotes with equal bids
    // differ by their volume.
    CHECK(quote.GetAimed().volume == 5);
}
