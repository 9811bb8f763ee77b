#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/Requests.h"
#include "modules/trade/proxy/OrderOrigins.h"

// Finds the order that the broker has reported for this row: a new order by its CID, others by their OID.
using FindReported = std::function<std::optional<NyTP_QUERYORDER_RECORD>(const NyTP_ORDER_ROW& row)>;

// True if the broker's order is the new one that was sent in `row`. If he returns no CID, `origins` tells.
inline bool IsOrderOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& row, const COrderOrigins& origins)
{
    return order.cid.empty() ? origins.IsOf(order, row) : order.cid == row.cid;
}

// Sends the orders of each account separately. Always returns one result for each row. An order or change that the
// broker has reported counts as answered, because the answer itself can be late or lost.
std::vector<NyTP_ORDER_RESULT> SendByAccount(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                             const FindReported& findReported, COrderOrigins& origins,
                                             std::stop_token stop);

// Finds out what became of orders without an answer. After each pause, looks at what the broker has reported, and then
// queries his orders.
std::vector<NyTP_ORDER_RESULT> FindUnansweredOrders(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                    std::span<const std::chrono::milliseconds> pauses,
                                                    const FindReported& findReported, COrderOrigins& origins,
                                                    std::stop_token stop);
