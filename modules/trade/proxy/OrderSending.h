#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/Requests.h"

// One result a row, whatever the link answers. Rows of different accounts travel separately.
std::vector<NyTP_ORDER_RESULT> SendByAccount(IBrokerLink& link, const NyTP_ORDER_INFO& info, std::stop_token stop);

// See NyTPRequest_FindOrders.
std::vector<NyTP_ORDER_RESULT> FindUnansweredOrders(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                    const LookUpPauses& pauses, std::stop_token stop);
