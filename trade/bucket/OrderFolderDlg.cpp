// The floating order folder, a window for prepared orders. It also owns the store and the sender that all bucket
// windows use.
#include "app/MainFrameInterface.h"
#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "services/accounts/TradeSvcAccount.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/BucketSender.h"
#include "trade/bucket/VeltBucketWnd.h"
#include "trade/frame/PinnedDlg.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeWindows.h"

namespace {

constexpr UINT IDD_ORDER_FOLDER = 25173;
constexpr UINT bucketsId = 9911;
// Saved tabs carry their instance name. Under another name, Matches would no longer find them.
constexpr const char* floatingInstance = "X";

class COrderFolderDlg : public CPinnedDlg, public ITradeWindow {
public:
    // Works as a switch: a window that is visible and not minimized is hidden, otherwise it is
    // shown or restored. The first call creates it.
    void Open(IMainFrame& frame) override
    {
        if (!m_hWnd) {
            if (!CreateOver(frame.GetFrameWindow(), IDD_ORDER_FOLDER) || !m_buckets.Create(*this, bucketsId))
                return;
            SetResize(&m_buckets, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
            m_buckets.ActivateMarket(GroupKind::Securities);
            // Account news that came before the window existed did not reach the view, so it
            // catches up here.
            m_buckets.OnDealStateChanged(DealMgr()->GetActServiceTSID(), true);
        }
        if (IsWindowVisible() && !IsIconic())
            return void(ShowWindow(SW_HIDE));
        ShowWindow(IsIconic() ? SW_RESTORE : SW_SHOW);
        m_buckets.GiveKeysToView();
    }

    void OnTradeAccounts(cstr tsid, TradeAccounts news) override
    {
        // The store is loaded even while this window does not exist, because other windows use it
        // too. Load ignores a repeated call for the same user.
        const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindActiveService();
        if (news == TradeAccounts::Others && users)
            m_store.Load(GetConfig().GetPersonFolder(users->GetMainUID()), GetConfig().GetUserDataFolder());
        if (m_hWnd && news == TradeAccounts::Back)
            m_buckets.UpdateViews(tsid, true);
        else if (m_hWnd)
            m_buckets.OnDealStateChanged(tsid, news == TradeAccounts::Others);
    }

    CWnd* GetWindow() override { return m_hWnd ? this : nullptr; }

private:
    // Must be declared before the sender and the view, which are given a reference to it. It is
    // thus destroyed after them, and then writes changes still unsaved.
    CBucketOrderMgr m_store;
    CBucketSender m_sender{m_store};
    CVeltBucketWnd m_buckets{m_store, floatingInstance, CVeltBucketWnd::Form::Floating};
};

const CTradeWindows::Registration<COrderFolderDlg> registration{TradeWindowKind::OrderFolder};

}  // namespace
