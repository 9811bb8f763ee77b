#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/frame/AimedPrice.h"

class CStockKey;

// A trade window with quotes of its own, whose clicks stay in it.
class CTradePaneBase {
public:
    virtual ~CTradePaneBase() = default;

    virtual bool IsSupportedSymbol(cstr id) const;
    virtual CString GetTSID() const;
    virtual char GetDefaultSide() const { return NyT_BS::None; }
    virtual void FillOrder(const COrder& order) = 0;
};

// Turns a click on a quote inside such a window into an order for it.
class CTradeSymbolHelper {
public:
    explicit CTradeSymbolHelper(CTradePaneBase& pane)
        : m_pane(pane)
    {
    }

    // With `checkOnly`: only answers whether a click would start an order, and if so sets the cursor.
    bool HandleSymbol(const CStockKey* symbol, int field, bool checkOnly);

private:
    CTradePaneBase& m_pane;
    CAimedPrice m_aimedPrice;
};

void ShowOrderCursor();  // a click here starts an order
