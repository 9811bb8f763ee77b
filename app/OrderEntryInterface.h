#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/core/Array.h"
#include "platform/core/String.h"

#include <functional>

class CStockKey;
class CWnd;
struct COrder;

// OrderCommand: which order to prepare for a symbol.
namespace OrderCommand {
enum : UINT {
    KeepSide = 0,  // keeps the side that the order bar shows
    BuyLots = 6720,
    SellLots = 6721,
    BuyOddShares = 6722,
    SellOddShares = 6723,
    Buy = 6724,
    Sell = 6735,
    Prepared = 7125,        // an order that is passed along, for the form that the user has chosen
    PreparedForBar = 7126,  // an order that is passed along, for the order bar
    ClosePosition = 7127    // like Prepared, but does not overwrite an order that was typed for another product
};
}

// The trade side of a main frame, for quote windows, alerts and trade windows. These functions only fill in an order
// form, and send nothing. With `checkOnly` they only tell whether they would do so, and set the cursor.
class IOrderEntry {
public:
    // Special values for the parameters `surface` and `odd` below. Normally `surface` is a
    // CTradePriceSetting::EntrySurface, and `odd` is 0 for whole lots or 1 for odd shares. With bySettings the clicked
    // field decides about odd shares, with asOddSurfaceIsSet the user's setting for them does.
    static constexpr int bySettings = -1, asOddSurfaceIsSet = -2;

    // For a click on a field of a quote. PassPriceToOrder is for prices that a window has calculated; there a price of
    // 0 means the last price.
    virtual BOOL PassQuoteToOrder(CStockKey* symbol, int field, BOOL checkOnly, int surface = bySettings,
                                  int odd = bySettings) = 0;
    // For a single click on a price of `symbol`. `pass` must fill in what a double click does. The keyboard focus does
    // not move, and an order that was typed for another product is kept.
    virtual bool FillByOneClick(const CStockKey* symbol, const std::function<bool(BOOL checkOnly)>& pass) = 0;
    virtual BOOL PassPriceToOrder(CStockKey* symbol, double price, UINT command, BOOL checkOnly,
                                  int surface = bySettings) = 0;
    // For a click that prepares several orders, which become rows of the multi-order view.
    virtual BOOL PassOrdersToMultiEntry(CStockKey* symbol, int field, BOOL checkOnly, cstr priceText,
                                        const std::vector<COrder>& orders) = 0;
    // Prepares an order for `side`, 'B' or 'S', whatever the user's settings for clicks say. The price may be 0 or
    // MARKET_PRICE.
    virtual BOOL PlaceSideOrder(cstr symbol, char side, double price) = 0;
    // Call this when the user has chosen `symbol`. If the user's settings say so, the order bar shows it, unless an
    // order was typed there.
    virtual void PriceToOrder(cstr symbol) = 0;
    // Call this when a page may have changed its symbol. If the symbol is still the same, the order bar does not
    // change.
    virtual void FollowPage(const CWnd& page, const SymbolChange& change) = 0;

    // `order` is only used by commands for an order that is passed along. It is copied.
    virtual BOOL OpenOrderEntry(UINT command, const COrder* order, int surface = bySettings, int odd = bySettings) = 0;

    // Opens the query view with orders that were just sent. Nothing opens if the report bar shows them.
    virtual void ShowSentOrders(const std::vector<COrder>& sent) = 0;

    // Opens the view that the text describes: "Q:service:deal kind:trade type:account:flags" a query view,
    // "F:service:deal kind:trade type" an order view, "M:service:group,view" any other.
    virtual void OpenTradeViewBySpec(cstr specification) = 0;

protected:
    ~IOrderEntry() = default;
};

class IOrderEntryHost {
public:
    virtual IOrderEntry* GetOrderEntry() = 0;

protected:
    ~IOrderEntryHost() = default;
};

// The order entry of GetMainFrame(window). Null without a frame, and in the quote edition.
IOrderEntry* GetOrderEntry(CWnd* window = nullptr);
