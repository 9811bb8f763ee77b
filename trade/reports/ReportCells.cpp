/*
 * Turns one field of an order or a fill into the text of a table cell and into the key by which
 * its column sorts. The table named fields drives this: GetCellText and GetSortKey find a field's
 * row through KindOf and call the functions stored there, many of which branch on the cell's
 * market. An order with two legs can take two rows, and cell.leg selects the product, side or
 * price that belongs to the row. Nothing is stored between calls; product decimals, broker names
 * and source texts are looked up each time.
 */
#include "trade/reports/ReportCells.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "trade/frame/ActReportConfig.h"

namespace {

constexpr UINT IDS_LAPSED = 21143;            // 委託失效
constexpr UINT IDS_CANCELLED = 21144;         // 已刪單
constexpr UINT IDS_ACCEPTED = 25704;          // 委託成功
constexpr UINT IDS_BUY = 37201;               // 買
constexpr UINT IDS_SELL = 37202;              // 賣
constexpr UINT IDS_FILLED_WHOLLY = 37256;     // 完全成交
constexpr UINT IDS_FILLED_PARTLY = 37257;     // 部分成交
constexpr UINT IDS_NO_VALUE = 39128;          // --
constexpr UINT IDS_REFUSED = 41412;           // 委託失敗
constexpr UINT IDS_LONG_LIVED = 51035;        // 長
constexpr UINT IDS_HOME_CURRENCY = 62975;     // 台幣
constexpr UINT IDS_FOREIGN_CURRENCY = 62976;  // 外幣

constexpr int finestDecimals = 4, averageDecimals = 2, secondLegDecimals = 3;

using enum ReportField;
using enum ReportMarket;
using Words = CTradeFormatUtil;

// Returns a quantity of the order, in shares or contracts.
int QuantityOf(ReportField field, const COrder& order)
{
    // An odd-lot order can be raised, which the broker reports as a negative cancellation.
    const int raisedBy = order.tradeType == NyT_TT::OddAfterHours ? std::max(-order.cancelVol, 0) : 0;
    // Take an odd-lot order with vol 100 and cancelVol -50. raisedBy is 50, so Ordered gives 150
    // and Cancelled gives 0. Open needs no correction, because subtracting the negative
    // cancellation already adds the 50.
    switch (field) {
    case Ordered: return order.vol + raisedBy;
    case Cancelled: return order.cancelVol + raisedBy;
    case Open: return order.vol - order.cancelVol - order.matchVol;
    // Serves both Filled and FillQuantity, because a fill keeps its quantity in matchVol too.
    default: return order.matchVol;
    }
}

// Returns a quantity as text. In foreign markets the text contains the unit, because they count either shares or lots.
CString QuantityText(ReportField field, const ReportCell& cell)
{
    const int quantity = QuantityOf(field, cell.order);
    // Zero takes the plain path below and so has no unit.
    if (cell.market == Overseas && quantity != 0)
        return field == FillQuantity ? Words::FormatShares(quantity) : Words::FormatQuantity(cell.order, quantity);
    return cell.market == FutOpt ? CString(std::to_string(quantity)) : ConvertNumber(std::to_string(quantity));
}

CString PriceText(double price, const ReportCell& cell, int leastDecimals = 0)
{
    // Stock prices don't depend on the product's attributes: 52.5 is written as 52.5000 and then
    // trimmed.
    if (cell.market == Stock)
        return TrimNumberString(fmt::format("{:.{}f}", price, finestDecimals));
    const SharedAttr attr = NyDGetBaseAttr(cell.order.prodId);
    // A product without known attributes gets four decimals. leastDecimals can only add to the
    // number: a product with 0 decimals shows an average with 2, because an average can lie
    // between two whole prices.
    const int decimals = std::max<int>(attr ? attr->decimals : finestDecimals, leastDecimals);
    const CString text = fmt::format("{:.{}f}", price, decimals);
    return cell.trimsPrices ? TrimNumberString(text) : text;
}

// True if the order has a price of its own. With two legs that is the difference of their prices, which may be 0.
bool HasOwnPrice(const COrder& order)
{
    // In an order with one leg, a price of 0 means that it has none, as with a market order.
    return order.price != 0 || (order.HasTwoLegs() && order.priceType == NyT_PT::Limit);
}

CString OrderPriceText(const ReportCell& cell)
{
    if (HasOwnPrice(cell.order))
        return PriceText(cell.order.price, cell);
    // Words such as those for a market order take the place of a missing price, except overseas,
    // where a placeholder is shown.
    return cell.market == Overseas ? LoadString(IDS_NO_VALUE) : Words::FormatPrice(cell.order);
}

CString AverageText(const ReportCell& cell)
{
    const COrder& order = cell.order;
    // With two legs the average is a difference and may be zero or negative, so the filled
    // quantity tells whether there is one. With one leg a positive price is proof enough.
    const bool hasAverage = order.HasTwoLegs() ? order.matchVol > 0 : order.matchPrice > 0;
    return hasAverage ? PriceText(order.matchPrice, cell, averageDecimals) : LoadString(IDS_NO_VALUE);
}

double FillPriceOf(const COrder& fill)
{
    // A fill with two legs has the first leg's price in price and the second's in price2, so
    // matchPrice serves only fills with one leg.
    return fill.HasTwoLegs() ? fill.price : fill.matchPrice;
}

ReportSortKey FillPriceKey(const ReportCell& cell)
{
    return FillPriceOf(cell.order);
}

CString FillPriceText(const ReportCell& cell)
{
    // The second leg's price has a fixed number of decimals and ignores both the product's
    // decimals and trimsPrices.
    if (cell.leg == RowLeg::Second)
        return fmt::format("{:.{}f}", cell.order.price2, secondLegDecimals);
    const double price = FillPriceOf(cell.order);
    if (cell.market == Overseas && price == 0)
        return LoadString(IDS_NO_VALUE);
    // A row without a match id stands for several fills added up. Its price is an average and
    // needs at least two decimals.
    const bool isAverage = cell.order.matchId.empty();
    const CString text = PriceText(price, cell, isAverage ? averageDecimals : 0);
    return cell.market == Stock ? ConvertNumber(text) : text;
}

CString KindText(const ReportCell& cell)
{
    constexpr int words = Words::Side | Words::CreditOrOffset | Words::Condition;
    const COrder& order = cell.order;
    if (cell.market == Stock)
        return Words::FormatStockTypeString(order, words);
    // The side comes from the leg of this row, so the two rows of a spread can show opposite
    // sides.
    if (cell.market == FutOpt)
        return Words::FormatFutOptTypeString(order, GetShownSide(cell), words);
    const CString side =
        order.bs == NyT_BS::None ? CString() : LoadString(order.bs == NyT_BS::Buy ? IDS_BUY : IDS_SELL);
    return order.priceType == NyT_PT::LongLivedLimit ? CString(side + "(" + LoadString(IDS_LONG_LIVED) + ")") : side;
}

CString ProductText(const ReportCell& cell)
{
    const COrder& order = cell.order;
    return cell.leg == RowLeg::First ? COrderUtil::FormatSymbolString(order.prodId, order.prodName)
                                     : COrderUtil::FormatSymbolString(order.prodId2, order.prodName2);
}

CString OrderNoText(const ReportCell& cell)
{
    if (!cell.order.orderNo.empty())
        return cell.order.orderNo;
    // Until there is an order number, oid stands in for it, so the row can still be told apart.
    // Overseas orders show the placeholder instead.
    return cell.market == Overseas ? LoadString(IDS_NO_VALUE) : cell.order.oid;
}

CString TimeText(CTime time, cstr pattern = "%H:%M:%S")
{
    // A default CTime is zero and means that no time is known. Without the test the cell would
    // show a time of day from 1970.
    return time > CTime() ? time.Format(pattern) : CString();
}

// Names the state itself when the broker gives no text. Without it a refused order would look like an open one, and
// there would be nothing to click on for the reason.
CString StatusText(const ReportCell& cell)
{
    // The order of the tests matters, because the first match wins: the broker's text, then
    // failure, then fills, then cancellation. A cancelled order that has fills is thus named by
    // its fills.
    const COrder& order = cell.order;
    if (!order.stateText.empty())
        return order.stateText;
    if (order.stateClass == StateClass::Failed)
        return LoadString(IDS_REFUSED);
    // With curVol 10, a matchVol of 4 reads as partly filled and one of 10 as wholly filled.
    if (order.matchVol > 0)
        return LoadString(order.matchVol < order.curVol ? IDS_FILLED_PARTLY : IDS_FILLED_WHOLLY);
    // The broker gives a reason for a cancel that the customer has not asked for.
    if (order.state == OrderState::Cancelled && order.codeText.empty())
        return LoadString(IDS_CANCELLED);
    // A cancelled order with a code text also gets here. It counts as lapsed if nothing is left of
    // its quantity or its state belongs to the Done stage.
    const bool isOver = order.curVol == 0 || StageOf(order.state) == OrderStage::Done;
    return LoadString(isOver ? IDS_LAPSED : IDS_ACCEPTED);
}

CString CreateTimeText(const ReportCell& cell)
{
    const CString text = TimeText(cell.order.createTime);
    // The milliseconds are padded to three digits, so 7 ms after 09:00:01 reads 09:00:01.007 and
    // not 09:00:01.7. An empty time stays empty instead of becoming a lone fraction.
    return cell.market == Stock && !text.empty() ? CString(fmt::format("{}.{:03}", text, cell.order.milliseconds))
                                                 : text;
}

CString SourceText(const ReportCell& cell)
{
    const IActReportConfig* config = GetActReportConfig(cell.order.serviceId);
    // Overseas orders use the source texts of the securities reports.
    const int kind = cell.market == FutOpt ? ReportKind::Derivatives : ReportKind::Securities;
    // A missing configuration and an unknown code both lead to an empty text, and the raw source
    // code is then shown.
    const CString text = config ? config->GetSourceText(kind, cell.order.sourceCode).value_or("") : CString();
    return text.empty() ? cell.order.sourceCode : text;
}

CString CurrencyText(const ReportCell& cell)
{
    return cell.order.currencyName.empty() ? cell.order.currencyCode : cell.order.currencyName;
}

CString MarketMakerText(const ReportCell& cell)
{
    // Emerging-stock deals alone name a broker as market maker; the cell is empty for all others.
    return cell.order.dealType == NyT_DEAL::Emerging ? DealMgr()->GetBrokerName(cell.order.brokerId) : CString();
}

CString AmountText(const ReportCell& cell)
{
    return ConvertNumber(fmt::format("{:.{}f}", cell.order.amount, cell.market == Overseas ? 2 : 0));
}

CString SettlementText(const ReportCell& cell)
{
    const COrder& order = cell.order;
    if (order.payType == NyT_PAY::HomeMoney)
        return LoadString(IDS_HOME_CURRENCY);
    // Any other kind of payment leaves the cell empty.
    return order.payType == NyT_PAY::ForeignMoney ? LoadString(IDS_FOREIGN_CURRENCY) : CString();
}

// Returns the key for sorting by price. Among futures and options, market orders are above all prices, and those with a
// price range are below them.
ReportSortKey PriceKey(const ReportCell& cell)
{
    const COrder& order = cell.order;
    if (HasOwnPrice(order) || cell.market == Overseas)
        return order.price;
    // A stock order without a price sorts by the words shown in its cell, so orders with the same
    // words stay together.
    if (cell.market == Stock)
        return Words::FormatPrice(order);
    return order.priceType == NyT_PT::Market ? std::numeric_limits<double>::max() : std::numeric_limits<double>::min();
}

// Joins several codes into one text, so orders are grouped by the first code and then by the later
// ones. Overseas the price type leads, elsewhere the side does.
ReportSortKey KindKey(const ReportCell& cell)
{
    const COrder& order = cell.order;
    if (cell.market == Overseas)
        return CString(fmt::format("{}_{}", order.priceType, order.bs));
    if (cell.market == Stock)
        return CString(fmt::format("{}_{}_{}", order.bs, order.orderType, order.tradeType));
    // Uses the net side of the whole order and not that of the leg, so both rows of a spread get
    // the same key.
    return CString(fmt::format("{}_{}_{}_{}", order.GetNetSide(), order.cond, order.offset, order.tradeType));
}

ReportSortKey ProductKey(const ReportCell& cell)
{
    // Futures and options sort by the name shown, the other markets by product code.
    return cell.market == FutOpt ? ProductText(cell) : cell.order.prodId;
}

ReportSortKey CreateTimeKey(const ReportCell& cell)
{
    // Adds the fraction of the second, so orders from the same second keep their sequence: second
    // 1000 with 250 ms gives 1000.25.
    return static_cast<double>(cell.order.createTime.GetTime()) + cell.order.milliseconds / 1000.0;
}

// Makes a text function for a string member of COrder, so a plain column needs no function of its
// own in the table.
template <auto member>
CString Text(const ReportCell& cell)
{
    return cell.order.*member;
}

// Converts each member to double, so that whole numbers and fractions give the same type of key.
template <auto member>
ReportSortKey Number(const ReportCell& cell)
{
    return static_cast<double>(cell.order.*member);
}

template <ReportField field>
CString Quantity(const ReportCell& cell)
{
    return QuantityText(field, cell);
}

// Sorts by the bare number, because the text may contain a unit or separators.
template <ReportField field>
ReportSortKey QuantityKey(const ReportCell& cell)
{
    return static_cast<double>(QuantityOf(field, cell.order));
}

enum class Content { Controls, Words, Figure };
enum class Legs { First, Both };  // whether a value is shown in the first leg's row only, or in those of both legs

// Describes a field: its type, its text, how it is sorted, and in which leg's row it is shown.
struct FieldKind {
    using TextOf = CString (*)(const ReportCell&);
    using KeyOf = ReportSortKey (*)(const ReportCell&);

