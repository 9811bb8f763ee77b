/*
 * Builds the table of indicators that describe a market as a whole, such as the numbers of rising
 * and falling companies, and returns a view of it. A row takes one of two paths. Without a
 * formula, each of its series names a function that reads its value from a TARecord, among them
 * the two helpers below. With a formula, that function computes the values from the row's data,
 * and the series carry no reader. The remaining fields settle how the result is scaled, formatted
 * and labelled.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

namespace {

double ShareOfProduct(const TARecord& record)
{
    // The first value as a percentage of the second: 60 against 24 gives 100 * 60 / 24 = 250, so
    // the result can exceed 100. The numerator is read through NonZero<0>, the divisor directly,
    // so the position of the two values in the record matters.
    return 100 * NonZero<0>(record) / record[1];
}

double AbsoluteBreadth(const TARecord& record)
{
    // The size of the gap without its direction: 300 against 500 and 500 against 300 both give
    // 200. Swapping the two values therefore changes nothing here, unlike in the Difference<0, 1>
    // series of row 22, which is drawn on a symmetric axis.
    return std::abs(record[0] - record[1]);
}

}  // namespace

// The array must stay static, because the returned span only points at it; a local array would be
// gone when the caller reads it. It is built once, at the first call. Rows 23 and 102 both run
// CalcNetTotal over the same breadth data from the start of the year, so a change to that formula
// reaches both, though 102 is hidden and has another unit. The ids interleave with those of the
// symbol table, which skips 10, 11, 22 to 26, 34 and 35; check both tables before adding one.
TARows GetMarketRows()
{
    // clang-format off
    static const TASpec specs[] = {
        // 申報轉讓: 申報家數, 申報人數, 申報總市值
        {.id = 10, .name = 44138, .data = {DataType::DeclaredTransfers}, .style = TAStyle::TwoScales,
         .series = {Line(21453, Value<0>), Line(21454, Value<1>), Line(21455, Value<2>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Declared, .unit = TAUnit::Declared},
        // GDP比例
        {.id = 11, .name = 44139, .data = {DataType::MarketValueAndProduct}, .series = {Line(NAME, ShareOfProduct)},
         .unit = TAUnit::Percent},
        // 漲跌家數: 上漲家數, 下跌家數, 差值
        {.id = 22, .name = 44150, .data = {DataType::Breadth}, .style = TAStyle::UpAndDown,
         .series = {Colored(Color::KChartBarPriceUp, Line(21456, Value<0>)),
                    Colored(Color::KChartBarPriceDown, Line(21457, Value<1>)),
                    Colored(Color::KChartUpDownLine, Line(21410, Difference<0, 1>))},
         .axis = TAAxisKind::Symmetric, .number = TANumber::Whole, .unit = TAUnit::Companies},
        // 騰落指標
        {.id = 23, .name = 44151, .data = {DataType::Breadth}, .formula = CalcNetTotal, .lookBack = Bars<500>,
         .origin = TAOrigin::YearStart, .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole},
        {.id = 24, .name = 44152, .data = {DataType::Breadth}, .formula = CalcADR, .defaults = TAParams{10},
         .lookBack = FirstPeriod, .axis = TAAxisKind::Ratio},
        {.id = 25, .name = 44153, .data = {DataType::Breadth}, .formula = CalcOBOS, .defaults = TAParams{10},
         .lookBack = FirstPeriod, .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole},
        // 漲跌停家數: 漲停家數, 跌停家數, 差值
        {.id = 26, .name = 44154, .data = {DataType::LimitBreadth}, .style = TAStyle::UpAndDown,
         .series = {Colored(Color::KChartBarPriceUp, Line(21458, Value<0>)),
                    Colored(Color::KChartBarPriceDown, Line(21459, Value<1>)),
                    Colored(Color::KChartUpDownLine, Line(21410, Difference<0, 1>))},
         .axis = TAAxisKind::Symmetric, .number = TANumber::Whole, .unit = TAUnit::Companies},
        // 散戶買進指標
        {.id = 34, .name = 44162, .data = {DataType::RetailIndicator}, .series = {Line(NAME, Value<0>)},
         .unit = TAUnit::Percent},
        // 散戶賣出指標
        {.id = 35, .name = 44163, .data = {DataType::RetailIndicator}, .series = {Line(NAME, Value<1>)},
         .unit = TAUnit::Percent},
        // ABI
        {.id = 101, .name = 44183, .data = {DataType::Breadth}, .series = {Line(NAME, AbsoluteBreadth)},
         .number = TANumber::Whole, .unit = TAUnit::Companies},
        // ADL
        {.id = 102, .name = 21460, .data = {DataType::Breadth}, .formula = CalcNetTotal, .lookBack = Bars<500>,
         .origin = TAOrigin::YearStart, .number = TANumber::Whole, .unit = TAUnit::Companies,
         .listing = TAListing::Hidden},
        {.id = 103, .name = 44185, .data = {DataType::BreadthAndVolume}, .formula = CalcARMS},
        // BULL/BEAR RATIO: BBRMA
        {.id = 105, .name = 44187, .data = {DataType::Breadth}, .formula = CalcBBRatio, .defaults = TAParams{10},
         .lookBack = FirstPeriod, .series = {Line(NAME), Line(21461, "{text}{p0}")}},
        {.id = 106, .name = 44188, .data = {DataType::BreadthAndVolume}, .formula = CalcOTI,
         .lookBack = Bars<OTI_PERIOD>},
        {.id = 107, .name = 44189, .data = {DataType::Breadth}, .formula = CalcSTIX, .defaults = TAParams{10},
         .lookBack = UntilSettled, .series = {Line(NAME, "{text}{p0}")}},
    };
    // clang-format on
    return specs;
}
