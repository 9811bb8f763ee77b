#include "modules/trade/plugin/PluginRecords.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/BrokerLink.h"
#include "modules/trade/plugin/PluginRows.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ACCEPTED = 25704;  // 委託成功

int TradeTypeOf(cstr pageNumber, std::span<const std::pair<int, int>> numbers)
{
    const auto found = std::ranges::find(numbers, ToInt(pageNumber), &std::pair<int, int>::second);
    return found != numbers.end() ? found->first : NyT_TT::None;
}

// SideOf converts the plug-in's code for the side of an order. All odd codes mean buying, all even ones selling.
int SideOf(cstr sideCode)
{
    const int code = ToInt(sideCode);
    if (code == 0)
        return NyTP_Side::None;
    return code % 2 == 1 ? NyTP_Side::Buy : NyTP_Side::Sell;
}

NyTP_QUERYORDER_RECORD CommonPartOf(const Ts::CResultAnyOrder& order)
{
    const auto condition = static_cast<std::size_t>(ToInt(order.TimeInForce));
    NyTP_QUERYORDER_RECORD record{{
        .side = SideOf(order.SideCode),
        .priceType = ToInt(order.PriceType),
        .price = ToDouble(order.Price),
        .cond = conditionsByCode[condition < conditionsByCode.size() ? condition : 0],
        .tradeDate = ToInt(order.TDate),
        .isPreOrder = order.PreOrderFlag == "1",
        .orderNo = FromBig5(order.OrderNo),
        .oid = FromBig5(order.OID),
        .cid = FromBig5(order.CID),
    }};
    record.accountId = FromBig5(order.AccountId);
    record.source = FromBig5(order.Source);
    record.qtyOrdered = ToInt(order.Qoriginal);
    record.qtyCancelled = ToInt(order.CancelQty);
    record.qtyMatched = ToInt(order.Qmatched);
    record.averagePrice = ToDouble(order.AvgPrice);
    record.amount = ToDouble(order.Amt);
    record.state = ToInt(order.State);
    record.stateText = MessageOf(order.StateMsg);
    record.code = ToInt(order.Code);
    record.codeText = MessageOf(order.CodeMsg);
    record.actionFlags = ToInt(order.ActionFlags) | (order.StateClass == "1" ? ActionFlag::Failed : 0);
    record.createDate = order.GetDate();
    record.createTime = order.GetTime();
    record.updateDate = order.GetUpdateDate();
    record.updateTime = order.GetUpdateTime();
    return record;
}

ListedFill PartOfAnyFill(const auto& fill)
{
    return {{.tradeDate = ToInt(fill.TDate), .orderNo = FromBig5(fill.OrderNo), .oid = FromBig5(fill.OID)},
            {.action = DetailAction::Fill,
             .date = fill.GetDate(),
             .time = fill.GetTime(),
             .fee = ToDouble(fill.Fee),
             .matchId = FromBig5(fill.OMID)}};
}

// Adds a step to the order's history. The broker's pages tell the quantity left after the step; the trade proxy needs
// the quantity of the step itself.
NyTP_ORDER_DETAIL& AddDetail(NyTP_QUERYORDER_RECORD& record, const Ts::CResultOrderStep& given)
{
    NyTP_ORDER_DETAIL detail{ToInt(given.Action),   ToInt(given.CreateDate), ToInt(given.CreateTime), 0,
                             ToInt(given.Qcurrent), ToDouble(given.Price)};
    if (detail.action == DetailAction::Fill) {
        detail.quantity = ToInt(given.QtyMatch);
        detail.legPrices[0] = detail.price;
        detail.fee = ToDouble(given.Fee);
        detail.tax = ToDouble(given.Tax);
        detail.matchId = FromBig5(given.OMID);
    } else if (detail.action == DetailAction::Quantity || detail.action == DetailAction::Cancel) {
        detail.quantity = ToInt(given.Qcancel);
    } else {
        std::int64_t rest = detail.qtyCurrent;
        for (const NyTP_ORDER_DETAIL& earlier : record.details)
            rest -= earlier.action == DetailAction::Fill ? earlier.quantity : 0;
        detail.quantity = static_cast<int>(rest);
    }
    return record.details.emplace_back(std::move(detail));
}

// Splits the order's amount among its fills, since the broker gives no amount for a single fill.
void ShareAmount(NyTP_QUERYORDER_RECORD& record)
{
    const auto weightOf = [](const NyTP_ORDER_DETAIL& detail) {
        return detail.action == DetailAction::Fill ? detail.price * detail.quantity : 0;
    };
    double whole = 0;
    for (const NyTP_ORDER_DETAIL& detail : record.details)
        whole += weightOf(detail);
    for (NyTP_ORDER_DETAIL& detail : record.details)
        detail.amount = whole != 0 ? std::round(record.amount * weightOf(detail) / whole) : 0;
}

