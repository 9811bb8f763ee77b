/*
 * Runs the indicators' formulas over made-up bars and checks their lines in several ways: against
 * reference figures, against passes that resume at the last bars, against prices in finer ticks,
 * and with extreme bars and parameters. One table of cases drives these tests, so a row added
 * there takes part in them. Smaller tests then trace single formulas with a handful of bars whose
 * results can be worked out by hand. Calculate makes one full pass over fresh lines; the resume
 * test calls the formulas itself.
 */
#include "charts/formulas/Averages.h"
#include "charts/formulas/Momentum.h"
#include "charts/formulas/PriceBins.h"
#include "charts/formulas/Ranges.h"
#include "charts/formulas/Records.h"
#include "charts/formulas/Trends.h"
#include "charts/formulas/Volumes.h"
#include "charts/formulas/ZigZag.h"
#include "charts/indicators/Catalog.h"
#include "tests/support/Testing.h"

namespace {

using Values = std::vector<double>;
constexpr double NONE = TA_EMPTY;

// Owns the columns that the formulas see as spans. What Columns returns is valid as long as the
// Bars lives and its vectors keep their size.
struct Bars {
    Values open, high, low, close, volume;
    std::array<Values, 4> extra;

    int Count() const { return static_cast<int>(close.size()); }
    TAColumns Columns() const { return {open, high, low, close, volume, {extra[0], extra[1], extra[2], extra[3]}}; }
};

// The same seed gives the same bars on each run, which the reference figures depend on. They
// depend on the order and number of the draws as well, so a change to the loop invalidates them.
Bars RandomBars(int count, unsigned seed = 12345)
{
    const auto next = [&](int choices) {
        // The mask keeps 31 bits, so the shifted number fits an int and the remainder is never
        // negative.
        seed = (seed * 1103515245 + 12345) & 0x7fffffff;
        return static_cast<int>(seed >> 8) % choices;
    };
    Bars bars;
    double close = 5000;
    for (int i = 0; i < count; ++i) {
        const double open = bars.open.emplace_back(close + 10 * (next(5) - 2));
        close = bars.close.emplace_back(open + 10 * (next(17) - 8));
        bars.high.push_back(std::max(open, close) + 10 * next(5));
        bars.low.push_back(std::min(open, close) - 10 * next(5));
        bars.volume.push_back(100 * next(50));
        for (Values& extra : bars.extra)
            extra.push_back(100 + next(800));
    }
    return bars;
}

// Bars whose prices, volume and record all hold the same number.
Bars FlatBars(const Values& values)
{
    return {values, values, values, values, values, {values, values, values, values}};
}

TALines Calculate(TAFormula formula, const Bars& bars, const TAParams& p, int origin = 0, double ticksPerPoint = 100)
{
    TALines lines(bars.Count());
    formula(bars.Columns(), lines, p, {.end = bars.Count(), .origin = origin, .ticksPerPoint = ticksPerPoint});
    return lines;
}

Values ValuesOf(TALine line)
{
    return {line.begin(), line.end()};
}

// Reference: what a line of a formula must be for RandomBars(150), with running totals from bar 10 on. firstBar is its
// first bar with a value; weightedSum adds up each value times (bar + 1). The figures were calculated straight from the
// definitions, not with this code.
struct Reference {
    int firstBar;
    // The factor ties a value to its place: unequal values swapped between two bars change this
    // sum, but not a plain one.
    double weightedSum;
};

const struct Case {
    std::string name;
    TAFormula formula;
    TAParams p;
    std::vector<Reference> lines;
} cases[] = {
    {"MA", CalcMA, {5, 0, 0}, {{4, 62295216}}},
    {"MA", CalcMA, {10, 1, 4}, {{9, 62147149.48}}},
    {"MA", CalcMA, {7, 2, 3}, {{6, 62247064.17}}},
    {"MA", CalcMA, {3, 0, 5}, {{2, 62332213.33}}},
    {"BBands",
     CalcBBands,
     {20, 150, 200, 2},
     {{19, 63992391.02}, {19, 62722353.51}, {19, 61452316}, {19, 59758932.66}, {19, 58065549.31}}},
    {"MAChannel", CalcMAChannel, {10, 3, 4, 1}, {{9, 64005437.03}, {9, 62141201}, {9, 59655552.96}}},
    {"BandB", CalcBandB, {20, 200, 200, 3}, {{19, 61478.97931}, {19, 61348.69878}, {19, 508636.6109}}},
    {"Alligator", CalcAlligator, {}, {{20, 61259905.35}, {12, 62025830.15}, {7, 62266918.7}}},
    {"RSV", CalcRSV, {9}, {{8, 530974.9783}}},
    {"KD", CalcKD, {9, 3, 4}, {{7, 522458.7742}, {7, 518562.8172}, {8, 530974.9783}}},
    {"KDRSV", CalcKDRSV, {9, 3}, {{7, 531374.9783}, {7, 522458.7742}}},
    {"KDJ", CalcKDJ, {9, 3, 4, 1}, {{7, 522458.7742}, {7, 518562.8172}, {7, 530250.6883}, {8, 530974.9783}}},
    {"KDJ", CalcKDJ, {9, 3, 4, 2}, {{7, 522458.7742}, {7, 518562.8172}, {7, 510770.9031}}},
    {"RSI", CalcRSI, {6, 12}, {{6, 551030.4312}, {12, 556977.6687}}},
    {"TRIX", CalcTRIX, {9, 15}, {{9, -62.24718079}, {15, 201.1243839}}},
    {"Psy", CalcPsy, {12, 24}, {{12, 509116.6667}, {24, 508737.5}}},
    {"MACD", CalcMACD, {12, 26, 9}, {{26, 24845.76808}, {26, 68083.17697}, {26, -43237.40889}}},
    {"Bias", CalcBias, {5, 10, 20}, {{4, 34.62315918}, {9, -440.6775227}, {19, -1867.876468}}},
    {"BiasOsc", CalcBiasOsc, {3, 6}, {{5, 140.3201235}}},
    {"MAOsc", CalcMAOsc, {5, 10}, {{9, -282.23}}},
    {"DPO", CalcDPO, {10}, {{15, -119712}}},
    {"MTM", CalcMTM, {10}, {{10, -105190}, {19, -137316}}},
    {"ACC", CalcACC, {10}, {{20, -89730}}},
    {"MO", CalcMO, {10}, {{10, 1125443.799}}},
    {"RC", CalcRC, {12, 8}, {{12, -22.51590205}, {20, -22.19807892}}},
    {"MAM", CalcMAM, {10, 7}, {{16, -104677}}},
    {"DKX", CalcDKX, {10}, {{40, 580520.026}, {40, 581376.1054}, {40, 579362.9}}},
    {"AR", CalcAR, {26}, {{25, 1086131.798}}},
    {"BR", CalcBR, {26}, {{25, 1162759.917}}},
    {"ADO", CalcADO, {}, {{0, 562432.9607}}},
    {"HLO", CalcHLO, {}, {{1, 545825.4054}}},
    {"ADI", CalcADI, {}, {{0, 43238.3}}},
    {"WAD", CalcWAD, {}, {{10, 4320120}}},
    {"ATR", CalcATR, {14}, {{13, 918288.5714}}},
    {"VHF", CalcVHF, {42}, {{42, 2168.621931}}},
    {"MI", CalcMI, {9, 25}, {{33, 267377.9644}}},
    {"DMI", CalcDMI, {14}, {{13, 251436.6817}, {13, 221394.1608}, {13, 247723.7243}}},
    {"DMIOsc", CalcDMIOsc, {14}, {{13, 30042.52092}}},
    {"CCI", CalcCCI, {14, 28, 42}, {{26, -132967.2177}, {54, -206260.7497}, {82, -295812.7268}}},
    {"Wil", CalcWil, {14, 28, 42}, {{13, -605229.1303}, {27, -586875.3372}, {41, -552776.058}}},
    {"Oscillator", CalcOscillator, {7, 14, 28, 6}, {{28, 525303.7918}}},
    {"VolMA",
     CalcVolMA,
     {5, 10, 20, 60},
     {{0, 26800600}, {4, 26794620}, {9, 26776370}, {19, 26427490}, {59, 23179965}}},
    {"VAO", CalcVAO, {}, {{0, 62051.5257}}},
    {"TAPI", CalcTAPI, {}, {{0, 4873.60381}}},
    {"VR", CalcVR, {26}, {{26, 1064586.296}}},
    {"VRC", CalcVRC, {12}, {{12, 1259488.225}}},
    {"PVC", CalcPVC, {10}, {{9, -10045.77016}}},
    {"MFI", CalcMFI, {6}, {{6, 472096.6018}}},
    {"EMV", CalcEMV, {14}, {{1, -564.6057227}, {14, -1848.060981}}},
    {"OBV", CalcOBV, {}, {{0, 126126200}}},
    {"VA", CalcVA, {}, {{10, 137327055.9}}},
    {"VVA", CalcVVA, {}, {{10, 54871960.41}}},
    {"CV", CalcCV, {}, {{10, 2.01788222e+11}}},
    {"PVT", CalcPVT, {}, {{10, 2213452.335}}},
    {"NVI", CalcNVI, {}, {{10, 11716.62365}}},
    {"PVI", CalcPVI, {}, {{10, 11604.95142}}},
    {"CDP", CalcCDP, {}, {{1, 63234362.5}, {1, 62780935}, {1, 62336052.5}, {1, 61882625}, {1, 61437742.5}}},
    {"SAR", CalcSAR, {2, 3, 1}, {{0, 62418195.91}}},
    {"IKH", CalcIKH, {9, 26, 52}, {{8, 62213355}, {25, 60727650}, {0, 42739780}, {51, 55248822.5}, {77, 45822225}}},
    {"TWR", CalcTWR, {3}, {{0, 62337210}, {0, 62347470}, {0, 17221}}},
    {"TLB", CalcTLB, {3}, {{0, 62358930}, {0, 62196220}, {0, 30783}}},
    {"ZigZag", CalcZigZag, {2, 0, 3}, {{0, 62347470}}},
    {"NetBuying", CalcNetBuying, {}, {{10, 552535946}, {10, 5841808}}},
    {"NetTotal", CalcNetTotal, {}, {{10, 61875713}}},
    {"ADR", CalcADR, {10}, {{9, 12950.82845}}},
    {"OBOS", CalcOBOS, {10}, {{9, 6348646}}},
    {"BBRatio", CalcBBRatio, {10}, {{0, 585503.7105}, {9, 594263.5682}}},
    {"STIX", CalcSTIX, {10}, {{10, 592450.6695}}},
    {"ARMS", CalcARMS, {}, {{0, 23694.58087}}},
    {"OTI", CalcOTI, {}, {{9, 12743.45259}}},
    {"DistriIndex", CalcDistriIndex, {5, 20}, {{4, -540921.8}, {19, -785138.45}, {0, -462939}}},
};

}  // namespace

