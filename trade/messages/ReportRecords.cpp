/*
 * Decodes a pushed record into a COrder in two stages. ReadKeyedReport and ReadFixedReport bring
 * their formats into the same Fields map, from tag to text, and ReadReport works on that map
 * whatever the format was. It sets the types and common fields, has the connection's
 * CActReportConfig work out the flags, and passes the order to the reader for its kind. The flags
 * decide where a quantity goes, so this sequence matters.
 */
#include "trade/messages/ReportRecords.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/messages/KeyedRecord.h"
#include "services/MsgSymbol.h"
#include "trade/frame/ActReportConfig.h"

namespace {

// The values are the content types sent in the records, so the names must keep their order.
enum RecordKind : int { Overseas = 1, OverseasMarked, Securities, Derivatives, OverseasOrder, Emerging };

// Tags for the fields of a record. KeyedRecord has none for TradeDate and CountsLots, so they get numbers of their own.
using namespace KeyedRecord;
constexpr Tag TradeDate = Tag(2000), CountsLots = Tag(2001);

struct Place {
    Tag tag;
    std::size_t at, length;
    double divisor = 1;  // divides the number in the record, if that is written without a decimal point
};

constexpr double hundredths = 100, millionths = 1e6;
constexpr std::size_t longestFixedRecord = 510;

// Positions of the fields in the record. Where a field is listed twice, the later position counts unless it is empty
// there. Only order numbers are put together from both.
const std::map<int, std::vector<Place>> fixedPlaces = {
    {Overseas,
     {{Code, 16, 2},
      {Account, 30, 8},
      {Date, 38, 8},
      {Time, 46, 6},
      {Quantity1, 52, 11},
      {Price, 63, 13, millionths},
      {PriceType, 76, 1},
      {Side, 77, 1},
      {Symbol, 78, 16},
      {Changed, 100, 11},
      {Filled, 111, 11},
      {Further, 122, 11},
      {SecondPrice, 133, 13, millionths},
      {Currency, 146, 3}}},
    {OverseasMarked,
     {{Code, 16, 2},
      {Account, 30, 8},
      {Date, 38, 8},
      {Time, 46, 6},
      {Quantity1, 52, 11},
      {Price, 63, 14, millionths},
      {PriceType, 77, 1},
      {Side, 78, 1},
      {Symbol, 79, 16},
      {Changed, 101, 11},
      {Filled, 112, 11},
      {Further, 123, 11},
      {SecondPrice, 134, 14, millionths},
      {Currency, 148, 3},
      {TradeDate, 151, 8}}},
    {Securities,
     {{Code, 2, 2},
      {Account, 15, 5},
      {TradeType, 20, 1},
      {OrderType, 21, 1},
      {Symbol, 22, 6},
      {Price, 28, 8, hundredths},
      {PriceType, 36, 1},
      {Side, 37, 1},
      {Quantity1, 38, 8},
      {Quantity2, 46, 8},
      {Date, 54, 8},
      {Time, 62, 6},
      {Reason, 71, 1},
      {OrderNo, 80, 8},
      {Remark, 89, 4},
      {Silence, 93, 1},
      {CountsLots, 112, 1},
      {OrderNo, 113, 12},
      {EmergingType, 125, 1}}},
    {Derivatives,
     {{ProductClass, 2, 1},
      {Code, 3, 2},
      {Account, 19, 5},
      {Side, 24, 1},
      {PriceType, 25, 1},
      {Condition, 26, 1},
      {Offset, 27, 1},
      {Leg1, 28, 10},
      {Leg1Side, 38, 1},
      {Leg1Price, 39, 10, 1e3},
      {Leg2, 49, 10},
      {Leg2Side, 59, 1},
      {Leg2Price, 60, 10, 1e3},
      {Quantity1, 70, 4},
      {Quantity2, 74, 4},
      {Date, 78, 8},
      {Time, 86, 6},
      {Reason, 95, 1},
      {Silence, 112, 1},
      {Leg1Price, 180, 12, 1e4},
      {Leg2Price, 192, 12, 1e4}}},
    {OverseasOrder,
     {{Code, 16, 2},
      {Account, 38, 15},
      {Date, 53, 8},
      {Time, 61, 6},
      {Quantity1, 67, 11},
      {Price, 78, 14, millionths},
      {PriceType, 92, 1},
      {Side, 93, 1},
      {Symbol, 94, 16},
      {Filled, 127, 11},
      {Further, 138, 11},
      {SecondPrice, 149, 14, millionths},
      {Currency, 163, 3},
      {OrderType, 203, 1}}},
    {Emerging,
     {{Code, 2, 2},
      {Account, 15, 5},
      {OrderType, 21, 1},
      {Symbol, 22, 6},
      {Price, 28, 8, hundredths},
      {PriceType, 36, 1},
      {Side, 37, 1},
      {Quantity1, 38, 8},
      {Quantity2, 46, 8},
      {Date, 54, 8},
      {Time, 62, 6},
      {Reason, 71, 1},
      {Remark, 89, 4},
      {EmergingType, 93, 1}}},
};

struct Fields {
    std::map<int, CString> values;

