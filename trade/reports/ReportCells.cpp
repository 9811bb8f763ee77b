#include "trade/reports/ReportCells.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "trade/frame/ActReportConfig.h"

namespace {

constexpr UINT IDS_BUY = 37201;               // 買
constexpr UINT IDS_SELL = 37202;              // 賣
constexpr UINT IDS_NO_VALUE = 39128;          // --
constexpr UINT IDS_LONG_LIVED = 51035;        // 長
constexpr UINT IDS_HOME_CURRENCY = 62975;     // 台幣
constexpr UINT IDS_FOREIGN_CURRENCY = 62976;  // 外幣

constexpr int finestDecimals = 4, averageDecimals = 2, secondLegDecimals = 3;
constexpr int paidInForeignCurrency = 0, paidInHomeCurrency = 1;

using enum ReportField;
using enum ReportMarket;
using Words = CTradeFormatUtil;

// In shares or contracts.
int QuantityOf(ReportField field, const COrder& order)
{
    // An odd-lot order can be raised, which the broker reports as a negative cancellation.
    const int raisedBy = order.tradeType == NyT_TT::OddAfterHours ? std::max(-order.cancelVol, 0) : 0;
    switch (field) {
    case Ordered: return order.vol + raisedBy;
    case Cancelled: return order.cancelVol + raisedBy;
    case Open: return order.vol - order.cancelVol - order.matchVol;
    default: return order.matchVol;
    }
}

CString QuantityText(ReportField field, const ReportCell& cell)
{
    const int unit = cell.market == Overseas && field != FillQuantity ? cell.order.GetVolUnit() : 1;
    const CString number = std::to_string(QuantityOf(field, cell.order) / unit);
    return cell.market == FutOpt ? number : ConvertNumber(number);
}

CString PriceText(double price, const ReportCell& cell, int leastDecimals = 0)
{
    if (cell.market == Stock)
        return TrimNumberString(fmt::format("{:.{}f}", price, finestDecimals));
    const SharedAttr attr = NyDGetBaseAttr(cell.order.prodId);
    const int decimals = std::max<int>(attr ? attr->decimals : finestDecimals, leastDecimals);
    const CString text = fmt::format("{:.{}f}", price, decimals);
    return cell.trimsPrices ? TrimNumberString(text) : text;
}

// The difference of two legs may well be 0.
bool HasOwnPrice(const COrder& order)
{
    return order.price != 0 || (order.HasTwoLegs() && order.priceType == NyT_PT::Limit);
}

CString OrderPriceText(const ReportCell& cell)
{
    if (HasOwnPrice(cell.order))
        return PriceText(cell.order.price, cell);
    return cell.market == Overseas ? LoadString(IDS_NO_VALUE) : Words::FormatPrice(cell.order);
}

CString AverageText(const ReportCell& cell)
{
    const COrder& order = cell.order;
    const bool hasAverage = order.HasTwoLegs() ? order.matchVol > 0 : order.matchPrice > 0;
    return hasAverage ? PriceText(order.matchPrice, cell, averageDecimals) : LoadString(IDS_NO_VALUE);
}

double FillPriceOf(const COrder& fill)
{
    return fill.HasTwoLegs() ? fill.price : fill.matchPrice;
}

CString FillPriceText(const ReportCell& cell)
{
    if (cell.leg == RowLeg::Second)
        return fmt::format("{:.{}f}", cell.order.price2, secondLegDecimals);
    const double price = FillPriceOf(cell.order);
    if (cell.market == Overseas && price == 0)
        return LoadString(IDS_NO_VALUE);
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
    return cell.market == Overseas ? LoadString(IDS_NO_VALUE) : cell.order.oid;
}

CString TimeText(CTime time, cstr pattern = "%H:%M:%S")
{
    return time > CTime() ? time.Format(pattern) : CString();
}

CString CreateTimeText(const ReportCell& cell)
{
    const CString text = TimeText(cell.order.createTime);
    return cell.market == Stock && !text.empty() ? CString(fmt::format("{}.{:03}", text, cell.order.milliseconds))
                                                 : text;
}

CString SourceText(const ReportCell& cell)
{
    const IActReportConfig* config = GetActReportConfig(cell.order.serviceId);
    const int kind = cell.market == FutOpt ? ReportKind::Derivatives : ReportKind::Securities;
    const CString text = config ? config->GetSourceText(kind, cell.order.sourceCode).value_or("") : CString();
    return text.empty() ? cell.order.sourceCode : text;
}

CString SettlementText(const COrder& order)
{
    if (order.payType == paidInHomeCurrency)
        return LoadString(IDS_HOME_CURRENCY);
    return order.payType == paidInForeignCurrency ? LoadString(IDS_FOREIGN_CURRENCY) : CString();
}

bool IsToldOfBothLegs(ReportField field)
{
    return field == Product || field == Kind || field == FillPrice || field == FillQuantity || field == Currency;
}

// A market order stands above all prices, one within a range below them.
ReportSortKey PriceKey(const COrder& order, ReportMarket market)
{
    if (HasOwnPrice(order) || market == Overseas)
        return order.price;
    if (market == Stock)
        return Words::FormatPrice(order);
    return order.priceType == NyT_PT::Market ? std::numeric_limits<double>::max() : std::numeric_limits<double>::min();
}

CString KindKey(const COrder& order, ReportMarket market)
{
    if (market == Overseas)
        return fmt::format("{}_{}", order.priceType, order.bs);
    if (market == Stock)
        return fmt::format("{}_{}_{}", order.bs, order.orderType, order.tradeType);
    return fmt::format("{}_{}_{}_{}", order.GetNetSide(), order.cond, order.offset, order.tradeType);
}

}  // namespace

