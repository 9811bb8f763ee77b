#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "ui/trade/OrderGate.h"

// A quick order window, as seen by its ladder and bars. Sides are NyT_BS; None means both. Functions that send or
// cancel orders serve messages, and the window may be closed before they return.
class CQuickTradeInterface4 {
public:
    // Functions that send or cancel orders. `ladderPrice`: a scaled price, or MARKET_PRICE; nullopt: all prices.
    // `typedDay`: the trading day for which the user has typed the price; 0: it was not typed.
    virtual void TradeAtPrices(char side, int priceType, const std::vector<double>& prices, COrderGate::Same same,
                               int typedDay = 0) = 0;
    void TradeAtPrice(char side, int priceType, double price, int typedDay = 0)
    {
        TradeAtPrices(side, priceType, {price}, COrderGate::Same::Side, typedDay);
    }
    virtual void CancelOrders(char side, std::optional<int> ladderPrice) = 0;
    virtual void DoTradeMIT(char side, double touchPrice) = 0;
    virtual void CancelMITTasks(char side, std::optional<int> ladderPrice) = 0;

    // Switches to the symbol, or to none if `id` is empty. False: it can't be traded here.
    virtual bool ChangeSymbol(cstr id) = 0;
    virtual bool TakeCode() = 0;    // enters a code that was typed without Enter; false if there is none
    virtual void RefreshAll() = 0;  // shows the orders and positions of the account that the user has chosen in the bar
    virtual void RequeryTradeData() = 0;
    virtual CString GetHoldingSymbols() const = 0;  // ids of the stocks held, separated by ","

    virtual void OnDigitKey(int digit) = 0;
    virtual void ToggleSideBar() = 0;
    virtual void FocusLadder() = 0;
    virtual void FocusLadderInKeyMode() = 0;

protected:
    ~CQuickTradeInterface4() = default;
};