    CString Text(Tag tag) const { return values.contains(tag) ? values.at(tag) : CString(); }
    int Number(Tag tag) const { return ToInt(Text(tag)); }
    double Decimal(Tag tag) const { return ToDouble(Text(tag)); }
    char Letter(Tag tag, char otherwise = ' ') const { return Text(tag).empty() ? otherwise : Text(tag).front(); }
};

// Copies each field to its tag, trimmed and with its divisor applied. An empty value is left out,
// so it can't replace one read earlier: Leg1Price is 23100.5 from 0023100500 at 39, but becomes
// 23100.25 if 000231002500 stands at 180.
Fields ReadPlaces(cstr text, std::span<const Place> places)
{
    Fields fields;
    for (const auto& [tag, at, length, divisor] : places) {
        // substr throws if it starts beyond the end, so a short record needs this test. A field
        // that is cut off by the end is read as far as it goes.
        const CString value = at < text.size() ? Trimmed(text.substr(at, length).c_str()) : CString();
        if (tag == OrderNo)
            fields.values[tag] += value;
        else if (!value.empty())
            fields.values[tag] = divisor == 1 ? value : CString(fmt::format("{}", ToDouble(value) / divisor));
    }
    return fields;
}

int Translate(char letter, std::initializer_list<std::pair<char, int>> codes, int otherwise)
{
    const auto found = std::ranges::find(codes, letter, &std::pair<char, int>::first);
    return found != codes.end() ? found->second : otherwise;
}

// Reads "hhmmss", which may be followed by a point and up to three digits.
bool ReadTime(const Fields& fields, COrder& order)
{
    constexpr std::size_t wholeSeconds = 6, mostDigits = 9;
    CString digits = fields.Text(fields.Text(PreciseTime).empty() ? Time : PreciseTime);
    std::erase_if(digits, [](char letter) { return letter == '.' || letter == ' '; });
    // Padding makes the fraction three digits long: 101112.5 becomes 1011125, then 101112500, and
    // the last three give 500 ms. Without a fraction, or with more than three digits, milliseconds
    // stay as they were.
    if (digits.size() > wholeSeconds && digits.size() <= mostDigits)
        order.milliseconds = ToInt((digits + "00").substr(wholeSeconds, mostDigits - wholeSeconds));
    order.updateTime = COrderUtil::ConvertTime(fields.Number(Date), ToInt(digits.substr(0, wholeSeconds)));
    // CTime() stands for a date or time that doesn't exist, such as one in month 13, and makes
    // ReadReport drop the record.
    return order.updateTime != CTime();
}

// Finds the product for a broker's code, looking under Hong Kong for sub-brokerage. If the
// directory has no id, the code itself is converted; if that yields no product either, the code
// serves as the id.
COrderUtil::Product ReadProduct(cstr tradeCode, int dealType)
{
    const CString id = NyDGetKeloID(dealType == NyT_DEAL::SubBrokerage ? Exchange::HongKong : Exchange::Any, tradeCode);
    const COrderUtil::Product product = COrderUtil::ConvertSymbol(id.empty() ? tradeCode : id, dealType);
    return product.id.empty() ? COrderUtil::Product{tradeCode} : product;
}

void ReadSymbol(cstr tradeCode, COrder& order)
{
    const COrderUtil::Product product = ReadProduct(tradeCode, order.dealType);
    order.prodId = product.id;
    order.prodName = product.name;
}

// Reads the quantities. A change that leaves the quantity as it was is treated as a change of price.
void ReadQuantities(const Fields& fields, int unit, COrder& order)
{
    // The broker's number times `unit` might not fit into an int.
    constexpr std::int64_t most = std::numeric_limits<int>::max();
    // The multiplication is done in 64 bits and the result held between 0 and the largest int:
    // 11111111 lots of 1000 shares become 2147483647 instead of overflowing.
    const auto sharesOf = [&](Tag tag) {
        return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{fields.Number(tag)} * unit, 0, most));
    };
    int& flags = order.report.flags;
    const int quantity = sharesOf(Quantity1);
    if (flags & ReportFlag::QuantityChange) {
        order.vol = quantity;
        // Quantity1 is what remains and Quantity2 what there was: 2 and 5 lots of 1000 leave vol
        // at 2000 and a change of 3000.
        order.report.quantityChange = sharesOf(Quantity2) - quantity;
        if (order.report.quantityChange == 0 && !(flags & ReportFlag::Failed))
            flags = (flags & ~ReportFlag::QuantityChange) | MoreReportFlag::PriceChange;
    } else if (flags & MoreReportFlag::PriceChange) {
        order.vol = quantity;
    } else if (flags & ReportFlag::Cancel) {
        order.cancelVol = quantity;
    } else if (flags & ReportFlag::Fill) {
        order.matchVol = quantity;
    } else if (flags & (ReportFlag::Order | ReportFlag::Failed)) {
        order.vol = quantity;
    }
}