void AddNameAndLot(NyTP_QUERYORDER_RECORD& record)
{
    if (const SharedAttr attr = NyDGetBaseAttr(NyDGetKeloID(Exchange::Any, record.product))) {
        record.productName = attr->name;
        record.lotSize = attr->tradingUnit;
    }
}

// Lets the user change the price of each order whose quantity he can change, except for market orders. Some of the
// broker's pages have only one flag for both changes.
void AllowNewPrice(NyTP_QUERYORDER_RECORD& record)
{
    const bool isMarket = record.priceType == NyT_PT::Market || record.priceType == NyT_PT::MarketWithRange;
    if ((record.actionFlags & ActionFlag::ChangeQuantity) && !isMarket)
        record.actionFlags |= ActionFlag::ChangePrice;
}

}  // namespace

CString MessageOf(cstr big5)
{
    return MakeOneLine(FromBig5(big5));
}

NyTP_QUERYORDER_RECORD ToRecord(const Ts::CResultOrder& order)
{
    NyTP_QUERYORDER_RECORD record = CommonPartOf(order);
    record.tradeType = TradeTypeOf(order.TT, pageTradeTypes);
    record.orderType = ToInt(order.OT);
    record.brokerId = FromBig5(order.PromoteBroker);
    record.payType = ToInt(order.PayType);
    record.product = FromBig5(order.StockID);
    AddNameAndLot(record);
    for (const Ts::CResultStockOrderDetail& detail : order.DetailList)
        AddDetail(record, detail);
    ShareAmount(record);
    return record;
}

NyTP_QUERYORDER_RECORD ToRecord(const Ts::CResultTfxOrder& order)
{
    NyTP_QUERYORDER_RECORD record = CommonPartOf(order);
    record.tradeType = TradeTypeOf(order.ProductType, pageProductTypes);
    record.product = FromBig5(order.CommID);
    record.product2 = FromBig5(order.CommID2);
    record.productName = FromBig5(order.CommName);
    record.productName2 = FromBig5(order.CommName2);
    record.side2 = SideOf(order.SideCode2);
    record.offset = ToInt(order.Offset);
    record.session = order.SessionCode == "1";

    AllowNewPrice(record);
    for (const Ts::CResultTfxOrderDetail& detail : order.DetailList)
        AddDetail(record, detail).legPrices = {ToDouble(detail.PriceMatch), ToDouble(detail.PriceMatch2)};
    ShareAmount(record);
    return record;
}

NyTP_QUERYORDER_RECORD ToRecord(const Ts::CResultHKOrder& order)
{
    NyTP_QUERYORDER_RECORD record = CommonPartOf(order);
    record.tradeType = NyTP_TTType::SubBrokerage;
    record.orderType = ToInt(order.OT);
    record.product = FromBig5(order.StockID);
    record.currency = order.Currency;
    record.payType = order.SettleCurrency == "TWD" ? NyT_PAY::HomeMoney : NyT_PAY::ForeignMoney;
    AddNameAndLot(record);
    AllowNewPrice(record);
    return record;
}

std::optional<NyTP_QUERYORDER_RECORD> ToRecord(const Ts::CResultAnyOrder& answer, const NyTP_ORDER_ROW& sent,
                                               OrderAction action)
{
    const bool tellsState = !answer.State.empty() && !answer.Qcurrent.empty() && !answer.Price.empty();
    if (action != OrderAction::New && !tellsState)
        return std::nullopt;
    NyTP_QUERYORDER_RECORD record = CommonPartOf(answer);
    // Takes the terms from the order that was sent, and from the answer only what the broker adds to them.
    NyTP_ORDER_TERMS terms = sent;
    terms.orderNo = record.orderNo.empty() ? sent.orderNo : record.orderNo;
    terms.oid = record.oid.empty() ? sent.oid : record.oid;
    terms.tradeDate = record.tradeDate != 0 ? record.tradeDate : sent.tradeDate;
    if (const auto* future = dynamic_cast<const Ts::CResultTfxOrder*>(&answer)) {
        const bool tellsSession = future->SessionCode == "0" || future->SessionCode == "1";
        terms.session = tellsSession ? ToInt(future->SessionCode) : unknownSession;
    }
    if (tellsState) {
        terms.price = record.price;
        terms.isPreOrder = record.isPreOrder;
    }
    static_cast<NyTP_ORDER_TERMS&>(record) = terms;
    record.accountId = sent.account.accountId;
    record.qtyOrdered = action == OrderAction::New ? sent.qtyShares : sent.qtyOrdered;
    if (!tellsState) {
        record.stateText = LoadString(IDS_ACCEPTED);
        record.actionFlags |= ActionFlag::Cancel;  // if that is no longer possible, the broker refuses it
    } else if (sent.account.kind != AccountKind::Securities) {
        AllowNewPrice(record);
    }
    AddNameAndLot(record);
    return record;
}

