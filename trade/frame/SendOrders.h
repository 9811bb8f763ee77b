// SendTradeOrders is the only way to the broker. Main thread only.
#pragma once

#include "modules/trade/logic/OrderPrompts.h"
#include "ui/trade/OrderGate.h"

class CWnd;

struct TradeSend {
    int handed = 0;  // not 0: the request left, whatever became of its orders
    int accepted = 0;
    int unknown = 0;               // orders that may be live; they are being looked up, and `resultWnd` hears the end
    std::vector<COrder> orders{};  // the orders with their outcomes
};

// Checks, asks unless the ticket is confirmed, and sends once; each order gets its outcome. Messages are served
// meanwhile, so the orders must be the caller's own until it returns, not those of rows that may go.
TradeSend SendTradeOrders(COrderTicket ticket, CWnd* resultWnd, const OrderCheck& check = {});
