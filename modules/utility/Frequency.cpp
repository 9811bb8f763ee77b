/*
 * Converts frequency codes to minutes, chart names and menu commands through their index in ALL.
 * The names and commands are numbered in that order, so moving a row of ALL shifts both:
 * FREQ_5_MIN has index 4, so its command is 8586 and its name is string 41006.
 */
#include "modules/utility/Frequency.h"

#include "platform/resources/Resources.h"

#include <algorithm>

namespace {
constexpr UINT IDS_FIRST_FREQUENCY = 41002;  // Tick圖
}

int CFrequencyUtility::GetMinutes(int code)
{
    return IsValid(code) ? ALL[GetOrderIndex(code)].minutes : 0;
}

int CFrequencyUtility::GetOrderIndex(int code)
{
    return static_cast<int>(std::ranges::find(ALL, code, &Row::code) - ALL.begin());
}

CString CFrequencyUtility::GetKChartString(int code)
{
    return IsValid(code) ? LoadString(IDS_FIRST_FREQUENCY + GetOrderIndex(code)) : CString();
}

FrequencyType CFrequencyUtility::SwitchFrequencyType(UINT command)
{
    const bool isKnown = command >= ID_FIRST_FREQUENCY && command <= ID_LAST_FREQUENCY;
    return isKnown ? ALL[command - ID_FIRST_FREQUENCY].code : FREQ_NONE;
}

UINT CFrequencyUtility::SwitchKChartPopupID(int code)
{
    return IsValid(code) ? ID_FIRST_FREQUENCY + GetOrderIndex(code) : 0;
}