// Returns how many shares one unit of the broker's quantity stands for. Odd lots and emerging
// stocks count single shares if Unit or CountsLots is 0. A fill also does if Unit is 1, whatever
// its trade type, so 3 stays 3. Otherwise the lot size applies, and 5 lots of 1000 become 5000.
int UnitOf(const Fields& fields, const COrder& order)
{
    const bool mayCountShares = order.IsOddLot() || order.tradeType == NyT_TT::Emerging;
    const bool countsShares = (mayCountShares && (fields.Text(Unit) == "0" || fields.Text(CountsLots) == "0"))
                              || ((order.report.flags & ReportFlag::Fill) && fields.Text(Unit) == "1");
    return countsShares ? 1 : COrderUtil::GetVolUnit(order.dealType, NyT_TT::WholeLots, order.prodId);
}

void ReadSecurities(const Fields& fields, COrder& order)
{
    // The symbol goes first because UnitOf needs prodId for the lot size.
    ReadSymbol(fields.Text(Symbol), order);
    order.orderType = COrderUtil::ConvertNyTP_OT_ForActRep(fields.Text(OrderType) == "G" ? NyT_OT::SellFirst
                                                                                         : fields.Number(OrderType));
    ReadQuantities(fields, UnitOf(fields, order), order);
}

void ReadEmerging(const Fields& fields, COrder& order)
{
    using namespace NyT_BS;
    ReadSymbol(fields.Text(Symbol), order);
    // The side comes as a digit here: 1 and 3 buy, 2 and 4 sell, and anything else gives None.
    order.bs = static_cast<char>(Translate(order.bs, {{'1', Buy}, {'3', Buy}, {'2', Sell}, {'4', Sell}}, None));
    order.orderType = COrderUtil::ConvertNyTP_OT_ForActRep(fields.Number(OrderType));
    ReadQuantities(fields, 1, order);
}

