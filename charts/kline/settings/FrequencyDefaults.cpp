/*
 * Finds the table row of a frequency and turns it into moving-average periods for a main chart or
 * four numbers for an indicator. Both public functions go through PeriodsOf, so they treat a
 * frequency without a row alike. Parameters that GetBuiltinTADefaultParams supplies take
 * precedence, and the table serves the remaining indicators.
 */
#include "charts/kline/settings/FrequencyDefaults.h"

#include "modules/utility/Frequency.h"

namespace {

// One row of the table. Only these numbers vary with the frequency; ParamsByFrequency adds the
// constant ones.
struct Periods {
    int frequency;
    std::array<int, CKChartMainSetting::AVERAGE_COUNT> averages;
    int kd;
    std::array<int, 3> macd;
    std::array<int, 2> volume;
};

// FREQ_DAY comes first: its periods are used for a frequency that has no row.
constexpr Periods periodsByFrequency[] = {
    {FREQ_DAY, {5, 10, 20, 60, 120, 240, 300, 360}, 9, {12, 26, 9}, {5, 10}},
    {FREQ_TICK, {5, 10, 20, 30, 60, 240, 300, 360}, 9, {12, 26, 9}, {5, 10}},
    {FREQ_1_MIN, {8, 17, 34, 68, 135, 270, 90, 120}, 90, {18, 32, 12}, {40, 80}},
    {FREQ_2_MIN, {8, 17, 34, 68, 135, 270, 90, 120}, 90, {18, 32, 12}, {40, 80}},
    {FREQ_3_MIN, {5, 10, 20, 30, 40, 60, 90, 100}, 90, {18, 32, 12}, {40, 80}},
    {FREQ_5_MIN, {13, 27, 54, 81, 108, 135, 108, 162}, 36, {12, 26, 9}, {20, 60}},
    {FREQ_10_MIN, {13, 27, 54, 81, 108, 135, 108, 162}, 48, {8, 20, 12}, {45, 80}},
    {FREQ_15_MIN, {9, 18, 36, 54, 72, 108, 90, 180}, 36, {15, 19, 10}, {18, 72}},
    {FREQ_20_MIN, {9, 18, 32, 45, 63, 98, 67, 135}, 36, {15, 19, 10}, {18, 72}},
    {FREQ_30_MIN, {9, 18, 27, 36, 54, 90, 45, 90}, 18, {18, 32, 12}, {9, 36}},
    {FREQ_45_MIN, {2, 4, 6, 12, 15, 18, 20, 24}, 18, {18, 32, 12}, {9, 36}},
    {FREQ_60_MIN, {4, 9, 13, 18, 27, 45, 22, 45}, 9, {12, 26, 9}, {5, 23}},
    {FREQ_90_MIN, {2, 3, 6, 9, 10, 12, 15, 30}, 9, {12, 26, 9}, {5, 23}},
    {FREQ_120_MIN, {2, 9, 15, 27, 25, 30, 45, 50}, 9, {12, 26, 9}, {5, 23}},
    {FREQ_180_MIN, {3, 6, 15, 18, 20, 30, 33, 90}, 9, {12, 26, 9}, {5, 23}},
    {FREQ_WEEK, {4, 13, 26, 52, 104, 260, 104, 156}, 5, {9, 18, 5}, {4, 6}},
    {FREQ_MONTH, {3, 6, 12, 24, 60, 120, 36, 60}, 5, {4, 9, 3}, {2, 5}},
    {FREQ_QUARTER, {3, 6, 12, 24, 60, 120, 36, 48}, 5, {4, 9, 3}, {2, 5}},
    {FREQ_HALF_YEAR, {3, 6, 12, 24, 60, 120, 36, 48}, 5, {4, 9, 3}, {2, 5}},
    {FREQ_YEAR, {3, 6, 12, 24, 60, 120, 36, 48}, 5, {4, 9, 3}, {2, 5}},
};

// The reference points into the constant table, so it stays valid after the call.
const Periods& PeriodsOf(int frequency)
{
    // Rows are compared with the code that Unadjusted returns, not with the argument itself.
    const auto found =
        std::ranges::find(periodsByFrequency, CFrequencyUtility::Unadjusted(frequency), &Periods::frequency);
    return found != std::end(periodsByFrequency) ? *found : periodsByFrequency[0];
}

// Places that an indicator does not use are filled with 2. MACD at FREQ_DAY gives {12, 26, 9, 2},
// and KD at FREQ_WEEK gives {5, 3, 3, 2}.
TAParams ParamsByFrequency(const Periods& periods, int id)
{
    constexpr int UNUSED = 2;
    switch (id) {
    case IndicatorId::KD: return {periods.kd, 3, 3, UNUSED};
    case IndicatorId::MACD: return {periods.macd[0], periods.macd[1], periods.macd[2], UNUSED};
    case IndicatorId::Volume: return {periods.volume[0], periods.volume[1], 20, 60};
    // These numbers are the same at every frequency.
    case IndicatorId::KDJ: return {9, 3, 3, 1};
    default: return {UNUSED, UNUSED, UNUSED, UNUSED};
    }
}

}  // namespace

// Replaces all eight periods, but leaves the switches in bMA and the calculation types as they
// are.
void SetDefaultMAPeriods(int frequency, CKChartMainSetting& setting)
{
    setting.MA = PeriodsOf(frequency).averages;
}

TADefaultParams GetDefaultIndicatorParams(int frequency, int id)
{
    if (const auto fixed = GetBuiltinTADefaultParams(id))
        return *fixed;
    // The indicator starts with an empty text, label type 0 and its first two lines switched on.
    return {ParamsByFrequency(PeriodsOf(frequency), id), {}, 0, {true, true}};
}
