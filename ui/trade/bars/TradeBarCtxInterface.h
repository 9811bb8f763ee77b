#pragma once

#include "modules/trade/logic/Order.h"

// CTradeBarCtxInterface: lets other windows use the active form of an order bar.
class CTradeBarCtxInterface {
public:
    // Fills in the form, but sends nothing. A missing quantity becomes the usual one; a missing account does not change
    // the form's. FALSE: the order is of another kind than the form.
    virtual BOOL SetOrder(const COrder& order) = 0;

    virtual COrder GetOrder() const = 0;  // the order as entered so far; fields may be empty
    virtual char GetBS() const = 0;
    virtual void Clear() = 0;

    // True: the form may take over the symbol that the user has chosen on the page. False: he has typed an order, which
    // stays, and the form says so.
    virtual bool TryGiveWayTo(const COrder& pageOrder) = 0;

protected:
    ~CTradeBarCtxInterface() = default;
};
