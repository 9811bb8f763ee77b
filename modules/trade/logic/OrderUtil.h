#pragma once

#include "modules/trade/logic/Order.h"

#include <optional>

class CListCtrl;

// Codes, products and prices of orders. Products are quote ids.
class COrderUtil {
public:
    // Codes
    static int Transform(int tradeType);  // NyT_TT to NyTP_TTType, and back
    static int Convert(int tradeType);    // converts the trade type to its deal kind
    static int TradeTypeOf(int dealType);
    static int AccountKindOf(int dealType);
    static std::optional<OrderAction> ActionOf(int auth);
    static char SideOf(int proxySide);
    static char Opposite(char side);
    static int ConvertNyTP_OT_ForActRep(int reportedOrderType);  // an unknown one counts as cash
    static CTime ConvertTime(int date, int time);                // 0 for what is no date

    // Products
    static CString MarketCodeOf(cstr id);  // the part of the id behind its last "."
    static bool IsValidSymbol(cstr id);    // the product can be traded
    static int GetVolUnit(int dealType, int tradeType, cstr id);
    static CString FormatSymbolString(cstr id, cstr name);      // the name, else the market's, else the id
    static CString QuoteIdOf(cstr tradeCode, int accountKind);  // the code itself where no symbol has it
    struct Product {
        CString id, name;
    };
    static Product ConvertSymbol(cstr id, int dealType);           // a continuous contract becomes its month
    static CString ConvertBroker(cstr brokerId, cstr brokerName);  // a market maker's caption
    static bool FutureMID2TwoID(cstr spreadId, CString& nearId, CString& farId);
    static bool MakeFutureMProdID(cstr nearId, cstr farId, CString& spreadId);
    static CString FindLegsProblem(cstr firstId, cstr secondId);  // why they make no combination; else empty

    // Prices
    static int Double2Long(double price, int decimals);
    // A price that trades at once: the best ask for a purchase, the best bid for a sale; without one the last or the
    // reference price.
    static double GetFitPrice(cstr id, char side, int tradeType = NyT_TT::WholeLots);
    struct ScaledPrice {
        int price = 0, decimals = 0;
    };
    static ScaledPrice GetFitPriceLong(cstr id, char side, int tradeType = NyT_TT::WholeLots);
    // the order's own price, or the one that its price type stands for
    static double GetExpectedPrice(const COrder& order);

    // The side that a click on a bid (Buy) or ask (Sell) means, by the user's settings.
    static char GetTradeSetBS(int dealType, char clickedSide);
    static int GetTradeSetOT(int dealType);  // the order type that a new order starts with

    // Whether the broker lends the money, or the shares.
    static bool IsMarginPurchase(const COrder& order);
    static bool IsShortSale(const COrder& order);

    static std::optional<COrder> FindAtBroker(const COrder& order, cstr oid);  // the order as the broker has told last
    static std::optional<NyTP_QUERYORDER_RECORD> FindRecord(const COrder& order);

    // Brings an order at the broker up to what has been told of it since.
    static void TakeNewFills(COrder& order);
    static bool HasBeenChanged(const COrder& order);  // the order was changed or cancelled after it was sent

    static CString OrderCheckErrorString(int error, cstr product = {});
};

class CTradeUtility {
public:
    static int TransTTToTradeType(int tradeType);  // a TRADE_TYPE

    // Copies of orders, and the array that names them for as long as they live.
    static std::vector<COrder> DupOrderArray(const OrderArray& orders);
    static OrderArray ArrayOf(std::vector<COrder>& orders);

    static void AdjustListColWidth(CListCtrl& list);  // fits each column to its title and texts
};
