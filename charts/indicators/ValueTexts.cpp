/*
 * Turns stored indicator values into the texts of titles, legends and axis labels, and finds the
 * unit word that goes with them. The TANumber decides the arithmetic and the format, through
 * GetFactor and GetDivisor, while the TAUnit decides the word. The two are chosen separately, so a
 * caller has to pass a pair that belongs together. Several units also depend on the symbol's type
 * or on the top of the axis, and there the number and the word have to apply the same test.
 */
#include "charts/indicators/ValueTexts.h"

#include "charts/indicators/Bars.h"
#include "modules/records/StockAttr.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/SymbolTypes.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/numbers/VolumeTexts.h"

#include <cmath>

namespace {

constexpr UINT IDS_NOT_AVAILABLE = 41169;  // N/A
constexpr UINT IDS_UNKNOWN_VALUE = 39128;  // --

constexpr double TEN_THOUSAND = 10000;

// Revenue comes in ten thousands; above this value it is shown in hundred millions.
constexpr double LARGE_REVENUE = 1000;
// Also the position of the revenue unit in the array of GetUnitText.
constexpr int DECLARED_VALUE_SERIES = 2;

// The values are column numbers in marketUnits, so their order has to match its rows. OTHER stays
// last because it sets the number of columns.
enum Market { STOCK, WHOLE_MARKET, INDEX, DERIVATIVE, FOREIGN_SHARES, OTHER };

// Types that are not listed become OTHER, for which marketUnits has no words.
Market MarketOf(const CStockAttr& symbol)
{
    constexpr int FOREIGN_SHARE_TYPES[] = {1, 101, 102, 103, 107};
    switch (symbol.GetSymbolType()) {
    case SymbolType::Stock:
    case SymbolType::EmergingStock: return STOCK;
    case SymbolType::MarketIndex: return WHOLE_MARKET;
    case SymbolType::Index:
    case SymbolType::OrderIndex: return INDEX;
    case SymbolType::Futures:
    case SymbolType::Option: return DERIVATIVE;
    case SymbolType::ForeignStock:
        return std::ranges::count(FOREIGN_SHARE_TYPES, symbol.GetSubType()) ? FOREIGN_SHARES : OTHER;
    default: return OTHER;
    }
}

// A unit of one or two words; 0: no word.
struct Words {
    UINT first = 0, second = 0;

    // Joins the words without a space. An id of 0 is skipped instead of being looked up.
    CString Load() const { return (first ? LoadString(first) : CString()) + (second ? LoadString(second) : CString()); }
};

constexpr Words SHEETS{IDS_UNIT_SHEETS}, CONTRACTS{IDS_UNIT_CONTRACTS}, HUNDRED_MILLIONS{IDS_UNIT_HUNDRED_MILLION};
constexpr Words MYRIAD_SHEETS{IDS_UNIT_TEN_THOUSAND, IDS_UNIT_SHEETS};

// Columns follow Market. Those left out at the end of a row are zero and load as an empty text, as
// for Lots with FOREIGN_SHARES.
constexpr struct {
    TAUnit unit;
    Words byMarket[OTHER + 1];
} marketUnits[] = {
    {TAUnit::Lots, {SHEETS, MYRIAD_SHEETS, MYRIAD_SHEETS, CONTRACTS}},
    {TAUnit::Margin, {SHEETS, HUNDRED_MILLIONS, MYRIAD_SHEETS, {}, {IDS_UNIT_DOLLARS}}},
    {TAUnit::ShortSales, {SHEETS, MYRIAD_SHEETS, MYRIAD_SHEETS, CONTRACTS, {IDS_UNIT_SHARES}}},
    {TAUnit::NetBuying, {SHEETS, HUNDRED_MILLIONS, MYRIAD_SHEETS}},
    {TAUnit::Orders, {{}, MYRIAD_SHEETS, {}, CONTRACTS}},
};

CString UnitByMarket(TAUnit unit, const CStockAttr& symbol)
{
    // The result is used without a test for the end, so a unit passed here needs a row in
    // marketUnits. That includes a new TAUnit that reaches the default case of GetUnitText.
    const auto row = std::ranges::find_if(marketUnits, [&](const auto& r) { return r.unit == unit; });
    return row->byMarket[MarketOf(symbol)].Load();
}

// Asked by both GetFactor and GetUnitText, so that the number and the word for DayTradeMoney
// change together.
bool CountsMoneyInHundredMillions(const CStockAttr& symbol)
{
    return IsStockIndexType(symbol.GetSymbolType()) || symbol.GetSymbolType() == SymbolType::ForeignIndex;
}

}  // namespace