    // For columns that hold controls and no data: the defaults below give them an empty text and
    // no sort key.
    constexpr explicit FieldKind(ReportField of)
        : field(of)
    {
    }
    constexpr FieldKind(ReportField of, Content shown, TextOf textOf, KeyOf keyOf, Legs toldOf = Legs::First)
        : field(of)
        , content(shown)
        , text(textOf)
        , sortKey(keyOf)
        , legs(toldOf)
    {
    }

    ReportField field;
    Content content = Content::Controls;
    // An empty text and not a null pointer, because GetCellText and GetSortKey call this function
    // without a check.
    TextOf text = [](const ReportCell&) { return CString(); };
    KeyOf sortKey = nullptr;
    Legs legs = Legs::First;
};

// no sort key: the column is sorted by its texts, so "10" comes before "9"
constexpr FieldKind::KeyOf asText = nullptr;

// clang-format off
constexpr FieldKind fields[] = {
    FieldKind(Tick),
    FieldKind(Buttons),
    FieldKind(Detail),
    {OrderNo,      Content::Words,  OrderNoText, asText},
    {Session,      Content::Words,  [](const ReportCell& cell) { return Words::FormatTTString(cell.order.tradeType); },
                                    Number<&COrder::tradeType>},
    {Product,      Content::Words,  ProductText, ProductKey, Legs::Both},
    {Kind,         Content::Words,  KindText, KindKey, Legs::Both},
    {Condition,    Content::Words,  [](const ReportCell& cell) { return Words::GetCondString(cell.order.cond); },
                                    Number<&COrder::cond>},
    {Offset,       Content::Words,  [](const ReportCell& cell) { return Words::GetOffserString(cell.order.offset); },
                                    Number<&COrder::offset>},
    {Price,        Content::Figure, OrderPriceText, PriceKey},
    {Average,      Content::Figure, AverageText, Number<&COrder::matchPrice>},
    {Ordered,      Content::Figure, Quantity<Ordered>, QuantityKey<Ordered>},
    {Open,         Content::Figure, Quantity<Open>, QuantityKey<Open>},
    {Filled,       Content::Figure, Quantity<Filled>, QuantityKey<Filled>},
    {Cancelled,    Content::Figure, Quantity<Cancelled>, QuantityKey<Cancelled>},
    {Status,       Content::Words,  StatusText, asText},
    {Time,         Content::Words,  CreateTimeText, CreateTimeKey},
    {ChangeTime,   Content::Words,  [](const ReportCell& cell) { return TimeText(cell.order.updateTime); },
                                    [](const ReportCell& cell) -> ReportSortKey {
                                        return static_cast<double>(cell.order.updateTime.GetTime());
                                    }},
    {TradeDate,    Content::Words,  [](const ReportCell& cell) {
                                        return TimeText(COrderUtil::ConvertTime(cell.order.tradeDate, 0), "%Y/%m/%d");
                                    }, Number<&COrder::tradeDate>},
    {Source,       Content::Words,  SourceText, asText},
    {MarketMaker,  Content::Words,  MarketMakerText, asText},
    {ExchangeName, Content::Words,  Text<&COrder::exchangeName>, asText},
    {Currency,     Content::Words,  CurrencyText, asText, Legs::Both},
    {Settlement,   Content::Words,  SettlementText, asText},
    {LongLived,    Content::Words,  [](const ReportCell& cell) { return CString(std::to_string(cell.order.priceType)); },
                                    Number<&COrder::priceType>},
    {FillPrice,    Content::Figure, FillPriceText, FillPriceKey, Legs::Both},
    {FillQuantity, Content::Figure, Quantity<FillQuantity>, QuantityKey<FillQuantity>, Legs::Both},
    {Amount,       Content::Figure, AmountText, Number<&COrder::amount>},
    {Fee,          Content::Figure, [](const ReportCell& cell) { return CString(fmt::format("{:.2f}", cell.order.fee)); },
                                    Number<&COrder::fee>},
    {Tax,          Content::Figure, [](const ReportCell& cell) { return CString(fmt::format("{:.0f}", cell.order.tax)); },
                                    Number<&COrder::tax>},
};
// clang-format on

static_assert(std::size(fields) == static_cast<std::size_t>(ReportField::Count)
                  && std::ranges::adjacent_find(fields, std::ranges::greater_equal(), &FieldKind::field)
                         == std::end(fields),
              "each field has a row, in the order of ReportField");
// Stops the build if a new figure is added without a sort key, which would otherwise show up only
// as a wrongly sorted column.
static_assert(std::ranges::none_of(fields,
                                   [](const FieldKind& kind) {
                                       return kind.content == Content::Figure && kind.sortKey == asText;
                                   }),
              "figures sort as numbers");

// Uses the field's value as an index. The assertion above makes this work: Count rows in strictly
// rising order leave no gap and no duplicate. Count itself is not a valid argument.
constexpr const FieldKind& KindOf(ReportField field)
{
    return fields[static_cast<std::size_t>(field)];
}

}  // namespace

CString GetCellText(ReportField field, const ReportCell& cell)
{
    const FieldKind& kind = KindOf(field);
    // The second leg's row stays blank for values of the whole order, so that its quantity or
    // price does not seem to occur twice.
    return cell.leg == RowLeg::First || kind.legs == Legs::Both ? kind.text(cell) : CString();
}

char GetShownSide(const ReportCell& cell)
{
    // GetLegSides returns the sides of both legs as a pair, and the row's leg picks one of them.
    const auto [first, second] = cell.order.GetLegSides();
    return cell.leg == RowLeg::First ? first : second;
}

bool HoldsData(ReportField field)
{
    // False for Tick, Buttons and Detail, whose rows use the short constructor.
    return KindOf(field).content != Content::Controls;
}

bool IsFigure(ReportField field)
{
    return KindOf(field).content == Content::Figure;
}

// Unlike GetCellText, this ignores whether the field is shown in the leg's row. A second row with
// a blank cell thus still sorts by its order's value, as the first row does.
ReportSortKey GetSortKey(ReportField field, const ReportCell& cell)
{
    const FieldKind& kind = KindOf(field);
    return kind.sortKey != asText ? kind.sortKey(cell) : kind.text(cell);
}