CString GetCellText(ReportField field, const ReportCell& cell)
{
    if (cell.leg == RowLeg::Second && !IsToldOfBothLegs(field))
        return {};
    const COrder& order = cell.order;
    switch (field) {
    case Tick:
    case Buttons:
    case Detail: break;
    case OrderNo: return OrderNoText(cell);
    case Session: return Words::FormatTTString(order.tradeType);
    case Product: return ProductText(cell);
    case Kind: return KindText(cell);
    case Condition: return Words::GetCondString(order.cond);
    case Offset: return Words::GetOffserString(order.offset);
    case Price: return OrderPriceText(cell);
    case Average: return AverageText(cell);
    case Ordered:
    case Open:
    case Filled:
    case Cancelled:
    case FillQuantity: return QuantityText(field, cell);
    case Status: return order.stateText;
    case Time: return CreateTimeText(cell);
    case ChangeTime: return TimeText(order.updateTime);
    case TradeDate: return TimeText(COrderUtil::ConvertTime(order.tradeDate, 0), "%Y/%m/%d");
    case Source: return SourceText(cell);
    case MarketMaker:
        return order.dealType == NyT_DEAL::Emerging ? DealMgr()->GetBrokerName(order.brokerId) : CString();
    case ExchangeName: return order.exchangeName;
    case Currency: return order.currencyName.empty() ? order.currencyCode : order.currencyName;
    case Settlement: return SettlementText(order);
    case LongLived: return std::to_string(order.priceType);
    case FillPrice: return FillPriceText(cell);
    case Amount: return ConvertNumber(fmt::format("{:.{}f}", order.amount, cell.market == Overseas ? 2 : 0));
    case Fee: return fmt::format("{:.2f}", order.fee);
    case Tax: return fmt::format("{:.0f}", order.tax);
    }
    return {};
}

char GetShownSide(const ReportCell& cell)
{
    const auto [first, second] = cell.order.GetLegSides();
    return cell.leg == RowLeg::First ? first : second;
}

bool IsFigure(ReportField field)
{
    constexpr ReportField figures[] = {Price,     Average,      Ordered, Open, Filled, Cancelled,
                                       FillPrice, FillQuantity, Amount,  Fee,  Tax};
    return std::ranges::count(figures, field) > 0;
}

ReportSortKey GetSortKey(ReportField field, const COrder& order, ReportMarket market)
{
    const auto number = [](auto value) { return static_cast<double>(value); };
    switch (field) {
    case Session: return number(order.tradeType);
    case Product: return market == FutOpt ? GetCellText(field, {order, market}) : order.prodId;
    case Kind: return KindKey(order, market);
    case Condition: return number(order.cond);
    case Offset: return number(order.offset);
    case Price: return PriceKey(order, market);
    case Average: return order.matchPrice;
    case Ordered:
    case Open:
    case Filled:
    case Cancelled:
    case FillQuantity: return number(QuantityOf(field, order));
    case Time: return number(order.createTime.GetTime()) + order.milliseconds / 1000.0;
    case ChangeTime: return number(order.updateTime.GetTime());
    case TradeDate: return number(order.tradeDate);
    case LongLived: return number(order.priceType);
    case FillPrice: return FillPriceOf(order);
    case Amount: return order.amount;
    case Fee: return order.fee;
    case Tax: return order.tax;
    default: return GetCellText(field, {order, market});
    }
}
