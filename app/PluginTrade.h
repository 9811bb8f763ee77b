// What plug-ins may ask about accounts and orders, and how they send an order. For the main thread.
#pragma once

#include "platform/core/String.h"
#include "protocol/broker/TradeCodes.h"

// An order as a plug-in describes it.
struct KeloOrderParam {
    int dealType = NyT_DEAL::Securities;
    int tradeType = NyT_TT::WholeLots;
    char side = NyT_BS::None, secondSide = NyT_BS::None;
    int offset = NyT_OFFSET::Automatic, secondOffset = NyT_OFFSET::Automatic;
    int orderType = NyT_OT::Cash;
    int priceType = NyT_PT::Limit;
    char condition = NyT_COND::RestOfDay;
    CString serviceId, accountId;
    CString product, productName, secondProduct;
    int units = 0;  // lots, odd shares or contracts
    double price = 0;
};

// The trade service of the active broker.
class IKeloTradeHelper {
public:
    struct Account {
        CString id;
        int kind = 0;  // an AccountKind
    };

    virtual int GetSupportTrade() const = 0;
    virtual bool HasTradeAccount(int dealType) const = 0;
    virtual std::vector<Account> GetAccounts() const = 0;
    // With `flag` 1, returns whether the account may send orders. -1 if the user has no such account.
    virtual int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const = 0;
    // Sends the orders for securities, futures and options without asking the user. Leaves out all others, such as
    // those for sub-brokerage. Returns how many it has passed on.
    virtual int SendSpecialOrder(const std::vector<KeloOrderParam>& orders) const = 0;
    virtual std::optional<int> GetDealType(cstr symbol) const = 0;
    virtual std::optional<CString> GetSampleSymbol(int dealType) const = 0;
    virtual std::vector<CString> GetDefaultFuturesSymbols() const = 0;
    virtual bool GetPriceSettingFlag(int dealType) const = 0;

protected:
    ~IKeloTradeHelper() = default;
};
