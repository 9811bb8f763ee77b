#include "charts/indicators/rows/Words.h"

using namespace rows;

namespace {

int AverageLookBack(const TAParams& p)
{
    return AverageType{p[1]} == AverageType::Exponential ? UntilSettled(p) : p[0];
}

}  // namespace

TARows GetOverlayRows()
{
    // clang-format off
    static const TASpec specs[] = {
        // MA
        {.id = 3001, .name = 41173, .formula = CalcMA, .defaults = TAParams{5}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA1, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3002, .name = 41173, .formula = CalcMA, .defaults = TAParams{10}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA2, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3003, .name = 41173, .formula = CalcMA, .defaults = TAParams{20}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA3, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3004, .name = 41173, .formula = CalcMA, .defaults = TAParams{60}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA4, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3005, .name = 41173, .formula = CalcMA, .defaults = TAParams{120}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA5, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3006, .name = 41173, .formula = CalcMA, .defaults = TAParams{240}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA6, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3007, .name = 41173, .formula = CalcMA, .defaults = TAParams{300}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA7, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
        // MA
        {.id = 3008, .name = 41173, .formula = CalcMA, .defaults = TAParams{360}, .lookBack = AverageLookBack,
         .series = {Colored(Color::KChartMA8, Line(NAME))}, .number = TANumber::Price, .title = AverageTitle},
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
        // BBand
        {.id = 3011, .name = 41179, .formula = CalcBBands, .defaults = TAParams{20, 200, 200, 1},
         .lookBack = FirstPeriod, .series = {Colored(Color::KChartBBandLine1, Line(NAME))}, .number = TANumber::Price,
         .title = BandTitle, .make = MakeBands},
        // SAR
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
        // ZIGZAG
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
