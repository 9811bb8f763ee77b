#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/Requests.h"

// The row's order, if the broker has reported it: a new one by its CID, else by its OID.
using FindReported = std::function<std::optional<NyTP_QUERYORDER_RECORD>(const NyTP_ORDER_ROW& row)>;

// SendByAccount answers a result for each row, whatever the link answers. Rows of different accounts travel separately.
// New orders and changes that the broker has reported count as answered: an answer can be late or lost.
std::vector<NyTP_ORDER_RESULT> SendByAccount(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                             const FindReported& findReported, std::stop_token stop);

// See NyTPRequest_FindOrders.
std::vector<NyTP_ORDER_RESULT> FindUnansweredOrders(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                    const LookUpPauses& pauses, std::stop_token stop);