TEST_CASE("every indicator's formula is among the cases")
{
    for (const int id : GetIndicatorIds()) {
        const TAFormula formula = FindTASpec(id)->formula;
        CHECK_MESSAGE((!formula || std::ranges::count(cases, formula, &Case::formula) > 0), "give ",
                      GetIndicatorTitle(id), " a row in `cases`");
    }
}

TEST_CASE("every formula gives its reference values")
{
    const Bars bars = RandomBars(150);
    for (const Case& c : cases) {
        TALines lines = Calculate(c.formula, bars, c.p, 10);
        for (int line = 0; line < std::ssize(c.lines); ++line) {
            INFO(c.name, " line ", line);
            // If the formula wrote fewer lines than listed, this adds an empty one, and the search
            // below ends at 150, which is no listed first bar.
            const TALine values = lines[line];
            double weightedSum = 0;
            // Empty bars count as 0, since -2147483648 would swamp the sum.
            for (int i = 0; i < bars.Count(); ++i)
                weightedSum += values[i] == NONE ? 0 : lines.Get(line, i) * (i + 1);
            INFO("with the sum ", fmt::format("{:.10g}", weightedSum));
            CHECK(std::ranges::find_if(values, [](double v) { return v != NONE; }) - values.begin()
                  == c.lines[line].firstBar);
            CHECK(weightedSum == doctest::Approx(c.lines[line].weightedSum).epsilon(1e-8));
        }
    }
}

