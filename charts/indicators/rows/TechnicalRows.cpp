/*
 * Builds the table of classic technical indicators, such as RSI, KD, MACD and DMI. Each row names
 * a formula and no DataType, and its series give labels only, since the formula supplies the
 * values. Parameters tie a row together: the formula, the look-back and the label patterns all
 * work from the same set, where p0 is the first parameter. Changing the number or order of a row's
 * parameters therefore means going through all three. Two rows, the tower line and the new price
 * line, also have a make function.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

// Look-backs written as lambdas count bars. For 1010, 2 * 10 = 20: a 10-bar change starts at bar
// 11, and an average of ten of them at bar 20. For 1015, 24 changes need 24 + 1 = 25 bars. For
// 1016, two nested 42-bar averages need 2 * 42 - 1 = 83. Row 1022 uses integer division: 10 gives
// 5 + 10 + 1 = 16, 9 gives 4 + 9 + 1 = 14. Row 1019 asks for at least one bar even if p[0] is 0.
// Rows 1002, 1004 and 1030 omit .defaults and so take what TASpec declares, not an empty set.
TARows GetTechnicalRows()
{
    // clang-format off
    static const TASpec specs[] = {
        {.id = 1001, .name = 44101, .formula = CalcRSI, .defaults = TAParams{6, 12}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text} {p0}"), Line(NAME, "{text} {p1}")}, .axis = TAAxisKind::Stochastic,
         .unit = TAUnit::Percent},
        // KD: K, D, RSV
        {.id = 1002, .name = 44102, .formula = CalcKD, .lookBack = UntilStochasticSettled,
         .series = {Line(41133, "{text}({p0},{p1})"), Line(41134, "{text}({p0},{p2})"),
                    Switched(3, Line(41171, "{text}{p0}"))},
         .axis = TAAxisKind::Stochastic, .unit = TAUnit::Percent, .legendUnit = TALegendUnit::Always},
        // 快速KD: fK, fD
        {.id = 1003, .name = 44103, .formula = CalcKDRSV, .defaults = TAParams{9, 3},
         .lookBack = UntilStochasticSettled,
         .series = {Line(41136, "{text}{p0}"), Line(41137, "{text}({p0},{p1})")}, .axis = TAAxisKind::Stochastic,
         .unit = TAUnit::Percent, .legendUnit = TALegendUnit::Always},
        // MACD: DIF, OSC
        {.id = 1004, .name = 44104, .formula = CalcMACD, .lookBack = UntilSettled, .style = TAStyle::OwnHistogram,
         .series = {Line(41138, "{text}{p0}-{p1}"), Line(NAME, "{text}{p2}"), Line(41140)},
         .axis = TAAxisKind::AroundZero, .number = TANumber::PriceDifference},
        {.id = 1005, .name = 44105, .formula = CalcAR, .defaults = TAParams{26}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
        {.id = 1006, .name = 44106, .formula = CalcBR, .defaults = TAParams{26}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
        // 乖離率
        {.id = 1007, .name = 44107, .formula = CalcBias, .defaults = TAParams{5, 10, 20}, .lookBack = LongestPeriod,
         .series = {Line(NAME, "{text}{p0}"), Line(NAME, "{text}{p1}"), Line(NAME, "{text}{p2}")},
         .unit = TAUnit::Percent},
        // 3-6乖離率
        {.id = 1008, .name = 44108, .formula = CalcBiasOsc, .defaults = TAParams{3, 6}, .lookBack = LongestPeriod,
         .unit = TAUnit::Percent, .title = BiasDifferenceTitle},
        // MA-Osc
        {.id = 1009, .name = 44109, .formula = CalcMAOsc, .defaults = TAParams{5, 10}, .lookBack = LongestPeriod,
         .series = {Line(NAME, "{p0}-{p1}{text}")}},
        // MTM: MA
        {.id = 1010, .name = 44110, .formula = CalcMTM, .defaults = TAParams{10},
         .lookBack = [](const TAParams& p) { return 2 * p[0]; },
         .series = {Line(NAME, "{text}{p0}"), Line(41173, "{text}{p0}")}, .number = TANumber::PriceDifference},
        {.id = 1011, .name = 44111, .formula = CalcACC, .defaults = TAParams{10},
         .lookBack = [](const TAParams& p) { return 2 * p[0] + 1; }, .series = {Line(NAME, "{text}{p0}")},
         .number = TANumber::PriceDifference},
        // 威廉指標
        {.id = 1012, .name = 44112, .formula = CalcWil, .defaults = TAParams{14, 28, 42}, .lookBack = LongestPeriod,
         .series = {Line(NAME, "{text}{p0}"), Line(NAME, "{text}{p1}"), Line(NAME, "{text}{p2}")},
         .axis = TAAxisKind::Williams, .unit = TAUnit::Percent},
        // DMI: +DI, -DI, ADX
        {.id = 1013, .name = 44113, .formula = CalcDMI, .defaults = TAParams{14}, .lookBack = UntilSettled,
         .series = {Line(41141, "{text}{p0}"), Line(41142, "{text}{p0}"), Line(41143, "{text}{p0}")}},
        // DMI-Osc
        {.id = 1014, .name = 44114, .formula = CalcDMIOsc, .defaults = TAParams{14}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}")}},
        // 心理線
        {.id = 1015, .name = 44115, .formula = CalcPsy, .defaults = TAParams{12, 24},
         .lookBack = [](const TAParams& p) { return LongestPeriod(p) + 1; },
         .series = {Line(NAME, "{text}{p0}"), Line(NAME, "{text}{p1}")}, .axis = TAAxisKind::Percent,
         .unit = TAUnit::Percent},
        {.id = 1016, .name = 44116, .formula = CalcCCI, .defaults = TAParams{14, 28, 42},
         .lookBack = [](const TAParams& p) { return 2 * LongestPeriod(p) - 1; },
         .series = {Line(NAME, "{text}{p0}"), Line(NAME, "{text}{p1}"), Line(NAME, "{text}{p2}")}},
        // A/D-Osc
        {.id = 1017, .name = 44117, .formula = CalcADO, .axis = TAAxisKind::Share, .validity = TAValidity::NotNegative},
        // A/DI
        {.id = 1018, .name = 44118, .formula = CalcADI, .lookBack = Bars<420>, .origin = TAOrigin::Every420Bars},
        // HL-Osc
        {.id = 1019, .name = 44119, .formula = CalcHLO,
         .lookBack = [](const TAParams& p) { return std::max(p[0], 1); }, .axis = TAAxisKind::SignedShare},
        // 寶塔線
        {.id = 1020, .name = 44120, .formula = CalcTWR, .defaults = TAParams{3}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}"), Line(NAME)}, .number = TANumber::Price, .make = MakeTowerLine},
        {.id = 1021, .name = 44195, .formula = CalcATR, .defaults = TAParams{14}, .lookBack = FirstPeriod,
         .series = {Line(NAME, "{text}{p0}")}, .number = TANumber::PriceDifference,
         .validity = TAValidity::NotNegative},
        {.id = 1022, .name = 44196, .formula = CalcDPO, .defaults = TAParams{10},
         .lookBack = [](const TAParams& p) { return p[0] / 2 + p[0] + 1; }, .series = {Line(NAME, "{text}{p0}")},
         .number = TANumber::PriceDifference},
        {.id = 1023, .name = 44197, .formula = CalcMI, .defaults = TAParams{9, 25}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{p0}-{p1}{text}")}},
        {.id = 1024, .name = 44198, .formula = CalcMO, .defaults = TAParams{10}, .lookBack = FirstPeriod,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
        // RC: ERC
        {.id = 1025, .name = 44199, .formula = CalcRC, .defaults = TAParams{12, 12}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}"), Line(44200, "{text}({p0}, {p1})")}},
        {.id = 1026, .name = 44201, .formula = CalcTRIX, .defaults = TAParams{9, 15}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}"), Line(NAME, "{text}{p1}")}},
        {.id = 1027, .name = 44202, .formula = CalcVHF, .defaults = TAParams{42}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}")}, .validity = TAValidity::Positive},
        // WA/D
        {.id = 1028, .name = 44203, .formula = CalcWAD, .lookBack = Bars<420>, .origin = TAOrigin::YearStart,
         .number = TANumber::Price},
        {.id = 1029, .name = 44204, .formula = CalcMAM, .defaults = TAParams{10, 10},
         .lookBack = [](const TAParams& p) { return p[0] + p[1]; }, .series = {Line(NAME, "{p0}-{p1}{text}")},
         .number = TANumber::Price},
        // KDJ: K, D, J, RSV
        {.id = 1030, .name = 44230, .formula = CalcKDJ, .lookBack = UntilStochasticSettled,
         .series = {Line(41133, "{text}({p0},{p1})"), Line(41134, "{text}({p0},{p2})"), Line(41135),
                    Switched(3, Line(41171, "{text}{p0}"))},
         .unit = TAUnit::Percent, .legendUnit = TALegendUnit::Always},
        // 新價線
        {.id = 1031, .name = 44231, .formula = CalcTLB, .defaults = TAParams{3}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}"), Line(NAME)}, .number = TANumber::Price, .make = MakeNewPriceLine},
        {.id = 1032, .name = 44262, .formula = CalcRSV, .defaults = TAParams{9}, .lookBack = UntilStochasticSettled,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
        // BBand width: Band%EMA, Band%B
        {.id = 1033, .name = 44263, .formula = CalcBandB, .defaults = TAParams{20, 200, 200, 3},
         .lookBack = [](const TAParams& p) { return BarsToSettle(p[0], p[3]); },
         .series = {Line(NAME), Line(52004, "{text}{p3}"), Switched(2, Line(52005))},
         .unit = TAUnit::Percent},
        // 擺盪指標
        {.id = 1034, .name = 44283, .formula = CalcOscillator, .defaults = TAParams{7, 14, 28, 6},
         .lookBack = UntilSettled},
        // DKX: DKXMA, 收盤價
        {.id = 1035, .name = 44284, .formula = CalcDKX, .defaults = TAParams{10}, .lookBack = UntilSettled,
         .series = {Line(NAME), Line(64617), Switched(1, Line(41148))}},
    };
    // clang-format on
    return specs;
}
