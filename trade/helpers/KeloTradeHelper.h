#pragma once

#include "app/PluginTrade.h"

// Lets add-ins trade, through the active broker's service.
class CKeloTradeHelperImp final : public IKeloTradeHelper {
public:
    int GetSupportTrade() const override;
    bool HasTradeAccount(int dealType) const override;  // true: the user has an account that may place such orders
    std::vector<Account> GetAccounts() const override;
    int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const override;

    int SendSpecialOrder(const std::vector<KeloOrderParam>& descriptions) const override;
    // True: the user has switched off the confirmation for such orders.
    bool GetPriceSettingFlag(int dealType) const override;

    std::optional<int> GetDealType(cstr symbol) const override;
    std::optional<CString> GetSampleSymbol(int dealType) const override;
    std::vector<CString> GetDefaultFuturesSymbols() const override;  // the index futures, and an option at the money
};

CKeloTradeHelperImp& GetKeloTradeHelper();
