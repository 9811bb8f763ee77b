#pragma once

#include "platform/core/String.h"

// Never "-0.00".
CString FormatFixed(double value, int decimals);

// Decimals of the value, written to nine of them, without its closing zeros.
int CountDecimals(double value);

// "12.3K", "4.56M" ... Below 10,000 the plain number, with two decimals or none.
CString FormatNumberKMBT(double value, bool withDecimals);

// FormatNumberLargeUnit counts hundred millions from 10^10 on, and then millions of millions.
enum class LargeUnits { Chinese, Latin };
CString FormatNumberLargeUnit(double value, LargeUnits units, bool withDecimals);

// The value in units of `unit`: a whole number as it is, any other with two decimals.
CString FormatByUnit(double value, double unit);

// The marks of a scale. All its labels get the same suffix and as many decimals as the step needs.
struct ScaleMarks {
    double step = 1;
    double reach = 0;        // value at the end that is further from 0
    bool finer = false;      // one decimal more, for a value between the marks
    bool withSuffix = true;  // K or M, where step and reach are large enough
};
CString FormatScaleValue(double value, const ScaleMarks& marks);
CString FormatScaleValueByUnit(double value, double unit, const ScaleMarks& marks);  // no suffix above unit 1
