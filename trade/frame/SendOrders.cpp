#include "trade/frame/SendOrders.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/windows/Seen.h"
#include "platform/windows/Wnd.h"

namespace {

constexpr UINT IDS_TRADING_PAUSE = 37021;  // 暫停交易時間

// True while the market has a pause, so that the order would have no trade date.
bool FallsIntoPause(COrder& order)
{
    return !DealMgr()->GetOrderTDate(&order);
}

}  // namespace

TradeSend SendTradeOrders(COrderTicket ticket, CWnd* resultWnd, const OrderCheck& check)
{
    CWnd* const owner = ticket.GetWindow();
    std::vector<COrder> orders = ticket.GetOrders();
    const auto findProblem = [&]() -> std::optional<CString> {
        if (ticket.GetAuth() != AUTH_OPTION::New || std::ranges::none_of(orders, FallsIntoPause))
            return check ? check() : std::nullopt;
        TradeLog().Info("CViewTradeM CHECK_STOP {}", LoadString(IDS_TRADING_PAUSE));
        return LoadString(IDS_TRADING_PAUSE);
    };
    // Deletes the results of an earlier attempt, which could be taken for those of this one. An order in the state
    // "Unknown" keeps it, and stays locked.
    for (COrder& order : orders) {
        if (order.sendState != SendState::Unknown) {
            order.ResetNewOrderResData();
            order.sendState = SendState::NotSent;
        }
    }
    const int handed = DealMgr()->SendOrder(CTradeUtility::ArrayOf(orders), ticket.GetAuth(), nullptr, owner, resultWnd,
                                            ticket.IsConfirmed(), findProblem);
    if (handed)
        // Orders that the caller sends after this one are no longer caused by the user's press.
        s_isSetOffByUser = false;
    ticket.TellOutcomes(orders);
    if (handed && owner && ticket.GetAuth() == AUTH_OPTION::New)
        DealMgr()->NoteSent(CTradeUtility::ArrayOf(orders));
    const auto count = [&](SendState state) {
        return handed ? static_cast<int>(std::ranges::count(orders, state, &COrder::sendState)) : 0;
    };
    return {handed, count(SendState::Accepted), count(SendState::Unknown), std::move(orders)};
}
