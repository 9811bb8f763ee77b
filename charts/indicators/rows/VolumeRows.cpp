/*
 * Builds the table of volume indicators: volume itself with its averages, running totals such as
 * OBV and PVT, and ratios over a period. Most rows run a formula, 2007 reads its value straight
 * from a record, and 2008 runs a formula over a DataType. The running totals pair a fixed
 * look-back with an origin, because such a total depends on the bar where it starts. The rows with
 * a period of their own derive the look-back from their parameters instead.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

// In row 2001 the first argument of Switched runs from 0 to 3 in step with p0 to p3 in the labels,
// so an average added or moved needs both numbers changed together. Row 2002 uses 300 twice, in
// Bars<300> and Every300Bars; change one only with the other. Row 2008 shares CalcNetTotal with
// the market rows 23 and 102 and its data with symbol row 27. Designated initializers must keep
// the order in which TASpec declares its fields, so a new field can't simply be added at the end
// of a row.
TARows GetVolumeRows()
{
    // clang-format off
    static const TASpec specs[] = {
        // 成交量: MA
        {.id = 2001, .name = 44122, .formula = CalcVolMA, .lookBack = LongestPeriod, .style = TAStyle::Volume,
         .series = {Colored(Color::Text, Line(NAME)),
                    Switched(0, Colored(Color::KChartLine1, Line(41173, "{text}{p0}"))),
                    Switched(1, Colored(Color::KChartLine2, Line(41173, "{text}{p1}"))),
                    Switched(2, Colored(Color::KChartLine3, Line(41173, "{text}{p2}"))),
                    Switched(3, Colored(Color::KChartAlligatorLine1, Line(41173, "{text}{p3}")))},
         .axis = TAAxisKind::FromZero, .number = TANumber::Volume, .unit = TAUnit::Volume,
         .legendUnit = TALegendUnit::Always, .validity = TAValidity::NotNegative, .make = MakeVolume},
        {.id = 2002, .name = 44123, .formula = CalcOBV, .lookBack = Bars<300>, .origin = TAOrigin::Every300Bars,
         .number = TANumber::Whole},
        // VA-Osc
        {.id = 2003, .name = 44124, .formula = CalcVAO},
        {.id = 2004, .name = 44125, .formula = CalcVA, .lookBack = Bars<420>, .origin = TAOrigin::YearStart,
         .number = TANumber::Compact},
        {.id = 2005, .name = 44126, .formula = CalcVR, .defaults = TAParams{26}, .lookBack = UntilSettled,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
        {.id = 2006, .name = 44127, .formula = CalcTAPI, .number = TANumber::VolumePerPrice},
        // 成交值
        {.id = 2007, .name = 44192, .data = {DataType::TradedValue}, .style = TAStyle::Volume,
         .series = {Line(NAME, NonZero<0>)}, .axis = TAAxisKind::WholeUnits, .number = TANumber::Turnover,
         .validity = TAValidity::NotNegative},
        // CVI
        {.id = 2008, .name = 44205, .data = {DataType::UpDownVolume}, .formula = CalcNetTotal,
         .lookBack = Bars<420>, .origin = TAOrigin::YearStart, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Quantity, .unit = TAUnit::Volume},
        {.id = 2009, .name = 44206, .formula = CalcCV, .lookBack = Bars<420>, .origin = TAOrigin::YearStart,
         .number = TANumber::Money},
        // EMV: EMVA
        {.id = 2010, .name = 44207, .formula = CalcEMV, .defaults = TAParams{14}, .lookBack = FirstPeriod,
         .series = {Line(NAME), Line(44208, "{text}{p0}")}, .number = TANumber::Fine},
        {.id = 2011, .name = 44209, .formula = CalcMFI, .defaults = TAParams{6}, .lookBack = FirstPeriod,
         .series = {Line(NAME, "{text}{p0}")}},
        {.id = 2012, .name = 44210, .formula = CalcNVI, .lookBack = Bars<420>, .origin = TAOrigin::YearStart},
        {.id = 2013, .name = 44211, .formula = CalcPVI, .lookBack = Bars<420>, .origin = TAOrigin::YearStart},
        {.id = 2014, .name = 44212, .formula = CalcPVT, .lookBack = Bars<420>, .origin = TAOrigin::YearStart,
         .number = TANumber::Whole},
        {.id = 2015, .name = 44213, .formula = CalcVVA, .lookBack = Bars<420>, .origin = TAOrigin::YearStart,
         .number = TANumber::Whole},
        {.id = 2016, .name = 44214, .formula = CalcVRC, .defaults = TAParams{12}, .lookBack = FirstPeriod,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
        {.id = 2017, .name = 44215, .formula = CalcPVC, .defaults = TAParams{10}, .lookBack = FirstPeriod,
         .series = {Line(NAME, "{text}{p0}")}, .unit = TAUnit::Percent},
    };
    // clang-format on
    return specs;
}
