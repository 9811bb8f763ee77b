#pragma once

class CStockKey;

// A window outside the main frames that takes the prices which the user picks in its descendants.
class IQuoteTaker {
public:
    // Takes a price that the user has picked. `checkOnly` only asks whether it would be taken, and sets the cursor.
    // `symbol` may be null.
    virtual bool TakeQuote(CStockKey* symbol, int field, bool checkOnly) = 0;

protected:
    ~IQuoteTaker() = default;
};