void ReadDerivatives(const Fields& fields, COrder& order)
{
    ReadSymbol(fields.Text(Leg1), order);
    // Side is the first choice; a record without it uses the side of its first leg, and without
    // both the order has none.
    order.bs = fields.Letter(Side, fields.Letter(Leg1Side, NyT_BS::None));
    order.price = fields.Decimal(Leg1Price);
    order.priceType =
        Translate(fields.Letter(PriceType), {{'M', NyT_PT::Market}, {'O', NyT_PT::MarketWithRange}}, NyT_PT::Limit);
    order.offset =
        Translate(fields.Letter(Offset),
                  {{'0', NyT_OFFSET::Open}, {'1', NyT_OFFSET::Close}, {'2', NyT_OFFSET::DayTrade}}, order.offset);
    ReadQuantities(fields, 1, order);
    if (!order.HasTwoLegs())
        return;
    order.prodId2 = ReadProduct(fields.Text(Leg2), order.dealType).id;
    order.bs = fields.Letter(Leg1Side, order.bs);
    order.bs2 = fields.Letter(Leg2Side, NyT_BS::None);
    order.price2 = fields.Decimal(Leg2Price);
    // A fill gets one net price. Legs on the same side add up, 12.5 + 10 = 22.5; opposite sides
    // give the second leg less the first, 10 - 12.5 = -2.5. Both prices must have been read by
    // now.
    if (order.report.flags & ReportFlag::Fill)
        order.price = order.bs == order.bs2 ? order.price2 + order.price : order.price2 - order.price;
}

// Completes an order from a foreign record. Quantities are taken as sent, without a lot size, and
// are stored whatever the flags say, unlike in ReadQuantities.
void ReadOverseas(int kind, const Fields& fields, COrder& order)
{
    ReadSymbol(fields.Text(Symbol), order);
    order.orderType = kind == OverseasMarked ? OverseasOrderType::Limit : fields.Number(OrderType);
    order.price2 = fields.Decimal(SecondPrice);
    order.currencyCode = fields.Text(Currency);
    order.tradeDate = fields.Number(fields.Text(TradeDate).empty() ? Date : TradeDate);
    order.vol = fields.Number(Quantity1);
    order.matchVol = fields.Number(Filled);
    order.report.isMarked = kind != Overseas;
    order.report.furtherQuantity = fields.Number(Further);
    order.report.quantityChange = fields.Number(Changed);

    const int flags = order.report.flags, before = fields.Number(Changed), after = fields.Number(Further);
    const bool isPlainFailure =
        (flags & ReportFlag::Failed) && !(flags & (ReportFlag::QuantityChange | ReportFlag::Cancel));
    // The cancelled quantity is what disappeared between Changed and Further: 10 and 4 with 3
    // filled give 6. Nothing is derived if Further exceeds Changed, as with 10 and 12, if it is
    // below the filled quantity, or for a failure that concerns neither a change of quantity nor a
    // cancellation.
    if (before >= after && after >= order.matchVol && before > 0 && !isPlainFailure)
        order.cancelVol = before - after;
}

int TradeTypeOf(int kind, const Fields& fields, const ReportOrigin& origin)
{
    using namespace NyT_TT;
    const bool hasTwoLegs = !fields.Text(Leg2).empty();
    switch (kind) {
    case RecordKind::Securities:
        // The kind of account outranks the trade type in the record: a securities record that
        // arrives for a sub-brokerage account is a foreign order.
        if (origin.accountKind == AccountKind::SubBrokerage)
            return SubBrokerage;
        return Translate(fields.Letter(Tag::TradeType),
                         {{'2', OddAfterHours}, {'3', FixedPrice}, {'4', NyT_TT::Emerging}, {'7', OddInSession}},
                         WholeLots);
    case RecordKind::Derivatives:
        if (fields.Letter(ProductClass) == 'O')
            return hasTwoLegs ? OptionCombination : Options;
        return hasTwoLegs ? FuturesSpread : Futures;
    case RecordKind::Emerging: return NyT_TT::Emerging;
    default: return SubBrokerage;
    }
}

