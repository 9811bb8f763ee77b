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
