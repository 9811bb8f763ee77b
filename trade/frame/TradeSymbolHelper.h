#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/frame/AimedPrice.h"

class CStockKey;

// A trade window that shows quotes beside an order form. Clicks on its quotes fill that form (FillOrder), whatever form
// the user has chosen elsewhere.
class CTradePaneBase {
public:
    virtual ~CTradePaneBase() = default;

    virtual bool IsSupportedSymbol(cstr id) const;
    virtual CString GetTSID() const;
    virtual char GetDefaultSide() const { return NyT_BS::None; }
    virtual void FillOrder(const COrder& order) = 0;
};

// Turns a click on a quote in a CTradePaneBase into an order for its form.
class CTradeSymbolHelper {
public:
    explicit CTradeSymbolHelper(CTradePaneBase& pane)
        : m_pane(pane)
    {
    }

    // Fills the order for a click on `field`. With `checkOnly` it only tells whether a click would do that, and sets
    // the cursor.
    bool HandleSymbol(const CStockKey* symbol, int field, bool checkOnly);

private:
    CTradePaneBase& m_pane;
    CAimedPrice m_aimedPrice;
};

void ShowOrderCursor();  // sets the mouse cursor that says: a click here starts an order
