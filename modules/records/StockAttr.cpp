/*
 * Answers questions about one symbol from a shared, constant BaseAttr record, which SetBaseAttr
 * installs. A null record is replaced by NoSymbol(), so the methods use m_attr without a test. A
 * field is looked up first in the record's numbers, then among its members, then in the extended
 * attributes. Rounding to valid prices goes through CheckUpperPrice, and the results that could
 * leave the range of int pass ToFieldValue. CStaticKey adds a lookup by ID and the text form of a
 * field.
 */
#include "modules/records/StockAttr.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/records/ExchAuthUtil.h"
#include "protocol/feed/SymbolTypes.h"

#include <cmath>
#include <limits>

namespace {

// The record needs a spreadRule of its own, because FindSpread and CheckUpperPrice follow that
// pointer without testing it.
const SharedAttr& NoSymbol()
{
    static const SpreadRule everyPrice;
    static const SharedAttr none = [] {
        BaseAttr attr;
        attr.spreadRule = &everyPrice;
        return std::make_shared<const BaseAttr>(attr);
    }();
    return none;
}

int SessionAt(const BaseAttr::Sessions& sessions, int index)
{
    // An index outside the array gives -1, the same value that marks a session the symbol does not
    // have.
    return index >= 0 && index < std::ssize(sessions) ? sessions[index] : -1;
}

double PositiveOrNone(int value)
{
    return value > 0 ? value : NO_DOUBLE;
}

CString ExchangeName(int number)
{
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        if (exchange.number == number)
            return exchange.name;
    }
    return {};
}

// Fields whose values are stored among the extended attributes.
struct AttributeColumn {
    int field;
    int attribute;
    const char* key;
};
constexpr AttributeColumn attributeColumns[] = {{152, 11, "V1"}, {153, 9, "V1"}, {154, 9, "V2"}, {162, 9, "V3"}};

double AttributeColumnValue(const CStockAttr& symbol, int field)
{
    // Field 154, for example, reads key V2 of attribute 9, so "V1=12.5;V2=-3" gives -3. A missing
    // key and a text that is no number both give NO_DOUBLE.
    const AttributeColumn* column = std::ranges::find(attributeColumns, field, &AttributeColumn::field);
    if (column == std::end(attributeColumns))
        return NO_DOUBLE;
    return ParseNumber<double>(symbol.GetExtAttrField(column->attribute, column->key).value_or("")).value_or(NO_DOUBLE);
}

// False for values that mean "none" or "at the market". Computing the next price from them could overflow.
bool IsRealPrice(int price)
{
    return price > -MARKET_PRICE && price < MARKET_PRICE;
}

// Returns the attributes with two decimals less for the rates of bills. The market sends such a rate as 0.0142, but the
// user reads 1.42 percent.
SharedAttr AsRead(SharedAttr attr)
{
    if (attr->type != SymbolType::BillRate && attr->type != SymbolType::BillTrades)
        return attr;
    // Changes a copy, since other holders share the record. A rate stored as 142 with 4 decimals
    // then reads 1.42 instead of 0.0142.
    auto read = std::make_shared<BaseAttr>(*attr);
    read->decimals -= 2;
    return read;
}

}  // namespace

int ToFieldValue(double value)
{
    // The test comes before the cast, because casting a double that int cannot hold is undefined.
    // NaN fails the comparison too and gives NO_VALUE.
    return std::abs(value) <= std::numeric_limits<int>::max() ? static_cast<int>(value) : NO_VALUE;
}

CStockAttr::CStockAttr()
    : m_attr(NoSymbol())
{
}

CStockAttr::CStockAttr(SharedAttr attr)
{
    SetBaseAttr(std::move(attr));
}

// Expects the record as the directory supplies it. One taken from GetBaseAttr of a bill would lose
// two more decimals in AsRead.
void CStockAttr::SetBaseAttr(SharedAttr attr)
{
    m_attr = attr ? AsRead(std::move(attr)) : NoSymbol();
}

bool CStockAttr::IsMyID(cstr id) const
{
    // GetReadID is empty for ordinary symbols, so without the first test an empty `id` would match
    // them.
    return !id.empty() && (EqualsNoCase(id, GetID()) || EqualsNoCase(id, GetReadID()));
}

bool CStockAttr::IsIndex() const
{
    return IsHomeIndexType(GetSymbolType());
}

bool CStockAttr::HasExpired() const
{
    // The comparison is strict: on its last trading day the contract has not expired yet. A date
    // of 0 means that there is none.
    return m_attr->lastTradingDate > 0 && m_attr->lastTradingDate < NyDGetServerDate();
}

bool CStockAttr::IsSpread() const
{
    return GetSymbolType() == SymbolType::Futures && GetSubType() == SubType::Spread;
}

int CStockAttr::GetFieldValue(int field) const
{
    return ToFieldValue(GetDoubleFieldValue(field));
}

double CStockAttr::GetDoubleFieldValue(int field) const
{
    if (!IsKnown())
        return NO_DOUBLE;
    // A number in the record takes precedence over the members and the extended attributes below.
    if (const auto found = m_attr->numbers.find(field); found != m_attr->numbers.end())
        return found->second;

    switch (field) {
    case Field::SymbolType: return m_attr->type;
    case Field::SubType: return m_attr->subType;
    case Field::Exchange: return m_attr->exchange;
    case Field::Decimals: return m_attr->decimals;
    case Field::SpreadRule: return m_attr->spreadRule->number;
    case Field::TradingUnit:
    case Field::ShownUnit:
    case Field::SharesPerUnit: return m_attr->tradingUnit;
    case Field::AverageVolume: return PositiveOrNone(m_attr->averageVolume);
    case Field::LastTradingDate: return PositiveOrNone(m_attr->lastTradingDate);
    case Field::Entitlement: return Entitlement::Live;
    default: return AttributeColumnValue(*this, field);
    }
}

