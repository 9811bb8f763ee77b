// The one way to the broker. Main thread only.
#pragma once

#include "modules/trade/logic/Order.h"

class CWnd;

struct TradeSend {
    int handed = 0;  // not 0: the request left, whatever became of its orders
    int accepted = 0;
    int unknown = 0;  // these may be live; they are being looked up, and `resultWnd` hears the end
};

// Checks, asks unless `noConfirm`, sends copies once and writes each one's outcome back. `auth` is an AUTH_OPTION.
// Messages are served meanwhile, so the orders must be the caller's own until it returns, not those of rows that may
// go. While an owner is sending, a second call for it sends nothing; a call without an owner always passes.
TradeSend SendTradeOrders(const OrderArray& orders, int auth, CWnd* owner, CWnd* resultWnd, BOOL noConfirm);

bool AreOrdersUnderWay();  // something was handed over, and its outcome is not known yet

// Has the user switched the confirmation off for the market of any of them?
BOOL NoConfirmFor(const OrderArray& orders);
