/*
 * Checks the pure calculations behind the price axis and the time axis with tables of cases. Each
 * case gives a range or a row of bars and the labels or limits expected from it. Prices are whole
 * hundredths, so 104000 stands for 1040.00.
 */
#include "charts/kline/places/PriceAxis.h"
#include "charts/kline/places/TimeAxis.h"
#include "market/testing/TestMarket.h"
#include "modules/records/StockAttr.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

namespace {

// Price labels and time labels both have a text, so one template serves both. Joining the texts
// lets a single comparison check their number, order and wording.
template <class Label>
CString TextsOf(const std::vector<Label>& labels)
{
    std::vector<CString> texts;
    for (const Label& label : labels)
        texts.push_back(label.text);
    return Join(texts, "|");
}

}  // namespace

TEST_CASE("the price axis names prices that the symbol can have, a line apart")
{
    CTestMarket market;
    const struct {
        const char* symbol;
        TARange range;
        bool logarithmic;
        const char* texts;
    } cases[] = {
        {"2330.TW", {104000, 84000}, false, "1000|950|900"},
        {"2330.TW", {94200, 93800}, false, "941|940|939"},
        {"2330.TW", {4640, 4600}, false, "46.30|46.20|46.10"},
        {"2330.TW", {110000, 1000}, true, "755|290|115|45|15"},
        {"TSE.TW", {2201234, 2180000}, false, "21950|21900|21850"},
    };
    // In the first case a step of 50 within a range of 200 takes 25 of the 100 pixels, enough for
    // a line of 16; a step of 20 would take only 10. The price 850 would lie 5 pixels above the
    // lower edge, and no label is expected there.
    for (const auto& c : cases)
        CHECK(TextsOf(CalcPriceAxisLabels(CStaticKey(c.symbol), {{0, 0, 100, 100}, c.range, c.logarithmic}, 16))
              == CString(c.texts));
}

TEST_CASE("the main chart leaves room around its bars, and holds its range while they fit")
{
    CTestMarket market;
    const struct {
        const char* when;
        PriceSpread spread;
        TARange range;
    } cases[] = {
        {"wide", {{11000, 10000}}, {11030, 9970}},
        {"twenty ticks", {{1020, 1000}}, {1022, 998}},
        {"eight ticks", {{1008, 1000}}, {1012, 996}},
        {"one price", {{1000, 1000}}, {1001, 999}},
        {"highest and lowest price", {.bars = {10800, 10000}, .withLabels = true}, {10930, 9870}},
        {"a line far above", {{10850, 10000}, TARange{20000, 10400}}, {11078, 9912}},
        {"three rows of titles", {.bars = {10650, 10000}, .overlays = TARange(), .titleRows = 3}, {10980, 9920}},
        {"inside the held range", {.bars = {11000, 10000}, .held = {11001, 9000}}, {11001, 9000}},
        {"at its edge", {.bars = {11000, 10000}, .held = {11000, 9000}}, {11030, 9970}},
    };
    // The last two cases differ by one unit: a held maximum of 11001 above bars up to 11000 is
    // kept, but 11000 is not, and the range becomes that of the case "wide".
    for (const auto& c : cases) {
        INFO(c.when);
        const TARange range = CalcMainChartLabelHighLow(CStaticKey("2330.TW"), c.spread, {200, 20}, false);
        // The epsilon is relative: near 11000 it lets the result differ by about 0.11.
        CHECK(range.max == doctest::Approx(c.range.max).epsilon(1e-5));
        CHECK(range.min == doctest::Approx(c.range.min).epsilon(1e-5));
    }
}

TEST_CASE("the time axis names the turns that suit the frequency")
{
    CTestMarket market;
    const struct {
        int frequency;
        CTime first;
        int stepSecs, count;
        const char* texts;
    } cases[] = {
        {FREQ_DAY, {20241104, 0}, SECONDS_PER_DAY, 100, "2024/11/04|12|2025/01|02"},
        {FREQ_WEEK, {20240105, 0}, 7 * SECONDS_PER_DAY, 60, "2024/01/05|03|06|09|2025"},
        {FREQ_MONTH, {20220615, 0}, 30 * SECONDS_PER_DAY, 30, "2022/06|2023|2024"},
        {FREQ_5_MIN, {20240612, 90000}, 300, 54, "06/12 09:00|10|11|12|13"},
        {FREQ_TICK, {20240612, 95930}, 2, 100, "06/12 09:59|10:00|10:01|10:02"},
        {FREQ_60_MIN, {20240611, 0}, 3600, 60, "06/11 00:00|06/12|06/13"},
    };
    for (const auto& c : cases) {
        TABars bars;
        // The bars follow each other without nights or weekends. In the tick case 100 bars, 2
        // seconds apart, run from 09:59:30 to 10:02:48 and so pass three full minutes, each of
        // which gets a label.
        for (CTime time = c.first; std::ssize(bars) < c.count; time = time + c.stepSecs)
            bars.push_back({.Time = time.GetHhmmss(), .ShownDate = time.GetDate()});
        CHECK(TextsOf(CalcTimeAxisLabels(bars, c.frequency, {0, 0, 900, 100}, c.count, CFont(FACE_FIGURES, 14)))
              == CString(c.texts));
    }
}
