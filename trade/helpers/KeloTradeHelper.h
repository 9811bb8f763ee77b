#pragma once

#include "app/PluginInterface.h"
#include "modules/trade/logic/BrokerDirectory.h"
#include "modules/trade/logic/Order.h"

class CWnd;

// The active broker's service.
class CKeloTradeHelperImp {
public:
    // Accounts
    static int GetSupportTrade();
    static bool HasTradeAccount(int dealType);  // one that may order

    // Orders
    static int GetOrderTDate(COrder* order);
    static int SendOrder(const OrderArray& orders, int auth, CWnd* owner, BOOL noConfirm);  // as SendTradeOrders
    // Without a question. Those of other markets than securities, futures and options are left out.
    // Answers the orders with their outcomes.
    static std::vector<COrder> SendSpecialOrder(const std::vector<KeloOrderParam>& descriptions);

    // The user's settings
    static bool GetPriceSettingFlag(int dealType);  // they are sent without a question

    // Symbols
    static std::optional<int> GetDealType(cstr symbol);
    static std::optional<CString> GetSampleSymbol(int dealType);
    static std::vector<CString> GetDefaultFuturesSymbols();  // the index futures, and an option at the money
};
