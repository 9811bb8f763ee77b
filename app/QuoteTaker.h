#pragma once

#include "app/OrderEntryInterface.h"

// IQuoteTaker: a window outside the main frames, such as the mini window. It gets the prices that the user clicks in
// its child windows.
class IQuoteTaker {
public:
    // Takes a price that the user has picked; false if it can't be ordered at. `symbol` may be null.
    virtual bool TakeQuote(CStockKey* symbol, int field, OrderClick click) = 0;

protected:
    ~IQuoteTaker() = default;
};
