// How CStockAttr writes the value of each field.
#include "modules/records/StockAttr.h"

#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"

#include <cmath>

namespace {

constexpr UINT IDS_MARKET_PRICE = 40700;  // 市價

// Number must stay first: its value is 0, which `forms` gives to the fields without a row.
enum class Form : char {
    Number,  // 1.5: at most two decimals, and no zeros at the end
    Price,
    Change,
    ChangePercent,
    Hundredths,
    LastVolume,
    InnerShare,  // part of the volume that was sold at the bid; stored in thousandths of a percent
    TwoDecimals,
    FourDecimals,
    Time,
    Moment,  // seconds since 1970, shown as its date
    Date,
    Character,
};

struct FormRow {
    Form form;
    int field;
    // Counts consecutive fields: {Reference, 6} covers Reference to Reference + 5, so these rows
    // depend on the order of the constants in Field.
    int count = 1;
};

using namespace Field;

// clang-format off
constexpr FormRow formRows[] = {
    {Form::Price, Reference, 6}, {Form::Price, BidPrice1, 5}, {Form::Price, AskPrice1, 5}, {Form::Price, Last, 3},
    {Form::Price, Settlement}, {Form::Price, Average}, {Form::Price, PreviousTrade}, {Form::Price, PreviousRate},
    {Form::Price, SimulatedPrice}, {Form::Price, MinuteOpen, 4},
    {Form::Price, OddBid, 3}, {Form::Price, OddBidPrice1, 5}, {Form::Price, OddAskPrice1, 5},
    {Form::Price, OddReference, 5}, {Form::Price, OddPreviousTrade}, {Form::Price, OddTrialPrice},
    {Form::Price, TableLimitUp, 2}, {Form::Price, SecondLast}, {Form::Price, FurtherPrice, 3},
    {Form::Price, DerivedBid}, {Form::Price, DerivedAsk}, {Form::Price, BidPrice6, 5}, {Form::Price, AskPrice6, 5},
    {Form::Price, BlockBidPrice1, 5}, {Form::Price, BlockAskPrice1, 5},
    {Form::Price, EmergingBidPrice1, 5}, {Form::Price, EmergingAskPrice1, 5},
    {Form::Price, AuctionReference, 4}, {Form::Price, CoolingOffReference, 3},
    {Form::Change, Change}, {Form::Change, SimulatedChange}, {Form::Change, OddChange},
    {Form::Change, OddPriceGap}, {Form::Change, MinuteOddPriceGap}, {Form::Change, SecondChange},
    {Form::ChangePercent, ChangePercent}, {Form::ChangePercent, SimulatedChangePercent},
    {Form::ChangePercent, OddChangePercent}, {Form::ChangePercent, SecondChangePercent},
    {Form::Hundredths, Amplitude}, {Form::Hundredths, VolumePerBuyOrder, 4},
    {Form::LastVolume, Volume}, {Form::LastVolume, SimulatedVolume}, {Form::LastVolume, OddVolume},
    {Form::InnerShare, InnerShare},
    {Form::TwoDecimals, Basis}, {Form::TwoDecimals, MinuteBasis}, {Form::TwoDecimals, PriceGap},
    {Form::TwoDecimals, Field::IntrinsicValue}, {Form::TwoDecimals, TimeValue}, {Form::TwoDecimals, Delta},
    {Form::TwoDecimals, Theta, 8}, {Form::TwoDecimals, VolatilityIndex},
    {Form::TwoDecimals, StrikeRatio, 2}, {Form::TwoDecimals, EarningsPerShare},
    {Form::TwoDecimals, TurnoverShare}, {Form::TwoDecimals, NetWorthPerShare, 3}, {Form::TwoDecimals, PriceEarningsRatio},
    {Form::FourDecimals, Gamma}, {Form::FourDecimals, AverageTurnoverShare},
    {Form::Time, Time}, {Form::Time, SimulatedTime}, {Form::Time, OddTime}, {Form::Time, OddTrialTime},
    {Form::Time, CoolingOffStart, 2},
    {Form::Moment, TradingDate}, {Form::Moment, FirstCalendarDate, 2}, {Form::Moment, StaticFirstCalendarDate, 2},
    {Form::Date, TickDate}, {Form::Date, LastTradingDate}, {Form::Date, LimitDate}, {Form::Date, LatestDividendDate},
    {Form::Character, State}, {Form::Character, DeferredMatch}, {Form::Character, Side}, {Form::Character, Field::BookSide},
    {Form::Character, SimulatedSide}, {Form::Character, OddState}, {Form::Character, OddDeferredMatch},
    {Form::Character, OddSide}, {Form::Character, ClassLetter}, {Form::Character, TradeCode},
    {Form::Character, ImbalanceDirection}, {Form::Character, OddTrialSide},
};
// clang-format on

constexpr auto forms = [] {
    // The table ends at OddState. It is filled at compile time, so a row that reaches past the end
    // does not compile.
    std::array<Form, OddState + 1> byField{};
    for (const FormRow& row : formRows)
        std::fill_n(byField.begin() + row.field, row.count, row.form);
    return byField;
}();

Form FormOf(int field)
{
    // A number outside the table, also a negative one, is treated as a plain number.
    return field >= 0 && field < std::ssize(forms) ? forms[field] : Form::Number;
}

// Puts the decimal point into an integer, so that no digit is changed by rounding.
CString ScaledText(int value, int decimals)
{
    // Zeros fill the text to one digit more than the decimals, so that a digit stands before the
    // point: 5 with two decimals becomes "005" and then "0.05". The sign comes last because it
    // would count towards the width: -5 gives "-0.05".
    CString text = fmt::format("{:0{}}", std::abs(value), decimals + 1);
    if (decimals > 0)
        text.insert(text.end() - decimals, '.');
    if (value < 0)
        text.insert(text.begin(), '-');
    return text;
}

CString SignedText(int value, int decimals)
{
    // The minus comes from ScaledText, so just the plus is added here: 150 gives "+1.50", and 0
    // stays "0.00".
    return (value > 0 ? "+" : "") + ScaledText(value, decimals);
}

CString DecimalText(double value, int decimals)
{
    // For example, -0.004 with two decimals gives 0.4, which is below 0.5, so "0.00" is written.
    const bool roundsToZero = std::abs(value) * std::pow(10.0, decimals) < 0.5;  // shown without a sign: never "-0.00"
    return fmt::format("{:.{}f}", roundsToZero ? 0.0 : value, decimals);
}

CString NumberText(double value)
{
    const int whole = ToFieldValue(value);
    // A whole number that an int can hold is written without a point: 12.0 gives "12".
    return whole == value ? CString(std::to_string(whole)) : DecimalText(value, whole == NO_VALUE ? 0 : 2);
}

CString TimeText(int seconds)
{
    // 32710 seconds are 9 hours, 5 minutes and 10 seconds, written "09:05:10". Since 0 counts as
    // no time, midnight itself is shown as missing.
    return seconds < 1 ? NO_VALUE_TEXT
                       : fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

CString DateText(int date, TextOption option)
{
    // 20250303 is written as "2025/03/03", or as the bare digits.
    if (option == TextOption::Bare)
        return std::to_string(date);
    return fmt::format("{}/{:02}/{:02}", YearOf(date), MonthOf(date), DayOf(date));
}

}  // namespace

CString CStockAttr::GetPriceString(int price) const
{
    // NO_VALUE and MARKET_PRICE are markers in the range of prices and must be caught before
    // ScaledText would print them as numbers. A 0 is printed as a price here; it is FormatField
    // that decides whether 0 means "none".
    if (price == NO_VALUE)
        return NO_VALUE_TEXT;
    return price == MARKET_PRICE ? LoadString(IDS_MARKET_PRICE) : ScaledText(price, GetDecimalPt());
}

CString CStockAttr::GetPriceChangeString(int price, int reference) const
{
    // FormatField is used because the difference can be NO_VALUE, which it writes as a missing
    // value instead of scaling it.
    return FormatField(Field::Change, CalcPriceDiff(price, reference));
}

CString CStockAttr::GetPriceChangeRatioString(int price, int reference)
{
    // The ratio is in hundredths of a percent: 153 gives "+1.53%".
    const int ratio = CalcPriceRatio(CalcPriceDiff(price, reference), reference);
    return ratio == NO_VALUE ? NO_VALUE_TEXT : SignedText(ratio, 2) + "%";
}

bool CStockAttr::IsScaledByDecimals(int field)
{
    // In these two forms the stored integer has a meaning only together with the symbol's
    // GetDecimalPt: 95000 is 950.00 with two decimals and 95.000 with three.
    return FormOf(field) == Form::Price || FormOf(field) == Form::Change;
}

CString CStockAttr::FormatField(int field, double value, TextOption option) const
{
    const Form form = FormOf(field);
    const int whole = ToFieldValue(value);
    // The three forms left out are written from the double itself, so they are still shown when
    // ToFieldValue has no integer for the value.
    const bool needsInteger = form != Form::Number && form != Form::TwoDecimals && form != Form::FourDecimals;
    if (value == NO_DOUBLE || !std::isfinite(value) || (needsInteger && whole == NO_VALUE))
        return NO_VALUE_TEXT;

    switch (form) {
    case Form::Number: break;
    // A price of 0 exists for spreads; for other symbols it is shown as missing, the same rule
    // that NyDGetQuote follows.
    case Form::Price: return GetPriceString(whole == 0 && !IsSpread() ? NO_VALUE : whole);
    case Form::Change:
        // Bare text drops the sign: with two decimals, a change of -150 gives "1.50", and
        // otherwise "-1.50".
        return option == TextOption::Bare ? ScaledText(std::abs(whole), GetDecimalPt())
                                          : SignedText(whole, GetDecimalPt());
    case Form::ChangePercent: return SignedText(whole, 2);
    case Form::Hundredths: return ScaledText(whole, 2);
    case Form::LastVolume: return whole == 0 ? CString(NO_VALUE_TEXT) : NumberText(value);
    // 45123 is 45.123 percent and gives "45.12%".
    case Form::InnerShare: return DecimalText(value / 1000, 2) + "%";
    case Form::TwoDecimals: return DecimalText(value, 2);
    case Form::FourDecimals: return DecimalText(value, 4);
    case Form::Time: return TimeText(whole);
    // The seconds are first turned into a date number, so that DateText can write both kinds of
    // dates.
    case Form::Moment: return DateText(CTime(whole).GetDate(), option);
    case Form::Date: return DateText(whole, option);
    case Form::Character: return CString(1, static_cast<char>(whole));
    }
    return NumberText(value);
}