TEST_CASE("an indicator whose values are prices in ticks says so")
{
    constexpr int EMV = 2010;  // EMV grows with the square of the prices, so the loop below skips it
    // Tells how a value grows when prices get one more decimal: tenfold in ticks, to a tenth for a
    // volume per price, and otherwise not at all.
    const auto growthOf = [](TANumber number) {
        const bool isInTicks =
            number == TANumber::Price || number == TANumber::PriceDifference || number == TANumber::Money;
        return isInTicks ? 10 : number == TANumber::VolumePerPrice ? 0.1 : 1;
    };
    const Bars bars = RandomBars(150);
    Bars finer = bars;  // the same prices with one more decimal
    for (const auto column : {&Bars::open, &Bars::high, &Bars::low, &Bars::close})
        std::ranges::for_each(finer.*column, [](double& price) { price *= 10; });

    for (const int id : GetIndicatorIds()) {
        const TASpec& spec = *FindTASpec(id);
        const Case* c = std::ranges::find(cases, spec.formula, &Case::formula);
        if (c == std::end(cases) || id == EMV)
            continue;
        const double value = Calculate(c->formula, bars, c->p).Get(0, bars.Count() - 1);
        // The finer bars go with 1000 ticks to a point instead of 100, so both calls see the same
        // prices.
        CHECK_MESSAGE(Calculate(c->formula, finer, c->p, 0, 1000).Get(0, bars.Count() - 1)
                          == doctest::Approx(growthOf(spec.number) * value),
                      GetIndicatorTitle(id), " reads as other than it is: see `number` in its row");
    }
}

