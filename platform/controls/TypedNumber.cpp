/*
 * Turns what a user types into a number field into a double or an EntryFault, and a fault into a
 * message from the resources. ReadTypedNumber brings the text to half width, takes off the sign
 * and the thousands commas, then tests in a fixed order: readable, decimals, too small, too large.
 * The first test that fails decides the reason shown. FindEntryProblem joins both halves for a
 * field and stays silent on empty input.
 */
#include "platform/controls/TypedNumber.h"

#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

#include <cmath>

namespace {

constexpr UINT IDS_ENTER_INTEGER = 20020;      // 請輸入整數。
constexpr UINT IDS_ENTER_NUMBER = 20021;       // 請輸入數字。
constexpr UINT IDS_UNREADABLE_NUMBER = 20024;  // 這不是正確的數字，請重新輸入。
constexpr UINT IDS_MOST_DECIMALS = 20025;      // 最多 %d 位小數。
constexpr UINT IDS_ABOVE_ZERO = 20026;         // 數字必須大於零。
constexpr UINT IDS_NOT_BELOW_ZERO = 20027;     // 數字不可小於零。
constexpr UINT IDS_MOST_NUMBER = 20028;        // 數字不可大於 %s。

constexpr int groupDigits = 3, codeDigits = 4;

// True for digits such as "0050": the code of a share, typed into a number field by mistake.
bool IsCode(std::string_view digits)
{
    // Shorter digits pass, so "0", "05" and the whole part of "0.5" are still numbers.
    return digits.size() >= codeDigits && digits.starts_with('0');
}

// WithoutCommas turns "1,234,567" into "1234567". nullopt if a comma stands anywhere but between thousands: "1,01" may
// be a slip for 1,010 as well as for 101.
std::optional<CString> WithoutCommas(std::string_view digits)
{
    const std::vector<CString> groups = Split(digits, ',');
    // Digits without a comma pass unchanged, even none at all, which lets ".5" through.
    if (groups.size() < 2)
        return digits;
    const bool startsWell = !groups[0].empty() && groups[0].GetLength() <= groupDigits && groups[0][0] != '0';
    const auto isWhole = [](cstr group) { return group.GetLength() == groupDigits; };
    return startsWell && std::all_of(groups.begin() + 1, groups.end(), isWhole) ? std::optional(Join(groups, ""))
                                                                                : std::nullopt;
}

}  // namespace

Result<double, EntryFault> ReadTypedNumber(cstr text, const NumberRule& rule)
{
    CString number = Trimmed(WithHalfWidth(text));
    if (number.empty())
        return EntryFault::Empty;
    const bool isNegative = number.starts_with('-');
    if (isNegative)
        number.erase(0, 1);
    const std::size_t point = std::min(number.find('.'), number.size());
    const std::optional<CString> whole = WithoutCommas(std::string_view(number).substr(0, point));
    CString decimals = number.substr(point);
    // The "?" stands in for misplaced commas and fails the character test below. So `whole` is
    // dereferenced only when it has a value.
    const CString plain = whole.value_or("?") + decimals;
    // The character test comes first because a parser of doubles may also take "nan" or "1e3". It
    // refuses a second sign too.
    const auto value =
        plain.find_first_not_of("0123456789.") == CString::npos ? ParseNumber<double>(plain) : std::nullopt;
    if (!value || IsCode(*whole))
        return EntryFault::Unreadable;
    // Zeros at the end don't count: ".50" becomes ".5", one decimal. Without a point the result is
    // -1, which passes a limit of 0.
    if (decimals.TrimRight("0").GetLength() - 1 > rule.mostDecimals)
        return EntryFault::TooManyDecimals;
    if ((*value == 0 && !rule.canZero) || (*value > 0 && isNegative && !rule.canMinus))
        return EntryFault::TooSmall;
    // `*value` still lacks its sign, so `most` limits both directions: with 9,999, the entry
    // -10,000 is TooLarge.
    if (*value > rule.most)
        return EntryFault::TooLarge;
    // "-0" gives plain 0, not a negative zero.
    return isNegative && *value > 0 ? -*value : *value;
}

CString DescribeFault(EntryFault fault, const NumberRule& rule)
{
    switch (fault) {
    case EntryFault::Empty: return LoadString(IDS_ENTER_NUMBER);
    case EntryFault::Unreadable: return LoadString(IDS_UNREADABLE_NUMBER);
    case EntryFault::TooManyDecimals:
        return rule.mostDecimals == 0 ? LoadString(IDS_ENTER_INTEGER)
                                      : Format(LoadString(IDS_MOST_DECIMALS), rule.mostDecimals);
    case EntryFault::TooSmall: return LoadString(rule.canZero ? IDS_NOT_BELOW_ZERO : IDS_ABOVE_ZERO);
    case EntryFault::TooLarge: return Format(LoadString(IDS_MOST_NUMBER), fmt::format("{}", rule.most));
    }
    return {};
}

CString FindEntryProblem(cstr text, const NumberRule& rule)
{
    const Result<double, EntryFault> read = ReadTypedNumber(text, rule);
    return read || read.error() == EntryFault::Empty ? CString() : DescribeFault(read.error(), rule);
}
