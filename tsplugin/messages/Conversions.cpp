#include "tsplugin/messages/Conversions.h"

#include "protocol/plugin/TSObj.h"

namespace Ts {
namespace {

// the broker's texts for the sides of an order, in the order of their codes 1 to 6
constexpr View sides[] = {"B", "S", "MB", "MS", "OB", "OS"};
// the broker's letters for how long an order is valid, in the order of their codes 0 to 2
constexpr View timesInForce = "RFI";
constexpr std::size_t dateLength = 8, timeLength = 6, timeMsLength = 9;
constexpr int firstWorkingState = 30, firstFailedState = 90, firstCancelledState = 97, lastCancelledState = 99;

CString Digit(std::size_t digit)
{
    return CString(1, static_cast<char>('0' + digit));
}

bool IsYes(View text)
{
    return text == "Y" || text == "y";
}

bool IsAmong(View text, std::initializer_list<int> numbers)
{
    return std::ranges::count(numbers, ToInt(text)) > 0;
}

CString KeptIfAmong(View text, std::initializer_list<int> numbers)
{
    return !text.empty() && IsAmong(text, numbers) ? text : "99";
}

bool IsCancelled(int state)
{
    return state >= firstCancelledState && state <= lastCancelledState;
}

View TimePartOf(View moment)
{
    const View time = moment.substr(std::min(moment.size(), dateLength + 1));
    return (time.size() == timeLength || time.size() == timeMsLength) && moment[dateLength] == ' ' ? time : View();
}

}  // namespace

CString SideToText(View code)
{
    return code.size() == 1 && code[0] >= '1' && code[0] <= '6' ? sides[code[0] - '1'] : View();
}

CString SideToCode(View text)
{
    const auto found = std::ranges::find(sides, text);
    return found != std::end(sides) ? Digit(found - sides + 1) : CString();
}

CString TimeInForceToText(View code)
{
    return code.size() == 1 && code[0] >= '0' && code[0] <= '2' ? timesInForce.substr(code[0] - '0', 1) : View();
}

CString TimeInForceToCode(View text)
{
    const std::size_t code = text.empty() ? View::npos : timesInForce.find(text[0]);
    return code != View::npos ? Digit(code) : "99";
}

CString CodeToSF(View market)
{
    if (market == "0")
        return "S";
    return market == "1" ? "F" : "";
}

CString ZeroOneToCode(View text)
{
    return text == "0" || text == "1" ? text : "999";
}

CString CheckStateCode(View action)
{
    return KeptIfAmong(action, {0, 1, 3, 4, 5, 6, 9, 11, 31, 39, 41, 49, 61, 69});
}

CString CheckStateCode2(View action)
{
    return KeptIfAmong(action, {0, 10, 20, 30, 40, 50, 80, 90});
}

CString YFlag(View text)
{
    return Digit(IsYes(text));
}

CString YFlagsToMask2(View first, View second)
{
    return YFlagsToMask3(first, second, {});
}

CString YFlagsToMask3(View first, View second, View third)
{
    return Digit(IsYes(first) | IsYes(second) << 1 | IsYes(third) << 2);
}

CString YFlagsToMask4(View first, View second, View fourth)
{
    return std::to_string(IsYes(first) | IsYes(second) << 1 | IsYes(fourth) << 3);
}

CString SuccessFlag(View code)
{
    return Digit(code.empty() || code == "0");
}

CString StateFlagA(View state)
{
    return Digit(!IsAmong(state, {0, 10, 15, 20, 25, 30, 50}));
}

CString StateFlagB(View state)
{
    return Digit(!IsAmong(state, {0, 5, 10, 20, 90}));
}

CString StateFlagC(View state, View rejectFlag)
{
    if (!state.empty() && state[0] >= 'A' && state[0] <= 'Z')
        return "0";
    if (IsAmong(state, {0, 5, 10, 30, 40, 45, 50, 55, 60, 70, 90, 97, 98, 99}))
        return rejectFlag == "Y" ? "2" : "0";
    return Digit(ToInt(state) > firstFailedState);
}

CString ReachFlag(View reachType)
{
    return Digit(reachType == "10");
}

CString DiffInts(View a, View b)
{
    return std::to_string(std::int64_t{ToInt(a)} - ToInt(b));
}

CString DiffByState(View ordered, View current, View state)
{
    const int number = ToInt(state);
    const bool hasFailed = number >= firstFailedState && !IsCancelled(number);
    return hasFailed || current.empty() ? "0" : DiffInts(ordered, current);
}

CString QtyByState(View ordered, View next, View current, View state)
{
    return DiffByState(ordered, ToInt(state) >= firstWorkingState ? current : next, state);
}

CString DateOf(View moment)
{
    return TimePartOf(moment).empty() ? View() : moment.substr(0, dateLength);
}

CString TimeOf(View moment)
{
    return WholeSeconds(TimePartOf(moment));
}

CString TimeMsOf(View moment)
{
    return FormatTimeMs(TimePartOf(moment));
}

CString WholeSeconds(View time)
{
    return time.substr(0, timeLength);
}

CString FormatTimeMs(View time)
{
    if (time.size() != timeLength && time.size() != timeMsLength)
        return {};
    CString text = WholeSeconds(time);
    text += '.';
    text += time.size() == timeLength ? "000" : time.substr(timeLength);
    return text;
}

CString MultiplyAmount(View price, View quantity)
{
    return fmt::format("{:.2f}", ToDouble(price) * ToDouble(quantity));
}

CString FirstOf(View preferred, View other)
{
    return preferred.empty() ? other : preferred;
}

CString OrZero(View text)
{
    return FirstOf(text, "0");
}

CString RowError(View code, View message)
{
    return std::to_string(code.empty() && message.empty() ? ResultCode::Success : ResultCode::Failed);
}

}  // namespace Ts