TEST_CASE("resuming at the last bars gives what computing anew gives")
{
    constexpr int COUNT = 110, ORIGIN = 10, FREE_PLACES = 3;
    Bars settled = RandomBars(COUNT);
    // The record lacks a value at the first bar and at two bars in a row, so that passes also
    // begin at, within and after a gap.
    for (Values& extra : settled.extra)
        extra[0] = extra[40] = extra[41] = NONE;
    const Bars other = RandomBars(COUNT, 99);

    for (const Case& c : cases) {
        // These lines live through the whole loop over the bars. What a formula finds before
        // `start` is therefore the product of many earlier passes, as after a series of ticks.
        TALines resumed;
        const auto resumeAndCompare = [&](const Bars& bars, int start, int end) {
            TALines anew(end + FREE_PLACES);
            c.formula(bars.Columns(), anew, c.p, {0, end, ORIGIN, 100});
            resumed.EmptyFrom(start, end + FREE_PLACES);
            c.formula(bars.Columns(), resumed, c.p, {start, end, ORIGIN, 100});
            // Sums carried along can round differently from sums built anew, so tiny differences
            // are allowed.
            const auto same = [](double a, double b) { return std::abs(a - b) < 1e-7; };
            for (int line = 0; line < anew.GetCount(); ++line)
                REQUIRE_MESSAGE(std::ranges::equal(anew[line], resumed[line], same), c.name, " line ", line, " at ",
                                end);
        };
        // Each bar is first calculated with other prices, then with its final ones, alone or together with the next
        // bar.
        for (int last = 0; last < COUNT; ++last) {
            // Here bar `last` is still unfinished: its prices and volume come from the other
            // series, and at every third bar the first value of the record is missing.
            Bars opening = settled;
            for (const auto column : {&Bars::open, &Bars::high, &Bars::low, &Bars::close, &Bars::volume})
                (opening.*column)[last] = (other.*column)[last];
            opening.extra[0][last] = last % 3 ? other.extra[0][last] : NONE;
            // Starting one bar earlier also recalculates the bar before with its final prices. For
            // an even bar this is the first time it gets them: bar 4 is opened in the turn for 4
            // and settled in the turn for 5.
            resumeAndCompare(opening, std::max(last - 1, 0), last + 1);
            if (last % 2)
                resumeAndCompare(settled, last, last + 1);
        }
    }
}

