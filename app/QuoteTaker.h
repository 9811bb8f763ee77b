#pragma once

class CStockKey;

// IQuoteTaker: a window outside the main frames, such as the mini window. It gets the prices that the user clicks in
// its child windows.
class IQuoteTaker {
public:
    // Takes a price that the user has picked. `checkOnly` only asks whether it would be taken, and sets the cursor.
    // `symbol` may be null.
    virtual bool TakeQuote(CStockKey* symbol, int field, bool checkOnly) = 0;

protected:
    ~IQuoteTaker() = default;
};
