#pragma once

#include "app/OrderEntryInterface.h"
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
    virtual void FillOrder(const COrder& order, OrderClick click) = 0;
};

// Turns a click on a quote in a CTradePaneBase into an order for its form.
class CTradeSymbolHelper {
public:
    explicit CTradeSymbolHelper(CTradePaneBase& pane)
        : m_pane(pane)
    {
    }

    // Fills the order for a click on `field`; false if that can't be ordered at.
    bool HandleSymbol(const CStockKey* symbol, int field, OrderClick click);

private:
    CTradePaneBase& m_pane;
    CAimedPrice m_aimedPrice;
};

void ShowOrderCursor();  // sets the mouse cursor that says: a click here starts an order
