#pragma once

class CStockKey;

// A window outside the main frames that takes the prices which the user picks in its descendants.
class IQuoteTaker {
public:
    // `checkOnly` only asks whether the price would be taken, and sets the cursor. `symbol` may be null.
    virtual bool TakeQuote(CStockKey* symbol, int field, bool checkOnly) = 0;

protected:
    ~IQuoteTaker() = default;
};
