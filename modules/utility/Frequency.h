// The lengths of a chart's bars, such as 5 minutes or a week.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <array>

// Pages store these codes: never change one. CFrequencyUtility::ALL has them in the order that the user sees.
enum FrequencyType : int {
    FREQ_TICK = 1,
    FREQ_1_MIN,
    FREQ_5_MIN,
    FREQ_10_MIN,
    FREQ_15_MIN,
    FREQ_30_MIN,
    FREQ_60_MIN,
    FREQ_DAY,
    FREQ_WEEK,
    FREQ_MONTH,
    FREQ_ADJUSTED_DAY,
    FREQ_ADJUSTED_WEEK,
    FREQ_ADJUSTED_MONTH,
    FREQ_QUARTER,
    FREQ_HALF_YEAR,
    FREQ_YEAR,
    FREQ_20_MIN,
    FREQ_3_MIN,
    FREQ_45_MIN,
    FREQ_90_MIN,
    FREQ_120_MIN,
    FREQ_180_MIN,
    FREQ_2_MIN,
    FREQ_NONE,
};

class CFrequencyUtility {
public:
    struct Row {
        FrequencyType code;
        int minutes = 0;
    };

    // All frequencies that the user can choose, in the order in which he sees them.
    static constexpr std::array<Row, 23> ALL{{
        {FREQ_TICK, 0},      {FREQ_1_MIN, 1},        {FREQ_2_MIN, 2},         {FREQ_3_MIN, 3},
        {FREQ_5_MIN, 5},     {FREQ_10_MIN, 10},      {FREQ_15_MIN, 15},       {FREQ_20_MIN, 20},
        {FREQ_30_MIN, 30},   {FREQ_45_MIN, 45},      {FREQ_60_MIN, 60},       {FREQ_90_MIN, 90},
        {FREQ_120_MIN, 120}, {FREQ_180_MIN, 180},    {FREQ_DAY, 0},           {FREQ_WEEK, 0},
        {FREQ_MONTH, 0},     {FREQ_ADJUSTED_DAY, 0}, {FREQ_ADJUSTED_WEEK, 0}, {FREQ_ADJUSTED_MONTH, 0},
        {FREQ_QUARTER, 0},   {FREQ_HALF_YEAR, 0},    {FREQ_YEAR, 0},
    }};

    static constexpr UINT ID_FIRST_FREQUENCY = 8582;  // one command a frequency, in the order of ALL
    static constexpr UINT ID_LAST_FREQUENCY = ID_FIRST_FREQUENCY + ALL.size() - 1;

    static constexpr bool IsValid(int code) { return code >= FREQ_TICK && code < FREQ_NONE; }
    static constexpr bool IsTick(int code) { return code == FREQ_TICK; }
    static constexpr bool IsMin(int code) { return IsValid(code) && !IsTick(code) && !IsDayOrLonger(code); }
    static constexpr bool IsDayOrLonger(int code) { return code >= FREQ_DAY && code <= FREQ_YEAR; }
    static constexpr bool IsDWM(int code) { return code >= FREQ_DAY && code <= FREQ_MONTH; }
    static constexpr bool IsAdjustDWM(int code) { return code >= FREQ_ADJUSTED_DAY && code <= FREQ_ADJUSTED_MONTH; }
    static constexpr bool IsDAdjustD(int code) { return Unadjusted(code) == FREQ_DAY; }
    static constexpr bool IsWAdjustW(int code) { return Unadjusted(code) == FREQ_WEEK; }
    static constexpr bool IsMAdjustM(int code) { return Unadjusted(code) == FREQ_MONTH; }
    static constexpr bool IsQHY(int code) { return code >= FREQ_QUARTER && code <= FREQ_YEAR; }
    static constexpr bool IsYear(int code) { return code == FREQ_YEAR; }

    static constexpr int Unadjusted(int code)
    {
        return IsAdjustDWM(code) ? code - (FREQ_ADJUSTED_DAY - FREQ_DAY) : code;
    }

    // The length of a minute bar; 0 for all other frequencies.
    static int GetMinutes(int code);

    // The index of the frequency in ALL; ALL.size() for an invalid code.
    static int GetOrderIndex(int code);

    // The name of the chart, such as "日線圖"; empty for an invalid code.
    static CString GetKChartString(int code);

    // Convert a menu command to a frequency and back. FREQ_NONE or 0 when it is unknown.
    static FrequencyType SwitchFrequencyType(UINT command);
    static UINT SwitchKChartPopupID(int code);
};
