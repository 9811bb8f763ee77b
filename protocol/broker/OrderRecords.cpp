/*
 * Derives orders' keys and stages, their fills and single-leg positions from the trade proxy's
 * records. The functions share no state and leave their input unchanged. The key of a fill starts
 * with the key stored in its order, not with one that OrderKeysOf makes.
 */
#include "protocol/broker/OrderRecords.h"

std::vector<CString> OrderKeysOf(cstr accountId, const NyTP_ORDER_TERMS& order)
{
    std::vector<CString> keys;
    // The "#" keeps an OID from matching an order number with the same characters. Account
    // "first", product TXFC5 and OID 7 give "first_0_TXFC5__#7_20250303_0"; the empty second
    // product leaves the double underscore.
    for (const auto& [mark, id] : {std::pair("", &order.orderNo), std::pair("#", &order.oid)}) {
        if (!id->empty())
            keys.push_back(fmt::format("{}_{}_{}_{}_{}{}_{}_{}", accountId, order.tradeType, order.product,
                                       order.product2, mark, *id, order.tradeDate, order.session));
    }
    return keys;
}

bool IsNamed(const NyTP_ORDER_TERMS& order, const NyTP_ORDER_TERMS& named)
{
    // Once `named` has an OID, a different order number no longer matters.
    return (named.oid.empty() ? order.orderNo == named.orderNo : order.oid == named.oid)
           && (named.product.empty() || order.product == named.product);
}

OrderStage StageOf(int state)
{
    // Both ends of a range belong to it. A state in no range, such as 61 or 90, counts as Open.
    constexpr struct {
        int first, last;
        OrderStage stage;
    } stages[] = {{60, 60, OrderStage::Done},
                  {91, 96, OrderStage::Refused},
                  {97, 99, OrderStage::Done},
                  {100, std::numeric_limits<int>::max(), OrderStage::Refused}};
    const auto found =
        std::ranges::find_if(stages, [&](const auto& range) { return range.first <= state && state <= range.last; });
    return found != std::end(stages) ? found->stage : OrderStage::Open;
}

OrderStage StageOf(const NyTP_QUERYORDER_RECORD& order)
{
    // Without the test for 0, an order whose quantities are all 0 would seem to have no rest and
    // become Done.
    const bool hasRest = order.qtyMatched + order.qtyCancelled < order.qtyOrdered || order.qtyOrdered == 0;
    const OrderStage stage = StageOf(order.state);
    // The quantities can only turn Open into Done; a refused order stays Refused.
    return stage == OrderStage::Open && !hasRest ? OrderStage::Done : stage;
}

std::vector<NyTP_QUERYMATCH_RECORD> FillsOf(const NyTP_QUERYORDER_RECORD& order)
{
    std::vector<NyTP_QUERYMATCH_RECORD> fills;
    for (const NyTP_ORDER_DETAIL& detail : order.details) {
        if (detail.action != DetailAction::Fill)
            continue;
        // Two fills without a number can be alike in all else, so their places tell them apart.
        const CString name = detail.matchId.empty() ? CString(fmt::format("#{}", fills.size())) : detail.matchId;
        // The first value copies the order's terms, including the order's price, which the fill's
        // own price must then replace.
        fills.push_back({order, order.key + "_" + name, order.accountId, order.source, order.productName,
                         order.productName2, detail.matchId, detail.quantity, detail.legPrices, detail.amount,
                         detail.fee, detail.tax, detail.date, detail.time});
        fills.back().price = detail.price;
    }
    return fills;
}

std::vector<NyTP_TFX_QUERYOI_REC> LegsOf(const std::vector<NyTP_TFX_QUERYOI_REC>& positions)
{
    std::vector<NyTP_TFX_QUERYOI_REC> legs;
    for (const NyTP_TFX_QUERYOI_REC& position : positions) {
        if (position.product2.empty()) {
            legs.push_back(position);
            continue;
        }
        // A leg needs the trade type of a single contract: a futures spread gives Futures, any
        // other pair Options.
        const int type = position.tradeType == NyT_TT::FuturesSpread ? NyT_TT::Futures : NyT_TT::Options;
        // The second product stays empty, so LegsOf would pass a leg through unchanged.
        legs.push_back({type, position.product, position.productName, position.side, position.quantity,
                        position.averagePrice, position.price, position.gain, position.deposit});
        legs.push_back({type, position.product2, position.productName2, position.side2, position.quantity,
                        position.averagePrice2, position.price2, position.gain2, position.deposit2});
    }
    return legs;
}
