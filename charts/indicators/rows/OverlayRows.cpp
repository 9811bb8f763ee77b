/*
 * Builds the table of indicators that are mostly in the unit of the price itself, such as moving
 * averages, bands and stop points. The eight plain averages come from one helper, Average, which
 * ties each of them to AverageLookBack, so that the look-back follows the kind of average held in
 * the parameters. The other rows are written out in full. Most rows compute with a formula, and
 * several also name a make function for a drawing of their own.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

namespace {

// The bars an average needs before its values can be used, taken from the current parameters: p[0]
// is the length and p[1] the kind of average. As it is evaluated on the parameters and not on the
// row, a change of kind changes the look-back too.
int AverageLookBack(const TAParams& p)
{
    // An exponential average never quite forgets its start, so its length alone is too short. With
    // the usual factor 2 / (n + 1) and n = 20, the starting value still weighs (19 / 21)^20, about
    // 13.5 percent, after 20 bars. Other kinds return the length itself, 20 for p[0] = 20. The
    // braces around p[1] reject a narrowing conversion at compile time.
    return AverageType{p[1]} == AverageType::Exponential ? UntilSettled(p) : p[0];
}

// One moving average row; the callers vary just the id, the length and the color. Average(3004,
// 60, Color::KChartMA4), for example, gives id 3004 with TAParams{60}.
TASpec Average(int id, int bars, int color)
{
    // The name is the same for each average, so it can't tell a 5-bar line from a 60-bar one; the
    // title function is there for that. Only the length is given in the defaults, which leaves the
    // kind of average, p[1], to TAParams.
    return {.id = id,
            .name = 41173,  // MA
            .formula = CalcMA,
            .defaults = TAParams{bars},
            .lookBack = AverageLookBack,
            .series = {Colored(color, Line(NAME))},
            .number = TANumber::Price,
            .title = AverageTitle};
}

}  // namespace

// Rows 3010 and 3011 share MakeBands and the same parameter layout, so a change there touches
// both. Row 3014 adds p[1] to the longest period, because its spans are shifted along the time
// axis as well as computed over a period: with 9, 26, 52 that is 26 + 52 = 78 bars. Its labels use
// p1 three times, so the second parameter shows up in three lines. Row 3015 has neither a formula
// nor a reader and leaves the work to MakeVolumeByPrice. Row 3017 is the one that names a
// DataType.
TARows GetOverlayRows()
{
    // clang-format off
    static const TASpec specs[] = {
        Average(3001, 5, Color::KChartMA1),
        Average(3002, 10, Color::KChartMA2),
        Average(3003, 20, Color::KChartMA3),
        Average(3004, 60, Color::KChartMA4),
        Average(3005, 120, Color::KChartMA5),
        Average(3006, 240, Color::KChartMA6),
        Average(3007, 300, Color::KChartMA7),
        Average(3008, 360, Color::KChartMA8),
        // 鱷顎, 齒, 唇
        {.id = 3009, .formula = CalcAlligator, .lookBack = UntilSettled,
         .series = {Colored(Color::KChartAlligatorLine1, Line(41175)),
                    Colored(Color::KChartAlligatorLine2, Line(41176)),
                    Colored(Color::KChartAlligatorLine3, Line(41177))},
         .number = TANumber::Price},
        // MA
        {.id = 3010, .name = 41173, .formula = CalcMAChannel, .defaults = TAParams{10, 3, 3, 1},
         .lookBack = FirstPeriod, .series = {Colored(Color::KChartMAChannelLine1, Line(NAME))},
         .number = TANumber::Price, .title = ChannelTitle, .make = MakeBands},
        {.id = 3011, .name = 41179, .formula = CalcBBands, .defaults = TAParams{20, 200, 200, 1},
         .lookBack = FirstPeriod, .series = {Colored(Color::KChartBBandLine1, Line(NAME))}, .number = TANumber::Price,
         .title = BandTitle, .make = MakeBands},
        {.id = 3012, .name = 41180, .formula = CalcSAR, .defaults = TAParams{2, 2, 2}, .lookBack = UntilSettled,
         .style = TAStyle::Crosses, .series = {Colored(Color::KChartSARLine, Line(NAME))}, .number = TANumber::Price,
         .title = StopTitle},
        // CDP: AH, NH, CDP, NL, AL
        {.id = 3013, .name = 41183, .formula = CalcCDP,
         .series = {Colored(Color::KChartCDPAHLine, Line(41181)), Colored(Color::KChartCDPNHLine, Line(41182)),
                    Colored(Color::KChartCDPLine, Line(41183)), Colored(Color::KChartCDPNLLine, Line(41184)),
                    Colored(Color::KChartCDPALLine, Line(41185))},
         .number = TANumber::Price},
        // 轉換線, 樞紐線, 後行時間, 先行時間(1), 先行時間(2)
        {.id = 3014, .formula = CalcIKH, .defaults = TAParams{9, 26, 52},
         .lookBack = [](const TAParams& p) { return p[1] + LongestPeriod(p); },
         .series = {Colored(Color::KChartIKHTurningLine, Line(41186, "{text}{p0}")),
                    Colored(Color::KChartIKHStandardLine, Line(41187, "{text}{p1}")),
                    Colored(Color::KChartIKHDelayLine, Line(41188, "{text}{p1}")),
                    Colored(Color::KChartIKHFirstPrecedingSpan, Line(41189, "{text}{p1}")),
                    Colored(Color::KChartIKHSecondPrecedingSpan, Line(41190, "{text}{p2}"))},
         .number = TANumber::Price, .make = MakeIKH},
        // 價量累計圖
        {.id = 3015, .name = 41191, .defaults = TAParams{10}, .lookBack = Bars<0>,
         .series = {Colored(Color::Text, Line(NAME))}, .make = MakeVolumeByPrice},
        {.id = 3016, .name = 41192, .formula = CalcZigZag, .defaults = TAParams{5, 0, 3}, .lookBack = Bars<420>,
         .series = {Colored(Color::Text, Line(NAME))}, .number = TANumber::Price, .title = ZigZagTitle,
         .make = MakeZigZag},
        // 控盤者成本線
        {.id = 3017, .name = 41193, .data = {DataType::ControllerCost}, .defaults = TAParams{},
         .style = TAStyle::GappedLine, .series = {Line(NAME, NonZero<0>)}, .number = TANumber::Price,
         .make = MakeControllerCost},
    };
    // clang-format on
    return specs;
}
