#pragma once

#include "modules/trade/logic/Order.h"

// Converts the codes of an order to text. Unknown codes give an empty text.
class CTradeFormatUtil {
public:
    enum Words : int { Side = 0x1, CreditOrOffset = 0x2, Condition = 0x4, TradeType = 0x8 };

    static CString GetSideString(char side);
    static CString GetCondString(char cond);
    static CString GetOffserString(int offset);
    static CString FormatTTString(int tradeType);
    static CString FormatOTString(int orderType);
    static CString GetVolUnitTypeString(const COrder& order);  // the unit: 張, 股 or 口

    // Returns the words for the order's side, condition and so on. `words` are Words bits that tell which are wanted.
    static CString FormatStockTypeString(const COrder& order, int words);
    static CString FormatFutOptTypeString(const COrder& order, char side, int words);
    static CString FormatFutOpt2FootToOne(const COrder& order);  // names both legs with their sides
    static CString GetProcessString(UINT command);               // name of an order button's command, for the log

    static CString Describe(const COrder& order);     // the order in one line: 買進 2330 台積電 1,000 × 2 張
    static CString FormatPrice(const COrder& order);  // a number, or the word of its price type
    static CString FormatQuantity(const COrder& order, int quantity);  // the quantity with its unit
    static CString FormatShares(int shares);
    // Adds the trading day to `text`, if a new order would wait for it or was begun for an earlier one.
    static CString WithDay(const COrder& order, cstr text);
    static CString FormatAmount(const COrder& order, double amount);  // foreign amounts include the currency
    static int GetTT3(const COrder& order, int quantity);             // converts shares to the lots that the user sees
};
