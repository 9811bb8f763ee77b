// The one way to the broker. Main thread only.
#pragma once

#include "modules/trade/logic/OrderPrompts.h"

class CWnd;

struct TradeSend {
    int handed = 0;  // not 0: the request left, whatever became of its orders
    int accepted = 0;
    int unknown = 0;  // these may be live; they are being looked up, and `resultWnd` hears the end
};

// Checks, asks unless `noConfirm`, sends copies once and writes each one's outcome back. `auth` is an AUTH_OPTION.
// Messages are served meanwhile, so the orders must be the caller's own until it returns, not those of rows that may
// go. What is being sent is not sent once more: a new order is known by its CID or else by its owner and terms (without
// an owner it always passes), a change by its order. Nothing else is held up.
TradeSend SendTradeOrders(const OrderArray& orders, int auth, CWnd* owner, CWnd* resultWnd, BOOL noConfirm,
                          const OrderCheck& check = {});

bool AreOrdersUnderWay();  // something was handed over, and its outcome is not known yet

// Has the user switched the confirmation off for the market of any of them?
BOOL NoConfirmFor(const OrderArray& orders);
