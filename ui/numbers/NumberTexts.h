#pragma once

#include "platform/core/String.h"

// Formats `value` with this number of decimals. Small negative values become "0.00", never "-0.00".
CString FormatFixed(double value, int decimals);

// The number of decimals that the value needs, at most nine.
int CountDecimals(double value);

// Formats a number with K, M, B or T, for example "12.3K" or "4.56M". Below 10,000 without a letter, with two decimals
// or none.
CString FormatNumberKMBT(double value, bool withDecimals);

// FormatNumberLargeUnit formats a number in units of 10^8, or from 10^12 on in units of 10^12. LargeUnits: whether
// these have Chinese or Latin names. A number below 10^10 is formatted by FormatNumberKMBT.
enum class LargeUnits { Chinese, Latin };
CString FormatNumberLargeUnit(double value, LargeUnits units, bool withDecimals);

// Formats `value` divided by `unit`: a whole number without decimals, any other with two.
CString FormatByUnit(double value, double unit);

// How the labels of an axis are formatted: all with the same suffix, and with as many decimals as `step` needs.
struct ScaleMarks {
    double step = 1;
    double reach = 0;        // the largest absolute value on the axis
    bool finer = false;      // true: one decimal more, for a value that lies between two labels
    bool withSuffix = true;  // adds K or M if `step` and `reach` are large enough
};
CString FormatScaleValue(double value, const ScaleMarks& marks);
// Formats `value` divided by `unit` as a label of an axis. If `unit` is greater than 1, no K or M is added.
CString FormatScaleValueByUnit(double value, double unit, const ScaleMarks& marks);
