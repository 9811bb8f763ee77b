#include "protocol/broker/OrderRecords.h"

std::vector<NyTP_QUERYMATCH_RECORD> FillsOf(const NyTP_QUERYORDER_RECORD& order)
{
    std::vector<NyTP_QUERYMATCH_RECORD> fills;
    for (const NyTP_ORDER_DETAIL& detail : order.details) {
        if (detail.action != DetailAction::Fill)
            continue;
        fills.push_back({order, order.accountId, order.source, order.productName, order.productName2, detail.matchId,
                         detail.quantity, detail.legPrices, detail.amount, detail.fee, detail.tax, detail.date,
                         detail.time});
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
        const int type = position.tradeType == NyT_TT::FuturesSpread ? NyT_TT::Futures : NyT_TT::Options;
        legs.push_back({type, position.product, position.productName, position.side, position.quantity,
                        position.averagePrice, position.price, position.gain, position.deposit});
        legs.push_back({type, position.product2, position.productName2, position.side2, position.quantity,
                        position.averagePrice2, position.price2, position.gain2, position.deposit2});
    }
    return legs;
}
