#pragma once

#include "modules/trade/logic/Order.h"

#include <optional>

class CListCtrl;

// Converts and looks up codes, products and prices of orders. Products are symbol IDs.
class COrderUtil {
public:
    // Conversions between codes
    static int Transform(int tradeType);  // converts a trade type of the client to one of the trade proxy, or back
    static int Convert(int tradeType);    // returns the NyT_DEAL of a trade type
    static int TradeTypeOf(int dealType);
    static int AccountKindOf(int dealType);
    static std::optional<OrderAction> ActionOf(int auth);
    static char SideOf(int proxySide);
    static char Opposite(char side);
    static int ConvertNyTP_OT_ForActRep(int reportedOrderType);  // returns an NyT_OT; Cash for an unknown type
    static CTime ConvertTime(int date, int time);                // 0 for an invalid date

    // Names and IDs of products
    static CString MarketCodeOf(cstr id);  // the part of the id behind its last "."
    static bool IsValidSymbol(cstr id);    // true if the product can be traded
    static bool HasEnded(cstr id);         // true: a contract after the close of its last trading day
    static int GetVolUnit(int dealType, int tradeType, cstr id);
    static CString FormatSymbolString(cstr id, cstr name);  // `name`, or else the name in the market, or else the ID
    static CString QuoteIdOf(cstr tradeCode, int accountKind);  // returns the trade code itself when no symbol has it
    struct Product {
        CString id, name;
    };
    static Product ConvertSymbol(cstr id, int dealType);  // returns the month behind a symbol such as "near month"
    // The contract for which orders for `id` are: for a name without a month, such as "near month", the nearest month
    // that still trades; otherwise `id` itself.
    static CString FindMonth(cstr id);
    static CString FindNearMonth(cstr future);  // the nearest month of this product that still trades; may be empty
    static CString ConvertBroker(cstr brokerId, cstr brokerName);  // code and name of a market maker
    static bool FutureMID2TwoID(cstr spreadId, CString& nearId, CString& farId);
    static bool MakeFutureMProdID(cstr nearId, cstr farId, CString& spreadId);
    // Why the two products cannot be combined; empty: they can
    static CString FindLegsProblem(cstr firstId, cstr secondId);

    // Prices of products and orders
    static int Double2Long(double price, int decimals);
    // A price at which an order is filled at once: the best ask for a purchase, the best bid for a sale. If there is
    // none, the last or the reference price.
    static double GetFitPrice(cstr id, char side, int tradeType = NyT_TT::WholeLots);
    struct ScaledPrice {
        int price = 0, decimals = 0;
    };
    static ScaledPrice GetFitPriceLong(cstr id, char side, int tradeType = NyT_TT::WholeLots);
    // Returns the price at which the order is likely to be filled: its limit price, or the market price or price limit
    // that its price type stands for.
    static double GetExpectedPrice(const COrder& order);

    // Returns whether a click on a price means buying or selling, by the user's settings. `clickedSide`: Buy if he has
    // clicked on a bid, Sell if on an ask.
    static char GetTradeSetBS(int dealType, char clickedSide);
    static int GetTradeSetOT(int dealType);  // the order type that a new order starts with

    // IsMarginPurchase: the broker lends the money. IsShortSale: he lends the shares.
    static bool IsMarginPurchase(const COrder& order);
    static bool IsShortSale(const COrder& order);

    // The order as last reported by the broker
    static std::optional<COrder> FindAtBroker(COrder order, cstr oid);
    static std::optional<NyTP_QUERYORDER_RECORD> FindRecord(const COrder& order);

    // Updates the order's quantities from the broker's latest reports.
    static void TakeNewFills(COrder& order);
    static bool HasBeenChanged(const COrder& order);  // true if the order was changed or cancelled after it was sent

    static CString OrderCheckErrorString(int error, cstr product = {});
};

class CTradeUtility {
public:
    static int TransTTToTradeType(int tradeType);  // returns the order form (TRADE_TYPE) for a trade type

    // DupOrderArray copies the orders. ArrayOf returns pointers to them, valid only as long as the vector is unchanged.
    static std::vector<COrder> DupOrderArray(const OrderArray& orders);
    static OrderArray ArrayOf(std::vector<COrder>& orders);

    static void AdjustListColWidth(CListCtrl& list);  // fits each column to its title and texts
};
