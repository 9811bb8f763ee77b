#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "ui/trade/OrderGate.h"

// A quick order window, as its ladder and its bars see it. Sides are NyT_BS; None stands for both.
// What trades or cancels serves messages, and the window may go meanwhile.
class CQuickTradeInterface4 {
public:
    // Orders. `ladderPrice` is that of a row: scaled, or MARKET_PRICE. Without one: at every price.
    virtual void TradeAtPrices(char side, int priceType, const std::vector<double>& prices, COrderGate::Same same) = 0;
    void TradeAtPrice(char side, int priceType, double price)
    {
        TradeAtPrices(side, priceType, {price}, COrderGate::Same::Side);
    }
    virtual void CancelOrders(char side, std::optional<int> ladderPrice) = 0;
    virtual void DoTradeMIT(char side, double touchPrice) = 0;
    virtual void CancelMITTasks(char side, std::optional<int> ladderPrice) = 0;

    // Symbol and account
    virtual bool ChangeSymbol(cstr id) = 0;  // false: the symbol cannot be traded here. Empty: none
    virtual bool TakeCode() = 0;             // takes a code that was typed without Enter; false: there is none
    virtual void RefreshAll() = 0;           // call when the bar's account may have changed
    virtual void RequeryTradeData() = 0;
    virtual CString GetHoldingSymbols() const = 0;  // separated by ","

    // The window
    virtual void OnDigitKey(int digit) = 0;
    virtual void ToggleSideBar() = 0;
    virtual void FocusLadder() = 0;
    virtual void FocusLadderInKeyMode() = 0;

protected:
    ~CQuickTradeInterface4() = default;
};
