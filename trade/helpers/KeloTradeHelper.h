/*
 * Declares the object that gives add-ins their access to trading: it answers questions about login
 * and accounts, prepares and checks orders, works out guarantee money, sends orders, opens symbol
 * dialogs and hands out settings. An order travels as a KeloOrderParam, from NewOrder through the
 * checks to SendOrder. The class declares no data of its own and its methods are const, so
 * whatever state they need lives elsewhere.
 */
#pragma once

#include "app/PluginTrade.h"

// Lets add-ins trade, through the active broker's service.
class CKeloTradeHelperImp final : public IKeloTradeHelper {
public:
    bool IsUserLoggedIn() const override;
    int GetSupportTrade() const override;
    bool HasTradeAccount(int dealType) const override;  // true: the user has an account that may place such orders
    std::vector<Account> GetAccounts(int flag) const override;
    int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const override;

    KeloOrderParam NewOrder(cstr symbol) const override;
    int IsOrderValid(const KeloOrderParam& order) const override;
    CString OrderCheckErrorString(int error, cstr product) const override;
    bool CheckVolValid(const KeloOrderParam& order) const override;
    int GetOrderTDate(const KeloOrderParam& order) const override;
    double GetTableValue(const KeloOrderParam& order, int stepsUp) const override;

    double CalcGuaranteeMoneyFutures(cstr product, int contracts) const override;
    double CalcGuaranteeMoneyFuturesM(cstr nearMonth, cstr farMonth, int contracts) const override;
    double CalcGuaranteeMoneyOption(cstr product, char side, double price, int contracts) const override;
    // One count serves both legs. Each leg brings its own side here, unlike the pair of futures
    // above, which takes none.
    double CalcGuaranteeMoneyOptionM(cstr first, char firstSide, cstr second, char secondSide,
                                     int contracts) const override;

    std::vector<NyTP_ORDER_RESULT> SendOrder(HWND parent, const std::vector<KeloOrderParam>& descriptions,
                                             OrderAction action) const override;
    // Takes neither a window nor an action and gives one number for the whole list, where
    // SendOrder returns a vector of results.
    int SendSpecialOrder(const std::vector<KeloOrderParam>& descriptions) const override;

    bool SymbolDlgSearchStock(HWND parent, SymbolChoice& stock) const override;
    bool SymbolDlgSearchFuture(HWND parent, SymbolChoice& future) const override;
    bool SymbolDlgSearchFutureM(HWND parent, SymbolChoice& nearMonth, SymbolChoice& farMonth) const override;
    bool SymbolDlgSearchOption(HWND parent, SymbolChoice& option) const override;
    bool SymbolDlgSearchOptionM(HWND parent, SymbolChoice& first, SymbolChoice& second) const override;

    // The empty optional keeps "no answer" apart from any number, 0 included, so test it before
    // using the value.
    std::optional<int> GetDealType(cstr symbol) const override;
    std::optional<CString> GetSampleSymbol(int dealType) const override;
    std::vector<CString> GetDefaultFuturesSymbols() const override;  // the index futures, and an option at the money

    TradeBarSetting GetTradeBarSetting(cstr service, int dealType) const override;
    TradeDefaultSetting GetTradeDefaultSetting(cstr service) const override;
    std::optional<int> GetOffsetMode(int dealType) const override;
    bool GetPriceSettingFlag(int dealType) const override;

    COLORREF GetColor(int index) const override;
    CString ConvertNumber(cstr number, int decimals) const override;
};

// Returns a reference: there is no null to test for, and the caller must not delete the object.
CKeloTradeHelperImp& GetKeloTradeHelper();
