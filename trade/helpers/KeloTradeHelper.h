#pragma once

#include "app/PluginInterface.h"

// The active broker's service.
class CKeloTradeHelperImp final : public IKeloTradeHelper {
public:
    // Accounts
    int GetSupportTrade() const override;
    bool HasTradeAccount(int dealType) const override;  // an account that may order
    std::vector<Account> GetAccounts() const override;
    int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const override;

    int SendSpecialOrder(const std::vector<KeloOrderParam>& descriptions) const override;
    bool GetPriceSettingFlag(int dealType) const override;  // the user has orders sent without a question

    // Symbols
    std::optional<int> GetDealType(cstr symbol) const override;
    std::optional<CString> GetSampleSymbol(int dealType) const override;
    std::vector<CString> GetDefaultFuturesSymbols() const override;  // the index futures, and an option at the money
};

CKeloTradeHelperImp& GetKeloTradeHelper();
