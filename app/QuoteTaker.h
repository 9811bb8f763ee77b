#pragma once

class CStockKey;

// A window outside the main frames that takes the prices which the user picks in its descendants.
class IQuoteTaker {
public:
    // With `checkOnly` it answers whether it would, and then sets the cursor. `symbol` may be null.
    virtual bool TakeQuote(CStockKey* symbol, int field, bool checkOnly) = 0;

protected:
    ~IQuoteTaker() = default;
};
