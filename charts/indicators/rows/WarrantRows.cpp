/*
 * Lists the indicators of warrants as one constant table, a row for each kind of data. A row draws
 * a single line, whose Value<0> takes the first value of a bar's record unchanged. NAME gives that
 * line the indicator's own name. The rows differ only in their ids, the data type that they read,
 * and how numbers are shown.
 */
#include "charts/indicators/rows/Words.h"

using namespace rows;

// The table is built on the first call and lives until the program ends, so the rows that are
// returned may refer to it. Members must be named in the order in which TASpec declares them, and
// those left out keep their defaults.
TARows GetWarrantRows()
{
    // clang-format off
    static const TASpec specs[] = {
        // 波動率
        {.id = 3501, .name = 44401, .data = {DataType::Volatility}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fraction, .unit = TAUnit::Percent},
        // 隱含波動率
        {.id = 3502, .name = 44402, .data = {DataType::ImpliedVolatility}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::KnownFraction, .unit = TAUnit::Percent},
        // 買進隱含波動率
        {.id = 3503, .name = 44403, .data = {DataType::BidImpliedVolatility}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::KnownFraction, .unit = TAUnit::Percent},
        // 賣出隱含波動率
        {.id = 3504, .name = 44404, .data = {DataType::AskImpliedVolatility}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::KnownFraction, .unit = TAUnit::Percent},
        // 時間價值
        {.id = 3505, .name = 44405, .data = {DataType::TimeValue}, .series = {Line(NAME, Value<0>)}},
        // 理論價
        {.id = 3506, .name = 44406, .data = {DataType::TheoreticalPrice}, .series = {Line(NAME, Value<0>)}},
        {.id = 3507, .name = 44407, .data = {DataType::Delta}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 3508, .name = 44408, .data = {DataType::Gamma}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 3509, .name = 44409, .data = {DataType::Theta}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 3510, .name = 44410, .data = {DataType::Vega}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        {.id = 3511, .name = 44411, .data = {DataType::Rho}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::Fine},
        // 流通在外張數
        {.id = 3512, .name = 44412, .data = {DataType::WarrantsInCirculation}, .series = {Line(NAME, Value<0>)}},
        // 流通在外比率
        {.id = 3513, .name = 44413, .data = {DataType::WarrantCirculationRatio}, .series = {Line(NAME, Value<0>)},
         .number = TANumber::KnownPlain},
    };
    // clang-format on
    return specs;
}
