#include "frame/manager/KeloHelpers.h"

#include "app/StockMgrUtil.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/windows/Wnd.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/helpers/KeloTradeHelper.h"
#include "ui/html/AnnounceDlg.h"

namespace {

CString MainUID()
{
    const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindActiveService();
    return users ? users->GetMainUID() : CString();
}

// clang-format off
class CHelper final : public IKeloHelper {
    using Imp = CKeloHelperImp;

    CString GetQuoteFieldString(cstr symbol, int field) const override { return Imp::GetQuoteFieldString(symbol, field); }
    CString GetSpotID(cstr symbol) const override { return Imp::GetSpotID(symbol); }
    CString GetDisplayID(cstr symbol) const override { return Imp::GetDisplayID(symbol); }
    double GetNextTickPrice(cstr symbol, bool up, double price) const override { return Imp::GetNextTickPrice(symbol, "", up, price); }
    double GetBarPrice(cstr symbol, char side, int dealType) const override { return Imp::GetBarPrice(symbol, side, dealType); }
    double GetSymbolMultiplier(cstr symbol) const override { return Imp::GetSymbolMultiplier(symbol); }
    int GetMaxVol(int dealType, int tradeType, cstr symbol) const override { return Imp::GetMaxVol(dealType, tradeType, symbol); }
    CString FormatPrice(double price) const override { return Imp::FormatPrice(price); }
    bool IsNumberText(cstr text) const override { return Imp::IsNumberText(text); }
    bool CheckTickTime(int tickSecs, CString& note) const override
    {
        const Imp::TickAge age = Imp::CheckTickTime(tickSecs);
        note = age.note;
        return age.isUsable;
    }
    bool ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const override
    {
        CAnnounceDlg dialog(CWnd::FromHandle(parent), width, height);
        url.empty() ? dialog.SetHtmlText(html) : dialog.SetHtmlUrl(url);
        dialog.SetBringToTop(true);
        return dialog.DoModal() == IDOK;
    }
    CString GetSymbolListIDs(cstr list) const override { return GetStockMgr()->GetSymbolListMgr().GetSymbolListIDs(list.empty() ? FIRST_SYSTEM_LIST_ID : list); }
    CString GetTradeMainUID() const override { return MainUID(); }
    int ShowMessage(HWND parent, cstr text, UINT style) const override { return ShowMessageBox(CWnd::FromHandle(parent), text, style); }
    void Log(int type, cstr text) const override { Imp::GetWTLogHelper().Log(type, text); }
};

class CTradeHelper final : public IKeloTradeHelper {
    using Imp = CKeloTradeHelperImp;

    int GetSupportTrade() const override { return Imp::GetSupportTrade(); }
    bool HasTradeAccount(int dealType) const override { return Imp::HasTradeAccount(dealType); }
    int SendSpecialOrder(const std::vector<KeloOrderParam>& orders) const override { return static_cast<int>(Imp::SendSpecialOrder(orders).size()); }
    std::optional<int> GetDealType(cstr symbol) const override { return Imp::GetDealType(symbol); }
    std::optional<CString> GetSampleSymbol(int dealType) const override { return Imp::GetSampleSymbol(dealType); }
    std::vector<CString> GetDefaultFuturesSymbols() const override { return Imp::GetDefaultFuturesSymbols(); }
    bool GetPriceSettingFlag(int dealType) const override { return Imp::GetPriceSettingFlag(dealType); }
    std::vector<Account> GetAccounts() const override
    {
        std::vector<Account> accounts;
        for (const AccInfo& account : DealMgr()->GetAccounts())
            accounts.push_back({account.accountId, account.kind});
        return accounts;
    }
    int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const override
    {
        return GetAccountMgr().GetAccountFlag(uid, accountId, kind, static_cast<CAccountMgr::AccountFlag>(flag));
    }
};
// clang-format on

}  // namespace

IKeloHelper& GetKeloHelper()
{
    static CHelper helper;
    return helper;
}

IKeloTradeHelper& GetKeloTradeHelper()
{
    static CTradeHelper helper;
    return helper;
}