CString GetNoValueText()
{
    return LoadString(IDS_NOT_AVAILABLE);
}

// Symbol, chart and axis are kept as references and have to outlive this object. A later change of
// the axis shows in the next text.
CTAValueTexts::CTAValueTexts(const CStockAttr& symbol, const ITAChart& chart, const TAValueAxis& axis, TANumber number,
                             TAUnit unit)
    : m_symbol(symbol)
    , m_chart(chart)
    , m_axis(axis)
    , m_number(number)
    , m_unit(unit)
{
}

bool CTAValueTexts::IsKnown(double value) const
{
    if (m_number == TANumber::KnownFraction || m_number == TANumber::KnownPlain)
        return value != TA_EMPTY && value != 0;
    return value != TA_EMPTY && (m_number != TANumber::Volume || m_chart.HasVolume());
}

CString CTAValueTexts::FormatValue(double value, int series) const
{
    using enum TANumber;
    // A 0 that stands for unknown reads "--"; TA_EMPTY, and a volume on a chart without volume,
    // read "N/A".
    if (!IsKnown(value))
        return value == 0 && m_number != Volume ? LoadString(IDS_UNKNOWN_VALUE) : GetNoValueText();

    switch (m_number) {
    case Whole: return FormatFixed(value, 0);
    case Fine: return FormatFixed(value, 4);
    case Compact:
    case Turnover: return FormatNumberKMBT(value, false);
    case Price:
    case PriceDifference: return FormatFixed(value * GetFactor(), GetPriceDecimals());
    case Money: return FormatMoney(value, true);
    // The value goes in as stored, with the lot size beside it, whereas FormatOnAxis multiplies by
    // the lot size first.
    case Volume: return FormatSymbolVolume(m_symbol, value, m_axis.range.max, m_chart.GetLotSize());
    case Quantity: return FormatQuantity(value);
    case OrderQuantity:
    case Revenue: return FormatByUnit(value, GetDivisor());
    case Declared: return FormatByUnit(value, series == DECLARED_VALUE_SERIES ? GetDivisor() : 1);
    case Holding: return series == 0 ? FormatFixed(value, 2) : FormatNumberKMBT(value, false);
    case DayTrade: return series == 0 ? FormatQuantity(value) : FormatFixed(value, 2);
    case DayTradeMoney: return FormatFixed(value * GetFactor(), value == 0 ? 0 : 2);
    // Fractions end here too: 0.1234 times 100 is written as 12.34.
    default: return FormatFixed(value * GetFactor(), 2);
    }
}

CString CTAValueTexts::FormatNumber(double value, int series) const
{
    // An unknown volume goes on to FormatValue, which supplies the "N/A".
    if (m_number == TANumber::Volume && IsKnown(value))
        return FormatVolumeNumber(m_symbol, value, m_chart.GetLotSize());
    const CString text = FormatValue(value, series);
    // A shortened text such as 12.3K does not parse as a number, so 12345 is written out instead.
    // Unknown values are tested first, or their "N/A" would be replaced by a number as well.
    return !IsKnown(value) || ParseNumber<double>(text) ? text : CString(FormatFixed(value * GetFactor(), 0));
}

CString CTAValueTexts::GetNumberUnit(int series) const
{
    return m_number == TANumber::Volume ? GetVolumeNumberUnit(m_symbol) : GetUnitText(series);
}

CString CTAValueTexts::FormatOnAxis(double value, bool finer, TAScaling scaling) const
{
    const double factor = GetFactor();
    // Step and highest value are scaled like the value itself, since the decimals are chosen from
    // them.
    const ScaleMarks marks{m_axis.step * factor, m_axis.range.AroundZero().max * factor, finer,
                           scaling == TAScaling::Allowed};
    switch (m_number) {
    case TANumber::Turnover: return FormatNumberKMBT(value, false);
    // FormatMoney applies GetFactor itself, so it gets the stored value.
    case TANumber::Money: return FormatMoney(value, false);
    case TANumber::Volume: return FormatSymbolScaleValue(m_symbol, value * factor, marks);
    default: return FormatScaleValueByUnit(value * factor, GetDivisor(), marks);
    }
}