// Completes a foreign order that the broker has reported in the format of domestic ones. Such a report contains only
// one quantity; it becomes `vol`, which is shown.
void MarkAsOverseas(COrder& order)
{
    order.report.isMarked = true;
    // ReadQuantities has put the one quantity into vol, matchVol or cancelVol, depending on the
    // flags, and the largest of them picks it out. furtherQuantity is set first, so it keeps the
    // vol from before.
    order.report.furtherQuantity = order.vol;
    order.vol = std::max({order.vol, order.matchVol, order.cancelVol});
}

std::optional<COrder> ReadReport(int kind, const Fields& fields, const ReportOrigin& origin)
{
    const CActReportConfig* config = GetActReportConfig(origin.tsid);
    const bool isHome = kind == Securities || kind == Derivatives;
    COrder order{.serviceId = origin.tsid, .accountId = origin.accountId, .accountText = origin.accountText};
    // fixedPlaces serves as the list of known kinds for keyed records as well. The marks for
    // silence are heeded only in domestic securities and derivatives records.
    if (!config || !fixedPlaces.contains(kind) || !ReadTime(fields, order)
        || (isHome && (fields.Text(Silence) == "1" || fields.Text(Silence) == "3")))
        return std::nullopt;

    order.tradeType = TradeTypeOf(kind, fields, origin);
    order.dealType = COrderUtil::Convert(order.tradeType);
    order.bs = fields.Letter(Side, NyT_BS::None);
    order.cond = fields.Letter(Condition, order.cond);
    order.priceType = fields.Number(PriceType);
    order.price = fields.Decimal(Price);
    order.orderNo = fields.Text(OrderNo);
    order.emergingType = fields.Number(EmergingType);
    order.report = {.code = fields.Number(Code),
                    .account = fields.Text(Account),
                    .texts = {fields.Text(Remark), fields.Text(OrderNo), fields.Text(Reason)}};
    const bool isAbroadAsHome = kind == Securities && order.dealType == NyT_DEAL::SubBrokerage;
    // This sets the flags, so it must run before the readers, which choose their quantities by
    // them. A securities record is looked up as ReportKind::Securities even for a foreign order.
    config->ApplyReportInfo(kind == Securities ? ReportKind::Securities : GetReportKind(order.dealType), order);

    switch (kind) {
    case Securities: ReadSecurities(fields, order); break;
    case Derivatives: ReadDerivatives(fields, order); break;
    case Emerging: ReadEmerging(fields, order); break;
    // Only the three overseas kinds can get here, since unknown ones were refused above.
    default: ReadOverseas(kind, fields, order);
    }
    if (isAbroadAsHome)
        MarkAsOverseas(order);
    config->ResolveExchange(order, order.dealType == NyT_DEAL::SubBrokerage);
    config->ResolveCurrencyName(order);
    return order;
}

}  // namespace

std::optional<COrder> ReadKeyedReport(cstr text, const ReportOrigin& origin)
{
    PushRecord record = PushRecord::Read(text);
    const int kind = ToInt(record.head[PushRecord::ContentType]);
    // Only a head of kind 2 is a report. OverseasOrder is read at fixed positions only, so a keyed
    // record of that kind is refused.
    if (record.head[PushRecord::Kind] != "2" || record.body.empty() || kind == OverseasOrder)
        return std::nullopt;
    return ReadReport(kind, {std::move(record.body)}, origin);
}

std::optional<COrder> ReadFixedReport(cstr text, const ReportOrigin& origin)
{
    const int kind = ToInt(text.substr(0, 2));
    // A record may be up to 510 characters long. There is no lower limit here, because ReadPlaces
    // leaves out fields beyond the end.
    if (text.size() > longestFixedRecord || !fixedPlaces.contains(kind))
        return std::nullopt;
    return ReadReport(kind, ReadPlaces(text, fixedPlaces.at(kind)), origin);
}

bool HasFailed(const COrder& report)
{
    return (report.report.flags & ReportFlag::Failed) != 0;
}

int GetReportKind(int dealType)
{
    switch (dealType) {
    case NyT_DEAL::Securities: return ReportKind::Securities;
    case NyT_DEAL::SubBrokerage: return ReportKind::Currency;
    case NyT_DEAL::Emerging: return ReportKind::Emerging;
    default: return ReportKind::Derivatives;
    }
}