ListedFill ToRecord(const Ts::CResultMatch& fill)
{
    ListedFill record = PartOfAnyFill(fill);
    record.order.tradeType = TradeTypeOf(fill.TT, pageTradeTypes);
    record.order.product = FromBig5(fill.StockID);
    record.detail.quantity = ToInt(fill.Qmatched);
    record.detail.price = record.detail.legPrices[0] = ToDouble(fill.Price);
    record.detail.amount = ToDouble(fill.Amt);
    record.detail.tax = ToDouble(fill.Tax);
    return record;
}

ListedFill ToRecord(const Ts::CResultTfxMatch& fill)
{
    ListedFill record = PartOfAnyFill(fill);
    record.order.tradeType = TradeTypeOf(fill.ProductType, pageProductTypes);
    record.order.product = FromBig5(fill.CommID);
    record.order.product2 = FromBig5(fill.CommID2);
    record.order.session = fill.SessionCode == "1";
    record.detail.quantity = ToInt(fill.QtyMatch);
    record.detail.legPrices = {ToDouble(fill.PriceMatch), ToDouble(fill.PriceMatch2)};
    record.detail.price = record.detail.legPrices[0];
    record.detail.tax = ToDouble(fill.Tax);
    return record;
}

ListedFill ToRecord(const Ts::CResultHKMatch& fill)
{
    ListedFill record = PartOfAnyFill(fill);
    record.order.tradeType = NyTP_TTType::SubBrokerage;
    record.order.product = FromBig5(fill.StockID);
    record.detail.quantity = ToInt(fill.Qmatched);
    record.detail.price = record.detail.legPrices[0] = ToDouble(fill.Price);
    record.detail.amount = ToDouble(fill.Amt);
    return record;
}

NyTP_HOLDING ToRecord(const Ts::CResultHKHolding& holding)
{
    NyTP_HOLDING record{NyTP_TTType::SubBrokerage, FromBig5(holding.StockID), FromBig5(holding.StockName)};
    record.groups[HoldingGroup::Custody] = {ToInt(holding.QtyInfo1), ToInt(holding.NetQty),   ToInt(holding.QtyInfo2),
                                            ToInt(holding.QtyInfo4), ToInt(holding.QtyInfo3), ToInt(holding.QtyInfo5)};
    // The broker's page has no current value, so `amount` is set to the cost.
    record.amount = record.cost = ToDouble(holding.Cost);
    record.currency = holding.Currency;
    return record;
}

NyTP_HOLDING ToRecord(const Ts::CResultHolding& holding)
{
    NyTP_HOLDING record{TradeTypeOf(holding.TT, pageTradeTypes),
                        FromBig5(holding.StockID),
                        FromBig5(holding.StockName),
                        {},
                        ToDouble(holding.Cost),
                        ToDouble(holding.RefPrice),
                        ToDouble(holding.AMT)};
    std::ranges::transform(holding.Qty, record.groups.begin(), [](const Ts::CResultHolding::Group& group) {
        return HoldingSlots{ToInt(group.Info1), ToInt(group.Balance), ToInt(group.Info2),
                            ToInt(group.Info4), ToInt(group.Info3),   ToInt(group.Info5)};
    });
    return record;
}

NyTP_TFX_QUERYOI_REC ToRecord(const Ts::CResultTfxPosition& position)
{
    return {TradeTypeOf(position.ProductType, pageProductTypes),
            FromBig5(position.CommID),
            FromBig5(position.CommName),
            SideOf(position.SideCode),
            ToInt(position.Qty),
            ToDouble(position.AvgPrice),
            ToDouble(position.RefPrice),
            ToDouble(position.Gain),
            ToDouble(position.Deposit),
            FromBig5(position.CommID2),
            FromBig5(position.CommName2),
            SideOf(position.SideCode2),
            ToDouble(position.AvgPrice2),
            ToDouble(position.RefPrice2),
            ToDouble(position.Gain2),
            ToDouble(position.Deposit2)};
}