CString CTAValueTexts::GetUnitText(int series) const
{
    using enum TAUnit;
    // Words and numbers use the same unit, which depends on the highest value of the axis. For an index, Quantity
    // always has the larger unit.
    const double highest = std::max(m_axis.range.AroundZero().max * m_chart.GetLotSize(), GetDivisor());
    // The same test as in GetDivisor, so that word and number switch at the same point.
    const Words revenue = m_axis.range.max > LARGE_REVENUE ? HUNDRED_MILLIONS : Words{IDS_UNIT_TEN_THOUSAND};
    switch (m_unit) {
    case None: return {};
    case Percent: return LoadString(IDS_UNIT_PERCENT);
    case Sheets: return SHEETS.Load();
    case Contracts: return CONTRACTS.Load();
    case Companies: return LoadString(IDS_UNIT_COMPANIES);
    case Volume: return GetVolumeUnitTextByValue(m_symbol, highest);
    case Revenue: return revenue.Load();
    // Takes series 0 to 2 only, as the series is the index.
    case Declared: return std::array{Words{IDS_UNIT_COMPANIES}, Words{IDS_UNIT_PERSONS}, revenue}[series].Load();
    // Passes Lots and not m_unit, since DayTrade has no row in marketUnits.
    case DayTrade: return series == 0 ? UnitByMarket(Lots, m_symbol) : LoadString(IDS_UNIT_PERCENT);
    case Holding: return series == 0 ? LoadString(IDS_UNIT_PERCENT) : CString();
    case DayTradeMoney:
        return Words{CountsMoneyInHundredMillions(m_symbol) ? IDS_UNIT_HUNDRED_MILLION : IDS_UNIT_TEN_THOUSAND,
                     IDS_UNIT_DOLLARS}
            .Load();
    case Orders:
        // MarketOf counts a QuantityIndex as OTHER, which would leave it without a word.
        return m_symbol.GetSymbolType() == SymbolType::QuantityIndex ? SHEETS.Load() : UnitByMarket(m_unit, m_symbol);
    default: return UnitByMarket(m_unit, m_symbol);
    }
}

CString CTAValueTexts::FormatQuantity(double value) const
{
    return MarketOf(m_symbol) == FOREIGN_SHARES ? FormatNumberKMBT(value, false) : FormatByUnit(value, GetDivisor());
}

CString CTAValueTexts::FormatMoney(double value, bool withDecimals) const
{
    return FormatNumberLargeUnit(value * GetFactor(), LargeUnits::Chinese, withDecimals);
}

// Returns the factor that turns a stored value into the number shown.
double CTAValueTexts::GetFactor() const
{
    using enum TANumber;
    const double ticksPerPoint = std::pow(10, m_symbol.GetDecimalPt());
    switch (m_number) {
    case Price:
    case PriceDifference: return 1 / ticksPerPoint;
    // With two decimals, a volume times a price in ticks is 100 times too large, so 1234500
    // becomes 12345.
    case Money: return (IsStockIndexType(m_symbol.GetSymbolType()) ? TEN_THOUSAND : 1) / ticksPerPoint;
    // Here the price in ticks was the divisor, so the correction is reversed: 50 lots at 1000
    // ticks are stored as 0.05, and times 100 that gives 5 lots per point, before the lot size.
    case VolumePerPrice: return ticksPerPoint * m_chart.GetLotSize();
    case Fraction:
    case KnownFraction: return 100;
    case Volume: return m_chart.GetLotSize();
    // Stored in thousands: 1234567 becomes 123456.7 ten thousands, or about 12.35 hundred
    // millions.
    case DayTradeMoney: return CountsMoneyInHundredMillions(m_symbol) ? 0.1 / TEN_THOUSAND : 0.1;
    default: return 1;
    }
}

// Returns the number by which values are divided when their unit is a larger one, such as ten thousands.
double CTAValueTexts::GetDivisor() const
{
    using enum TANumber;
    switch (m_number) {
    case Quantity:
    case DayTrade: return IsStockIndexType(m_symbol.GetSymbolType()) ? TEN_THOUSAND : 1;
    case OrderQuantity: return MarketOf(m_symbol) == WHOLE_MARKET ? TEN_THOUSAND : 1;
    case Revenue:
    // On an axis up to 1500, a value of 1500 becomes 0.15 hundred millions; on one up to exactly
    // 1000, values stay in ten thousands.
    case Declared: return m_axis.range.max > LARGE_REVENUE ? TEN_THOUSAND : 1;
    default: return 1;
    }
}

int CTAValueTexts::GetPriceDecimals() const
{
    // Decimals follow the price step, not GetDecimalPt, which only scales the value in GetFactor.
    const int decimals = CountDecimals(m_symbol.PriceToDouble(m_symbol.FindSpread(1)));
    if (m_number == TANumber::PriceDifference)
        return std::max(decimals + decimals % 2, 2);
    return m_symbol.GetSymbolType() == SymbolType::Futures ? std::max(decimals, 2) : decimals;
}
