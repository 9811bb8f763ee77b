/*
 * Cuts, cleans and compares short texts for display, working on bytes except where a length is
 * counted in Big5.
 */
#include "modules/utility/TextUtil.h"

#include "platform/core/Encoding.h"

#include <algorithm>
#include <cmath>

CString CStrUtil::GetSubstringBefore(std::string_view text, std::string_view mark)
{
    return text.substr(0, text.find(mark));
}

CString CStrUtil::GetSubstringAfter(std::string_view text, std::string_view mark)
{
    const std::size_t at = text.find(mark);
    return at == text.npos ? CString() : CString(text.substr(at + mark.size()));
}

CString CStrUtil::GetShortText(std::string_view text, int big5Length)
{
    constexpr int dots = 3;
    // With room for three bytes or fewer, the dots would fill everything, so the text is just cut.
    if (Big5Length(text) <= big5Length || big5Length <= dots)
        return CutToBig5Length(text, big5Length);
    // For six Chinese characters and a limit of 8, five bytes remain for text: two characters fit,
    // and the dots make seven.
    return CutToBig5Length(text, big5Length - dots).append(dots, '.');
}

CString CStrUtil::EscapeAmpersands(CString text)
{
    text.Replace("&", "&&");
    return text;
}

CString CStrUtil::MakeOneLine(CString text)
{
    std::ranges::replace_if(
        text, [](unsigned char byte) { return byte < ' '; }, ' ');
    return text;
}

CString CStrUtil::TrimNumberString(CString number)
{
    // Without this test, "100" would become "1".
    if (number.Contains("."))
        number.TrimRight("0").TrimRight(".");
    return number;
}

CString CNumberUtil::ConvertNumber(cstr number, int decimals)
{
    const auto value = ParseNumber<double>(number);
    if (!value || !std::isfinite(*value))
        return number;
    // Rounding precedes grouping, because it can add a digit: "999.996" with two decimals becomes
    // "1000.00", then "1,000.00".
    CString text = decimals < 0 ? number : CString(fmt::format("{:.{}f}", *value, decimals));
    const int firstDigit = text.starts_with('-') ? 1 : 0;
    const auto wholeEnd = std::min(text.find_first_not_of("0123456789", firstDigit), text.size());
    // In "-123456.7891" the whole part ends at 7, so a comma goes in at 4. The next position, 1,
    // is the first digit and ends the loop.
    for (int at = static_cast<int>(wholeEnd) - 3; at > firstDigit; at -= 3)
        text.insert(at, 1, ',');
    return text;
}

bool CVelcUtil::VerStrLarger(std::string_view a, std::string_view b)
{
    const auto numbersOf = [](std::string_view version) {
        std::vector<int> numbers;
        for (cstr part : Split(version, '.'))
            numbers.push_back(ToInt(part));
        // Zeros at the end don't count, so "1.2.0" equals "1.2".
        while (!numbers.empty() && numbers.back() == 0)
            numbers.pop_back();
        return numbers;
    };
    return numbersOf(a) > numbersOf(b);
}