TEST_CASE("odd bars and odd parameters give finite values or none")
{
    Bars withGaps = RandomBars(100);
    // Every seventh bar lacks one of the four record values, and which one changes from gap to
    // gap: bar 0 lacks value 0, bar 7 value 3, bar 14 value 2.
    for (int i = 0; i < 100; i += 7)
        withGaps.extra[i % 4][i] = NONE;
    const Bars inputs[] = {RandomBars(0),
                           RandomBars(1),
                           RandomBars(2),
                           FlatBars(Values(100, 5000)),
                           FlatBars(Values(100, 0)),
                           FlatBars(Values(100, -50)),
                           withGaps};
    // The parameter sets add zeros, negative numbers and a period of 999, which is longer than the
    // inputs.
    for (const Case& c : cases)
        for (const TAParams& p :
             {c.p, {0, 0, 0, 0}, {1, 1, 1, 1}, {-3, -3, -3, -3}, {3, 0, 3, 0}, {0, 3, 0, 3}, {999, 999, 999, 999}})
            for (const Bars& bars : inputs) {
                TALines lines = Calculate(c.formula, bars, p);
                for (int line = 0; line < lines.GetCount(); ++line) {
                    INFO(c.name, " line ", line, ", p[0] ", p[0], ", input ", &bars - inputs);
                    // The comparison is false for NaN and infinity. It also catches TA_EMPTY used
                    // as a number: a price of 5000 added to it gives about -2.1 billion, far
                    // beyond the bound.
                    CHECK(std::ranges::all_of(lines[line], [](double v) { return v == NONE || std::abs(v) < 1e8; }));
                }
            }
}

TEST_CASE("equal prices give each oscillator's neutral value")
{
    // RSV and the place in the bands divide by a range that is 0 here, so they have no value,
    // while KD still gives 50.
    const struct {
        std::string name;
        TAFormula formula;
        int line;
        double value;
    } neutrals[] = {
        {"KD", CalcKD, 0, 50},
        {"RSV", CalcRSV, 0, NONE},
        {"RSI", CalcRSI, 0, 50},
        {"Wil", CalcWil, 0, -50},
        {"CCI", CalcCCI, 0, 0},
        {"AR", CalcAR, 0, 1000},
        {"ADO", CalcADO, 0, 50},
        {"VHF", CalcVHF, 0, 1},
        {"DMI", CalcDMI, 0, 20},
        {"VR", CalcVR, 0, 100},
        {"MFI", CalcMFI, 0, 0},
        {"width", CalcBandB, 0, 0},
        {"place in the bands", CalcBandB, 2, NONE},
    };
    for (const auto& c : neutrals) {
        INFO(c.name);
        CHECK(Calculate(c.formula, FlatBars(Values(40, 5123)), {9, 3, 3, 3}).Get(c.line, 39)
              == doctest::Approx(c.value));
    }
}

TEST_CASE("a bar without a record has no value and does no harm to later bars")
{
    // The first two record values differ by 0, 10, none, 20, 30, 40 and 50.
    Bars bars = FlatBars({10, 20, NONE, 30, 40, 50, 60});
    bars.extra[1] = {10, 10, NONE, 10, 10, 10, 10};
    // The total begins at bar 1 with 10, skips the gap and goes on with 10 + 20 = 30.
    CHECK(ValuesOf(Calculate(CalcNetTotal, bars, {}, 1)[0]) == Values{NONE, 10, NONE, 30, 60, 100, 150});
    // Bar 3 adds 10 and 20 around the gap. The three bars up to bar 4 begin with the gap, and it
    // has no value; bar 5 adds 20, 30 and 40.
    CHECK(ValuesOf(Calculate(CalcOBOS, bars, {3})[0]) == Values{NONE, NONE, NONE, 30, NONE, 90, 120});
    CHECK(ValuesOf(Calculate(CalcSTIX, bars, {1})[0])[3] == NONE);
    // At bar 4 the record holds 40 and 10, and 40 of 50 is 80 percent.
    CHECK(ValuesOf(Calculate(CalcSTIX, bars, {1})[0])[4] == doctest::Approx(80));
}

