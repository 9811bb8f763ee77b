/*
 * Checks how a hosted line pairs its bars with those of the host, by drawing it into a small
 * bitmap and probing a few pixels. Most closes are 150, which puts the line on the probed row. The
 * last case passes the line's anchors to CDRMarkerSet, as a chart would.
 */
#include "charts/kline/places/HostedLine.h"

#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/places/DRMarkerSet.h"
#include "modules/utility/Frequency.h"
#include "platform/drawing/Bitmap.h"
#include "platform/drawing/DC.h"
#include "tests/support/Testing.h"

namespace {

// Adding a day gives a date as a number: 20240600 + 3 is 20240603.
constexpr int JUNE = 20240600;
constexpr COLORREF WHITE = 0xFFFFFF;
// Five slots of 10 pixels have their centres at x 5, 15, 25, 35 and 45. A close of 150 lies at y
// 50, halfway between 200 and 100.
const TAScale scale{{0, 0, 50, 100}, {200, 100}};

// `closes` has a close for each day of the month.
CKBarSeries BarsOf(const std::map<int, int>& closes, int frequency = FREQ_DAY)
{
    std::vector<VELHistData> history;
    for (const auto& [day, close] : closes)
        history.push_back({.date = JUNE + day, .close = close});
    CKBarSeries bars(frequency, {});
    bars.SetHistory(SharedSeries(std::move(history)));
    return bars;
}

// A character for each border between the five slots, then one for the middle of the first slot: '-' where the line is
// drawn.
CString Draw(const CHostedLine& line)
{
    CDC dc;
    CBitmap picture;
    picture.CreateCompatibleBitmap(&dc, 50, 100);
    dc.SelectObject(&picture);
    line.DrawLineOnHost(dc, scale, WHITE, 2);
    CString drawn;
    // A segment between two neighbouring slots crosses the border between them, so each of the
    // first four characters tells whether two slots are joined.
    for (const int x : {10, 20, 30, 40, 4})
        drawn += picture.GetPixel({x, 50}) != 0 ? '-' : ' ';
    return drawn;
}

}  // namespace

TEST_CASE("a second symbol's line follows the host's days and breaks where it did not trade")
{
    const CKBarSeries host = BarsOf({{3, 1}, {4, 1}, {5, 1}, {6, 1}, {10, 1}});
    const auto lineOf = [&](const std::map<int, int>& closes) { return CHostedLine(BarsOf(closes), host, 0, 4); };

    // The days 3, 4, 6 and 10 are the host slots 0, 1, 3 and 4, which gives two segments. The host
    // has no bar on the 7th, so its 190 drops out.
    CHECK(Draw(lineOf({{3, 150}, {4, 150}, {6, 150}, {7, 190}, {10, 150}})).starts_with("-  -"));
    // Slots 1 and 3 are not neighbours, and two single points leave nothing to draw.
    CHECK(Draw(lineOf({{4, 150}, {6, 150}})) == "     ");
    // Only the 3rd is left, so the line is a dot around x 5.
    CHECK(Draw(lineOf({{3, 150}, {7, 150}})) == "    -");

    const CHostedLine line = lineOf({{3, 180}, {4, 120}, {6, 180}, {7, 190}, {10, 130}});
    CHECK(line.GetCloseRange() == TARange{180, 120});
    // The close of 180 occurs at the slots 0 and 3, and the later one counts.
    CHECK(line.FindHighLowBars().first.hostSlot == 3);
    CHECK(line.FindHighLowBars().second.hostSlot == 1);
}

TEST_CASE("weeks meet on the host whichever day they bear, and the newest always joins the line")
{
    const CKBarSeries host = BarsOf({{7, 1}, {14, 1}, {21, 1}, {28, 1}}, FREQ_WEEK);
    // The 25th belongs to the host's week of the 28th, slot 3, but as the newest point it moves to
    // slot 2, next to the 13th.
    CHECK(Draw(CHostedLine(BarsOf({{6, 150}, {13, 150}, {25, 150}}, FREQ_WEEK), host, 0, 4)).starts_with("--  "));
}

TEST_CASE("hours meet on the host although its day opens a quarter of an hour earlier")
{
    const auto hoursFrom = [](int hour, int minute, int count) {
        std::vector<VELHistData> history;
        for (int bar = 0; bar < count; ++bar)
            history.push_back({.date = JUNE + 3, .time = (hour + bar) * 10000 + minute * 100, .close = 150});
        CKBarSeries bars(FREQ_60_MIN, {{Hms(hour * 10000 + minute * 100), Hms(134500)}});
        bars.SetHistory(SharedSeries(std::move(history)));
        return bars;
    };
    const CKBarSeries future = hoursFrom(8, 45, 5), index = hoursFrom(9, 0, 5);
    CHECK(Draw(CHostedLine(index, future, 0, 4)).starts_with("----"));
    CHECK(Draw(CHostedLine(future, index, 0, 4)).starts_with("----"));
}

TEST_CASE("ex-dividend marks stand over the hosted line")
{
    const CKBarSeries host = BarsOf({{3, 1}, {4, 1}, {5, 1}, {6, 1}}), bars = BarsOf({{5, 150}, {7, 160}});
    const CHostedLine line(bars, host, 0, 4);
    CDRMarkerSet markers;
    markers.MatchEvents({{.texts = {"20240605", "", "1"}}, {.texts = {"20240607", "", "2"}}}, bars, JUNE + 10);
    markers.Place(scale.rect, [&](int slot) { return line.GetAnchor(slot, scale); });
    // The event on the 5th is at host slot 2, so its anchor is (25, 50). The mark is 16 pixels
    // wide around x 25 and ends 2 pixels above y 50.
    CHECK(markers.GetMarkers().at(0).rect == CRect(17, 32, 33, 48));
    // The 7th is not on the line, so GetAnchor returns nothing and the mark stays out of view.
    CHECK(markers.GetMarkers().at(1).rect.IsRectEmpty());
}
