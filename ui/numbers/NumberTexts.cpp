#include "ui/numbers/NumberTexts.h"

#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/VolumeTexts.h"

#include <cmath>

CString FormatFixed(double value, int decimals)
{
    const CString text = fmt::format("{:.{}f}", value, decimals);
    return text.find_first_not_of("-0.") == CString::npos && text[0] == '-' ? text.Mid(1) : text;
}

int CountDecimals(double value)
{
    return GetSubstringAfter(TrimNumberString(FormatFixed(value, 9)), ".").GetLength();
}

CString FormatNumberKMBT(double value, bool withDecimals)
{
    constexpr struct {
        double from, divisor;
        int decimals;
        const char* suffix;
    } forms[] = {
        {1e14, 1e12, 0, "T"}, {1e12, 1e12, 2, "T"}, {1e11, 1e9, 0, "B"}, {1e9, 1e9, 2, "B"},
        {1e8, 1e6, 0, "M"},   {1e6, 1e6, 2, "M"},   {1e5, 1e3, 0, "K"},
    };
    for (const auto& form : forms)
        if (std::abs(value) >= form.from)
            return FormatFixed(value / form.divisor, form.decimals) + form.suffix;
    if (std::abs(value) >= 1e4)
        return FormatFixed(value / 1e3, std::fmod(value, 1e3) == 0 ? 0 : 1) + "K";
    return FormatFixed(value, withDecimals ? 2 : 0);
}

CString FormatNumberLargeUnit(double value, LargeUnits units, bool withDecimals)
{
    if (std::abs(value) < 1e10)
        return FormatNumberKMBT(value, withDecimals);
    const bool isChinese = units == LargeUnits::Chinese;
    const int decimals = withDecimals ? 2 : 0;
    if (std::abs(value) < 1e12)
        return FormatFixed(value / 1e8, decimals) + (isChinese ? LoadString(IDS_UNIT_HUNDRED_MILLION) : "HM");
    return FormatFixed(value / 1e12, decimals) + (isChinese ? LoadString(IDS_UNIT_MILLION_MILLION) : "MM");
}

CString FormatByUnit(double value, double unit)
{
    constexpr double HALVES_ROUND_UP = 1e-8;
    return CountDecimals(value / unit) == 0 ? FormatFixed(value / unit, 0)
                                            : FormatFixed(value / unit + HALVES_ROUND_UP, 2);
}

CString FormatScaleValue(double value, const ScaleMarks& marks)
{
    if (value == 0)
        return "0";
    const auto inUnitsOf = [&](double unit) {
        return FormatFixed(value / unit, CountDecimals(marks.step / unit) + marks.finer);
    };
    if (marks.withSuffix && marks.reach >= 1e6 && marks.step >= 1e6)
        return inUnitsOf(1e6) + "M";
    if (marks.withSuffix && marks.reach >= 1e4 && marks.step >= 1e3)
        return inUnitsOf(1e3) + "K";
    return inUnitsOf(1);
}

CString FormatScaleValueByUnit(double value, double unit, const ScaleMarks& marks)
{
    return FormatScaleValue(value / unit,
                            {marks.step / unit, marks.reach / unit, marks.finer, marks.withSuffix && unit <= 1});
}
