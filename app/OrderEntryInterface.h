#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/core/Array.h"
#include "platform/core/String.h"

#include <functional>

class CStockKey;
class CWnd;
struct COrder;

// OrderCommand: what to do with the symbol that an order starts from.
namespace OrderCommand {
enum : UINT {
    KeepSide = 0,  // keeps the side of the order bar
    BuyLots = 6720,
    SellLots = 6721,
    BuyOddShares = 6722,
    SellOddShares = 6723,
    Buy = 6724,
    Sell = 6735,
    Prepared = 7125,        // a given order, to where the user has his orders go
    PreparedForBar = 7126,  // a given order, to the order bar
    ClosePosition = 7127    // a given order, as Prepared, unless one for another product was typed there
};
}

// The trade side of a main frame, as quote windows, alerts and trade windows see it. They only fill in a
// form. With `checkOnly` they answer whether they would, and then set the cursor.
class IOrderEntry {
public:
    // `surface` is a CTradePriceSetting::EntrySurface. `odd` is 0 for whole lots, 1 for odd shares, or -1 for what the
    // field is of; the quote table leaves that to a setting of its own.
    static constexpr int bySettings = -1, asOddSurfaceIsSet = -2;

    // A click on a field, or on a price that the window has worked out; 0 stands for the last price.
    virtual BOOL PassQuoteToOrder(CStockKey* symbol, int field, BOOL checkOnly, int surface = bySettings,
                                  int odd = bySettings) = 0;
    // One click on a price of `symbol`: `pass` fills in what a double click does, but the keys stay where they are, and
    // an order that was typed for another product stays, too.
    virtual bool FillByOneClick(const CStockKey* symbol, const std::function<bool(BOOL checkOnly)>& pass) = 0;
    virtual BOOL PassPriceToOrder(CStockKey* symbol, double price, UINT command, BOOL checkOnly,
                                  int surface = bySettings) = 0;
    // A click that stands for several orders, which become rows of the multi-order view.
    virtual BOOL PassOrdersToMultiEntry(CStockKey* symbol, int field, BOOL checkOnly, cstr priceText,
                                        const std::vector<COrder>& orders) = 0;
    // Fills in an order for `side`, 'B' or 'S', however the user has his clicks read. The price may be 0 or
    // MARKET_PRICE.
    virtual BOOL PlaceSideOrder(cstr symbol, char side, double price) = 0;
    // The user has chosen `symbol`: the order bar follows if he has it do so, unless an order was typed there.
    virtual void PriceToOrder(cstr symbol) = 0;
    // The page may have turned to another symbol. If it has not, the order bar keeps what it was given since.
    virtual void FollowPage(const CWnd& page, const SymbolChange& change) = 0;

    // `order` is copied; it counts for the commands with a given order only.
    virtual BOOL OpenOrderEntry(UINT command, const COrder* order, int surface = bySettings, int odd = bySettings) = 0;

    // Shows the query view of orders just sent, soon. Where the report bar shows the order, the user is left where he
    // is.
    virtual void ShowSentOrders(const std::vector<COrder>& sent) = 0;

    // "Q:service:deal kind:trade type:account:flags" opens a query view, "F:service:deal kind:trade type" an order
    // view, "M:service:group,view" any.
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
