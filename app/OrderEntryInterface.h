#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/core/Array.h"
#include "platform/core/String.h"

class CStockKey;
class CWnd;
struct COrder;

// OrderCommand: which order to prepare for a symbol.
namespace OrderCommand {
enum : UINT {
    KeepSide = 0,  // leaves buy or sell as it is in the order bar
    BuyLots = 6720,
    SellLots = 6721,
    BuyOddShares = 6722,
    SellOddShares = 6723,
    Buy = 6724,
    Sell = 6735,
    Prepared = 7125,        // the `order` passed to OpenOrderEntry, in the form that the user has chosen
    PreparedForBar = 7126,  // the `order` passed to OpenOrderEntry, in the order bar
    ClosePosition = 7127    // like Prepared, but does not overwrite an order that was typed for another product
};
}

// OrderClick: what the user does at a price. Hover only asks whether a click would prepare an order, and sets the
// cursor. A single click fills a form only if it is open, keeps an order that was typed there for another product, and
// leaves the keyboard focus where it is.
enum class OrderClick { Hover, Single, Double };

// The trade side of a main frame, for quote windows, alerts and trade windows. These functions only fill in an order
// form, and send nothing.
class IOrderEntry {
public:
    // bySettings as `surface` fills the order form that the user has set; as `odd` it lets the clicked field decide
    // between lots and odd shares. asOddSurfaceIsSet as `odd` leaves this choice to the user's settings.
    static constexpr int bySettings = -1, asOddSurfaceIsSet = -2;

    // PassQuoteToOrder prepares an order after a click on a field of a quote. PassPriceToOrder does so for a price that
    // a window has calculated, where 0 means the last price.
    virtual BOOL PassQuoteToOrder(CStockKey* symbol, int field, OrderClick click, int surface = bySettings,
                                  int odd = bySettings) = 0;
    virtual BOOL PassPriceToOrder(CStockKey* symbol, double price, UINT command, OrderClick click,
                                  int surface = bySettings) = 0;
    // Puts `orders` into the list of the multi-order view, after a click that prepares several orders at once.
    virtual BOOL PassOrdersToMultiEntry(CStockKey* symbol, int field, OrderClick click, cstr priceText,
                                        const std::vector<COrder>& orders) = 0;
    // Prepares an order for `side`, 'B' or 'S', whatever the user's settings for clicks say. The price may be 0 or
    // MARKET_PRICE.
    virtual BOOL PlaceSideOrder(cstr symbol, char side, double price) = 0;
    // Shows `symbol` in the order bar if the user's settings say so, unless an order was typed there. Call this when
    // the user has chosen the symbol.
    virtual void PriceToOrder(cstr symbol) = 0;
    // Tells the order bar that `page` shows the symbol in `change`. Whether the order form takes it over depends on who
    // has changed the symbol.
    virtual void FollowPage(const CWnd& page, const SymbolChange& change) = 0;

    // Prepares an order: for Prepared, PreparedForBar and ClosePosition a copy of `order`. All other commands prepare
    // one for the symbol whose menu the user has opened.
    virtual BOOL OpenOrderEntry(UINT command, const COrder* order, int surface = bySettings, int odd = bySettings,
                                OrderClick click = OrderClick::Double) = 0;

    // ShowSentOrders opens the query view with orders that were just sent, if the trade work-space is shown and the
    // report bar is not. If the broker has a trade program of its own, this opens instead, in any work-space.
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

// Returns the order entry of GetMainFrame(window). Null without a frame, and in the quote edition.
IOrderEntry* GetOrderEntry(CWnd* window = nullptr);
