#include "trade/frame/SendOrders.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/windows/Wnd.h"

#include <set>

namespace {

constexpr UINT IDS_TRADING_PAUSE = 37021;  // 暫停交易時間

// Marks an owner as sending for as long as it lives.
class CSendingOwner {
public:
    explicit CSendingOwner(HWND owner)
        : m_owner(owner)
        , m_isFirst(!owner || s_owners.insert(owner).second)
    {
        ++s_count;
    }
    CSendingOwner(const CSendingOwner&) = delete;
    ~CSendingOwner()
    {
        if (m_isFirst)
            s_owners.erase(m_owner);
        --s_count;
    }

    bool IsFirst() const { return m_isFirst; }
    static bool AreThereAny() { return s_count > 0; }

private:
    static inline std::set<HWND> s_owners;
    static inline int s_count = 0;

    const HWND m_owner;
    const bool m_isFirst;
};

// What is no product at all has no dates either; the checks have a better word for that.
bool FallsIntoPause(COrder* order)
{
    return !DealMgr()->GetOrderTDate(order) && COrderUtil::IsValidSymbol(order->prodId)
           && DealMgr()->TradeConnState(order->serviceId) == ConnState::In;
}

}  // namespace

TradeSend SendTradeOrders(const OrderArray& orders, int auth, CWnd* owner, CWnd* resultWnd, BOOL noConfirm)
{
    const CSendingOwner sending(HandleOf(owner));
    if (!sending.IsFirst() || orders.empty())
        return {};
    if (auth == AUTH_OPTION::New && std::ranges::any_of(orders, FallsIntoPause)) {
        TradeLog().Info("CViewTradeM CHECK_STOP {}", LoadString(IDS_TRADING_PAUSE));
        ShowMessageBoxById(owner, IDS_TRADING_PAUSE);
        return {};
    }

    const OrderArray originals = orders;
    std::vector<COrder> copies = CTradeUtility::DupOrderArray(originals);
    // An outcome of an earlier sending must not pass for this one's; only "unknown" stays, as the lock that it is.
    for (COrder& copy : copies) {
        if (copy.sendState != SendState::Unknown) {
            copy.ResetNewOrderResData();
            copy.sendState = SendState::NotSent;
        }
    }
    const int handed = DealMgr()->SendOrder(CTradeUtility::ArrayOf(copies), auth, nullptr, owner, resultWnd, noConfirm);
    for (std::size_t i = 0; i < copies.size(); ++i)
        *originals[i] = copies[i];
    const auto count = [&](SendState state) {
        return handed ? static_cast<int>(std::ranges::count(copies, state, &COrder::sendState)) : 0;
    };
    return {handed, count(SendState::Accepted), count(SendState::Unknown)};
}

bool AreOrdersUnderWay()
{
    return CSendingOwner::AreThereAny();
}

BOOL NoConfirmFor(const OrderArray& orders)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    return settings && std::ranges::any_of(orders, [&](const COrder* order) {
               return settings->SkipsConfirmation(order->dealType);
           });
}
