#pragma once

#include "modules/trade/logic/Order.h"

// CTradeBarCtxInterface: the form that an order bar shows, for other windows.
class CTradeBarCtxInterface {
public:
    // Fills the form and sends nothing. Without a quantity it takes the usual one, without an account it keeps its own.
    // FALSE for an order of another kind of trade.
    virtual BOOL SetOrder(const COrder& order) = 0;

    virtual COrder GetOrder() const = 0;  // the order as far as it is entered
    virtual char GetBS() const = 0;
    virtual void Clear() = 0;

    // True: the symbol that the user has chosen on the page may take this order's place. Where a code or a number was
    // typed, the order stays and says so.
    virtual bool TryGiveWayTo(const COrder& pageOrder) = 0;

protected:
    ~CTradeBarCtxInterface() = default;
};
