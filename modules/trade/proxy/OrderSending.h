#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/Requests.h"

// Finds the order that the broker has reported for this row: a new order by its CID, others by their OID.
using FindReported = std::function<std::optional<NyTP_QUERYORDER_RECORD>(const NyTP_ORDER_ROW& row)>;

// Sends the orders of each account separately. Always returns one result for each row. An order or change that the
// broker has reported counts as answered, because the answer itself can be late or lost.
std::vector<NyTP_ORDER_RESULT> SendByAccount(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                             const FindReported& findReported, std::stop_token stop);

// Finds out what became of orders without an answer, by querying the broker's orders after each pause.
std::vector<NyTP_ORDER_RESULT> FindUnansweredOrders(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                    const LookUpPauses& pauses, std::stop_token stop);
