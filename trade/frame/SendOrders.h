// SendTradeOrders is the only way to the broker. Main thread only.
#pragma once

#include "modules/trade/logic/OrderPrompts.h"
#include "ui/trade/OrderGate.h"

class CWnd;

struct TradeSend {
    int handed = 0;  // not 0: the orders were sent to the broker, who may still have refused them
    int accepted = 0;
    // Orders without an answer, which may be live. The broker is being asked about them, and `resultWnd` is told the
    // result.
    int unknown = 0;
    std::vector<COrder> orders{};  // the orders with their outcomes
};

// Checks the orders, asks the user unless the ticket is confirmed, and sends them once. Messages are served meanwhile,
// so `ticket` holds copies of the orders: rows may be deleted before this returns.
TradeSend SendTradeOrders(COrderTicket ticket, CWnd* resultWnd, const OrderCheck& check = {});