TEST_CASE("the leading spans reach into the places after the last bar")
{
    TALines lines(6);
    // The first span is the mean of the one-bar and the two-bar middle: at bar 1 (20 + 15) / 2 =
    // 17.5, shown two bars later, at 3. The second is the three-bar middle, (10 + 30) / 2 = 20 at
    // bar 2, shown at 4.
    CalcIKH(FlatBars({10, 20, 30}).Columns(), lines, {1, 2, 3}, {.end = 3});
    CHECK(ValuesOf(lines[IKH_FIRST_SPAN]) == Values{NONE, NONE, NONE, 17.5, 27.5, NONE});
    CHECK(ValuesOf(lines[IKH_SECOND_SPAN]) == Values{NONE, NONE, NONE, NONE, 20, NONE});
}

TEST_CASE("the zigzag joins the turning points that lie a threshold apart")
{
    using enum ZigZagPivot::Kind;
    // The threshold is 5 percent, or 5 points where the second parameter is 1. In the small dip,
    // 120 to 117 is only 2.5 percent, so the high moves on to 125. In points, 5 are 500 ticks:
    // 1499 is one short and 1500 suffices. Of equal peaks the last one counts. The final pivot is
    // the open end, which needs no threshold, such as 101 after 100. The pivot just before `from`
    // is kept as well, so that the line can enter the view.
    const struct {
        std::string when;
        Values prices;
        TAParams p;
        int from;
        std::vector<ZigZagPivot> pivots;
    } zigzags[] = {
        {"open end falls", {100, 110, 120, 115, 104}, {5}, 0, {{2, 120, High}, {4, 104, Low}}},
        {"small dip", {100, 120, 117, 125, 100, 101}, {5}, 0, {{3, 125, High}, {4, 100, Low}, {5, 101, High}}},
        {"plateau", {100, 120, 120, 120, 100}, {5}, 0, {{3, 120, High}, {4, 100, Low}}},
        {"open end passes the peak", {100, 80, 120, 118, 130}, {5}, 0, {{1, 80, Low}, {4, 130, High}}},
        {"points", {1000, 1499, 1000, 1500, 1400}, {5, 1}, 0, {{3, 1500, High}, {4, 1400, Low}}},
        {"one before the view",
         {100, 80, 120, 80, 120, 80, 90},
         {5},
         4,
         {{3, 80, Low}, {4, 120, High}, {5, 80, Low}, {6, 90, High}}},
        {"no turn", {100, 101, 100, 101}, {5}, 0, {}},
    };
    for (const auto& c : zigzags) {
        INFO(c.when);
        const Bars bars = FlatBars(c.prices);
        CHECK(GetZigZagPivots(Calculate(CalcZigZag, bars, c.p), c.from, bars.Count()) == c.pivots);
    }
}

TEST_CASE("a close on a boundary counts for the upper bin, the highest for the last")
{
    // Bar 0 lies outside the range 1 to 6 and is left out. Four bins from 100 to 200 are 25 wide:
    // 149 falls in the second, 150 starts the third, and 175 and 200 share the last. Volume equals
    // price here, hence 175 + 200 = 375.
    const Bars bars = FlatBars({999, 100, 150, 200, 175, 149});
    Values volumes;
    for (const PriceBin& bin : CalcPriceBins(bars.Columns(), 1, 6, 4))
        volumes.push_back(bin.Volume);
    CHECK(volumes == Values{100, 149, 150, 375});
    // With equal prices the bins would have no width, so there are none.
    CHECK(CalcPriceBins(FlatBars({5, 5}).Columns(), 0, 2, 4).empty());
}