std::optional<CString> CStockAttr::GetTextField(int field) const
{
    if (!IsKnown())
        return std::nullopt;
    switch (field) {
    case Field::ID: return GetID();
    case Field::Name:
    case Field::ShortName:
    case Field::FullName: return GetName();
    case Field::ProductCode: return m_attr->productCode.empty() ? std::nullopt : std::optional(m_attr->productCode);
    case Field::Exchange: return ExchangeName(GetExchID());
    // "2330.TW" gives "A-TW".
    case Field::Area: return "A-" + GetID().Mid(GetID().ReverseFind('.') + 1);
    default: return std::nullopt;
    }
}

CString CStockAttr::GetExtendAttr(int attribute) const
{
    const auto found = m_attr->extended.find(attribute);
    return found == m_attr->extended.end() ? CString() : found->second;
}

std::optional<CString> CStockAttr::GetExtAttrField(int attribute, cstr key) const
{
    return ParseExtAttr(GetExtendAttr(attribute), key);
}

std::optional<int> CStockAttr::GetExtAttrIntField(int attribute, cstr key) const
{
    return ParseNumber<int>(GetExtAttrField(attribute, key).value_or(""));
}

std::optional<CString> CStockAttr::ParseExtAttr(cstr text, cstr key)
{
    // The "=" belongs to the search text, so that "V1" does not find "V11=x". "V5=" yields an
    // empty text, which differs from the nullopt of a missing key.
    const CString start = key + "=";
    for (cstr pair : Split(text, ';')) {
        if (pair.starts_with(start))
            return pair.Mid(start.GetLength());
    }
    return std::nullopt;
}

int CStockAttr::GetTradeTime(int session) const
{
    return SessionAt(m_attr->sessions, session);
}

int CStockAttr::GetOddTradeTime(int session) const
{
    return SessionAt(m_attr->oddSessions, session);
}

int CStockAttr::FindSpread(int price) const
{
    // Bands are looked up by the absolute price, so -1000 has the step of 1000. The minimum of 1
    // covers a rule that yields no step.
    return IsRealPrice(price) ? std::max(m_attr->spreadRule->StepAt(std::abs(price)), 1) : 1;
}

int CStockAttr::CheckUpperPrice(int price) const
{
    if (!IsRealPrice(price))
        return price;
    // Rounding up a negative price means moving towards zero, hence RoundDown on its absolute
    // value: with a step of 5, -1002 becomes -1000.
    return price < 0 ? -m_attr->spreadRule->RoundDown(-price) : m_attr->spreadRule->RoundUp(price);
}

int CStockAttr::CheckLowerPrice(int price) const
{
    return IsRealPrice(price) ? -CheckUpperPrice(-price) : price;
}

int CStockAttr::FindUpperPrice(int price) const
{
    // With a step of 5 above 1000, 1000 becomes 1001 and is rounded up to 1005; 1002 also gives
    // 1005.
    return IsRealPrice(price) ? CheckUpperPrice(price + 1) : price;
}

int CStockAttr::FindLowerPrice(int price) const
{
    if (!IsRealPrice(price))
        return price;
    const int below = CheckLowerPrice(price - 1);
    // Apart from spreads, a positive price does not step to 0 or below: 1 stays 1. Prices that are
    // already 0 or negative still step down.
    return below <= 0 && price > 0 && !IsSpread() ? price : below;
}

double CStockAttr::PriceToDouble(int price) const
{
    return price == NO_VALUE ? NO_DOUBLE : price / std::pow(10.0, GetDecimalPt());
}

int CStockAttr::PriceFromDouble(double price) const
{
    // Rounds before the cast, because 1.15 * 100 is slightly less than 115 in binary and would be
    // cut to 114.
    return price == NO_DOUBLE ? NO_VALUE : ToFieldValue(std::round(price * std::pow(10.0, GetDecimalPt())));
}

int CStockAttr::CalcPriceDiff(int price, int reference)
{
    // Subtracts as double, because the difference of two ints may overflow an int.
    return price == NO_VALUE || reference == NO_VALUE ? NO_VALUE : ToFieldValue(double(price) - reference);
}

int CStockAttr::CalcPriceRatio(int difference, int reference)
{
    if (difference == NO_VALUE || reference == NO_VALUE || reference == 0)
        return NO_VALUE;
    // A difference of 1 on 20000 is 0.5, rounded to 1, which means 0.01%. The absolute reference
    // keeps the sign of the move: from -100 to -50 is +5000.
    return ToFieldValue(std::round(difference * 10000.0 / std::abs(reference)));
}

int CStockAttr::CalcVolumeAverage(int volume, int count)
{
    return volume == NO_VALUE || count <= 0 ? NO_VALUE : ToFieldValue(std::round(volume * 100.0 / count));
}

bool CStockAttr::IsShowStockValueFieldAsVol(int symbolType)
{
    return IsStockIndexType(symbolType);
}

CStaticKey::CStaticKey(cstr id)
    : CStockAttr(NyDGetBaseAttr(id))
{
}

int CStaticKey::GetFieldString(int field, CString& text) const
{
    const double value = GetDoubleFieldValue(field);
    const std::optional<CString> ownText = GetTextField(field);
    text = ownText ? *ownText : FormatField(field, value);
    // A field with both a text and a number, such as the exchange, returns its number. For an
    // unknown symbol both are missing, so the result is NO_VALUE.
    return ownText && value == NO_DOUBLE ? 0 : ToFieldValue(value);
}
