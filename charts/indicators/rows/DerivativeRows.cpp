/*
 * Describes indicators on derivatives data, such as basis, option sensitivities, open interest and
 * the positions of groups of traders, as rows of one constant table. A row ties a data type to one
 * or more lines, and each line pairs a title with a function that turns a bar's record into a
 * number. Most lines pick a column or take the difference of two; the two local functions cover
 * what those can't express. Only InterestChange looks at the bar before. No row here names a maker
 * or a title function, so the rows differ only in their data, lines and display settings.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

namespace {

// Lets rows 32 and 214 share DataType::Basis while showing it with opposite signs: where row 32
// plots 12.5, row 214 plots -12.5. The sign is turned in the line's function, so the record itself
// is unchanged and a change to how the basis is supplied affects both indicators.
double NegatedBasis(const TARecord& record)
{
    // A record without a value stays without one, because the negative of NaN is still NaN.
    return -record[0];
}

// The change of the open interest since the bar before: 0 if that bar has no record, and the whole open interest at the
// first bar.
double InterestChange(const TARecord& record)
{
    // This test has to come first, since the first bar has no earlier record for Before() to give.
    // An open interest of 1500 there counts as a change of 1500, as if it had grown from 0, so the
    // first column of the histogram can be far taller than those after it.
    if (record.IsFirst())
        return record[0];
    // A missing earlier value is NaN, and subtracting it would make the change NaN too. Putting
    // the current value in its place makes the difference 0 instead. With 1500 now, an earlier
    // 1200 gives 300, an earlier 1800 gives -300 and a missing one gives 0. Only the bar directly
    // before is consulted, so after a gap the change across that gap isn't shown at any bar: for
    // 1200, missing, 1500 the last bar gives 0, not 300. If the current value is itself NaN, the
    // result is NaN in either case.
    return record[0] - (std::isnan(record.Before()[0]) ? record[0] : record.Before()[0]);
}

}  // namespace

// The array is static, so it is built once, on the first call, and a result that only refers to it
// stays valid. Designated initializers must follow the order of the fields in TASpec, so a new
// field goes in its declared place. For LargeTraders and SpecificTraders, columns 0 and 1 are the
// top ten's buy and sell sides, 2 and 3 the top five's; rows 225 to 236 and 215 rely on that
// layout. Some name ids serve twice: 44254 and 44256 name rows 229 and 230 and also two lines of
// row 233.
TARows GetDerivativeRows()
{
    // clang-format off
    static const TASpec specs[] = {
        // 未平倉: 未平倉變化
        {.id = 31, .name = 44159, .data = {DataType::OpenInterest}, .style = TAStyle::OwnHistogram,
         .series = {Line(NAME, Value<0>), Line(21462, InterestChange)}, .axis = TAAxisKind::WholeUnits,
         .number = TANumber::Whole, .unit = TAUnit::Contracts},
        // 基差
        {.id = 32, .name = 44160, .data = {DataType::Basis}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::WholeUnits},
        // 內含值
        {.id = 33, .name = 44161, .data = {DataType::IntrinsicValue}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::WholeUnits},
        // 時間價值
        {.id = 201, .name = 44169, .data = {DataType::TimeValue}, .series = {Line(NAME, Value<0>)}},
        // 波動率
        {.id = 202, .name = 44170, .data = {DataType::Volatility}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fraction, .unit = TAUnit::Percent},
        {.id = 203, .name = 44171, .data = {DataType::Delta}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 204, .name = 44172, .data = {DataType::Gamma}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 205, .name = 44173, .data = {DataType::Theta}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 206, .name = 44174, .data = {DataType::Vega}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 207, .name = 44175, .data = {DataType::Rho}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        // 理論價
        {.id = 208, .name = 44176, .data = {DataType::TheoreticalPrice}, .series = {Line(NAME, Value<0>)}},
        // 履約率
        {.id = 209, .name = 44177, .data = {DataType::StrikeRatio}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fraction, .unit = TAUnit::Percent},
        // 隱含波動率
        {.id = 210, .name = 44178, .data = {DataType::ImpliedVolatility}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::KnownFraction, .unit = TAUnit::Percent},
        // 隱含履約率
        {.id = 211, .name = 44179, .data = {DataType::ImpliedStrikeRatio}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::KnownFraction, .unit = TAUnit::Percent},
        // 量 P/C
        {.id = 212, .name = 44180, .data = {DataType::VolumePutCall}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        // 倉 P/C
        {.id = 213, .name = 44181, .data = {DataType::OpenInterestPutCall}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        // 價差
        {.id = 214, .name = 44232, .data = {DataType::Basis}, .series = {Line(NAME, NegatedBasis)},
         .axis = TAAxisKind::WholeUnits},
        // 大額交易未沖銷部位: 大額交易未沖銷買口, 大額交易未沖銷賣口, 大額交易未沖銷淨口
        {.id = 215, .name = 44233, .data = {DataType::LargeTraders}, .style = TAStyle::Histogram,
         .series = {Line(43370, Value<0>), Line(43371, Value<1>), Line(43372, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .legendUnit = TALegendUnit::Always},
        // 三大法人交易口數: 三大法人交易買口, 三大法人交易賣口, 三大法人交易淨口
        {.id = 216, .name = 44234, .data = {DataType::InstitutionContracts}, .style = TAStyle::Histogram,
         .series = {Line(43373, Value<0>), Line(43374, Value<1>), Line(43375, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .legendUnit = TALegendUnit::Always},
        // 三大法人未平倉: 三大法人未平倉買口, 三大法人未平倉賣口, 三大法人未平倉淨口
        {.id = 217, .name = 44235, .data = {DataType::InstitutionOpenInterest}, .style = TAStyle::Histogram,
         .series = {Line(43376, Value<0>), Line(43377, Value<1>), Line(21463, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .legendUnit = TALegendUnit::Always},
        // VIX(恐慌指數)
        {.id = 218, .name = 44243, .data = {DataType::VolatilityIndex}, .series = {Line(NAME, Value<0>)}},
        // 外資及陸資交易口數: 外資及陸資交易買口, 外資及陸資交易賣口, 外資及陸資交易淨口
        {.id = 219, .name = 44244, .data = {DataType::ForeignContracts}, .style = TAStyle::Histogram,
         .series = {Line(21464, Value<0>), Line(21465, Value<1>), Line(21466, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 投信交易口數: 投信交易買口, 投信交易賣口, 投信交易淨口
        {.id = 220, .name = 44245, .data = {DataType::TrustContracts}, .style = TAStyle::Histogram,
         .series = {Line(21467, Value<0>), Line(21468, Value<1>), Line(21469, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 自營商交易口數: 自營商交易買口, 自營商交易賣口, 自營商交易淨口
        {.id = 221, .name = 44246, .data = {DataType::DealerContracts}, .style = TAStyle::Histogram,
         .series = {Line(21470, Value<0>), Line(21471, Value<1>), Line(21472, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 外資及陸資未平倉: 外資及陸資未平倉買口, 外資及陸資未平倉賣口, 外資及陸資未平倉淨口
        {.id = 222, .name = 44247, .data = {DataType::ForeignOpenInterest}, .style = TAStyle::Histogram,
         .series = {Line(21473, Value<0>), Line(21474, Value<1>), Line(21475, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 投信未平倉: 投信未平倉買口, 投信未平倉賣口, 投信未平倉淨口
        {.id = 223, .name = 44248, .data = {DataType::TrustOpenInterest}, .style = TAStyle::Histogram,
         .series = {Line(21476, Value<0>), Line(21477, Value<1>), Line(21478, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 自營商未平倉: 自營商未平倉買口, 自營商未平倉賣口, 自營商未平倉淨口
        {.id = 224, .name = 44249, .data = {DataType::DealerOpenInterest}, .style = TAStyle::Histogram,
         .series = {Line(21479, Value<0>), Line(21480, Value<1>), Line(21481, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前十大法人買口
        {.id = 225, .name = 44250, .data = {DataType::LargeTraders}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前十大法人賣口
        {.id = 226, .name = 44252, .data = {DataType::LargeTraders}, .series = {Line(NAME, Value<1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前十大特定法人買口
        {.id = 227, .name = 44251, .data = {DataType::SpecificTraders}, .series = {Line(NAME, Value<0>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前十大特定法人賣口
        {.id = 228, .name = 44253, .data = {DataType::SpecificTraders}, .series = {Line(NAME, Value<1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前五大法人買口
        {.id = 229, .name = 44254, .data = {DataType::LargeTraders}, .series = {Line(NAME, Value<2>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前五大法人賣口
        {.id = 230, .name = 44256, .data = {DataType::LargeTraders}, .series = {Line(NAME, Value<3>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前五大特定法人買口
        {.id = 231, .name = 44255, .data = {DataType::SpecificTraders}, .series = {Line(NAME, Value<2>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前五大特定法人賣口
        {.id = 232, .name = 44257, .data = {DataType::SpecificTraders}, .series = {Line(NAME, Value<3>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前五大法人淨部位: 前五大法人買口, 前五大法人賣口, 前五大法人淨口
        {.id = 233, .name = 44258, .data = {DataType::LargeTraders}, .style = TAStyle::Histogram,
         .series = {Line(44254, Value<2>), Line(44256, Value<3>), Line(21482, Difference<2, 3>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前五大特定法人淨部位: 前五大特定法人買口, 前五大特定法人賣口, 前五大特定法人淨口
        {.id = 234, .name = 44259, .data = {DataType::SpecificTraders}, .style = TAStyle::Histogram,
         .series = {Line(44255, Value<2>), Line(44257, Value<3>), Line(21483, Difference<2, 3>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前十大法人淨部位: 前十大法人買口, 前十大法人賣口, 前十大法人淨口
        {.id = 235, .name = 44260, .data = {DataType::LargeTraders}, .style = TAStyle::Histogram,
         .series = {Line(44250, Value<0>), Line(44252, Value<1>), Line(21484, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
        // 前十大特定法人淨部位: 前十大特定法人買口, 前十大特定法人賣口, 前十大特定法人淨口
        {.id = 236, .name = 44261, .data = {DataType::SpecificTraders}, .style = TAStyle::Histogram,
         .series = {Line(44251, Value<0>), Line(44253, Value<1>), Line(21485, Difference<0, 1>)},
         .axis = TAAxisKind::WholeUnits, .number = TANumber::Whole, .unit = TAUnit::Contracts,
         .legendUnit = TALegendUnit::Always},
    };
    // clang-format on
    return specs;
}
