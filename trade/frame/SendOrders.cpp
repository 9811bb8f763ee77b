#include "trade/frame/SendOrders.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/windows/Wnd.h"

#include <set>

namespace {

constexpr UINT IDS_TRADING_PAUSE = 37021;  // 暫停交易時間
constexpr UINT IDS_STILL_SENDING = 22612;  // 前一筆委託尚未回覆，本次並未送出

// Leaves out what is being sent already, and marks the rest for as long as it lives.
class CSending {
public:
    CSending(const OrderArray& orders, int auth, HWND owner)
    {
        std::set<CString> marks;
        for (COrder* order : orders) {
            const CString mark = MarkOf(*order, auth, owner);
            if (!s_marks.contains(mark)) {
                m_orders.push_back(order);
                marks.insert(mark);
            }
        }
        marks.erase("");
        s_marks.insert(marks.begin(), marks.end());
        m_marks = std::move(marks);
        ++s_count;
    }
    CSending(const CSending&) = delete;
    ~CSending()
    {
        for (cstr mark : m_marks)
            s_marks.erase(mark);
        --s_count;
    }

    const OrderArray& GetOrders() const { return m_orders; }
    static bool AreThereAny() { return s_count > 0; }

private:
    static CString MarkOf(const COrder& order, int auth, HWND owner)
    {
        if (auth != AUTH_OPTION::New)
            return fmt::format("change {} {} {}", auth, order.accountId, order.oid);
        if (order.keepsCid)
            return "cid " + order.cid;
        return owner ? fmt::format("new {} {} {} {} {} {} {}", owner.GetNumber(), order.accountId, order.prodId,
                                   order.prodId2, order.bs, order.vol, order.price)
                     : CString();
    }

    static inline std::set<CString> s_marks;
    static inline int s_count = 0;

    std::set<CString> m_marks;
    OrderArray m_orders;
};

// What is no product at all has no dates either; the checks have a better word for that.
bool FallsIntoPause(COrder* order)
{
    return !DealMgr()->GetOrderTDate(order) && COrderUtil::IsValidSymbol(order->prodId)
           && DealMgr()->TradeConnState(order->serviceId) == ConnState::In;
}

}  // namespace

TradeSend SendTradeOrders(COrderTicket ticket, CWnd* resultWnd, const OrderCheck& check)
{
    const int auth = ticket.GetAuth();
    CWnd* const owner = ticket.GetWindow();
    std::vector<COrder> copies = ticket.GetOrders();
    const CSending sending(CTradeUtility::ArrayOf(copies), auth, HandleOf(owner));
    const OrderArray& orders = sending.GetOrders();
    if (orders.empty()) {
        constexpr int changes[] = {AUTH_OPTION::ChangeQuantity, AUTH_OPTION::ChangePrice,
                                   AUTH_OPTION::ChangeStockPrice};
        if (!copies.empty() && std::ranges::count(changes, auth) > 0)
            ShowMessageBoxById(owner, IDS_STILL_SENDING);
        return {};
    }
    if (auth == AUTH_OPTION::New && std::ranges::any_of(orders, FallsIntoPause)) {
        TradeLog().Info("CViewTradeM CHECK_STOP {}", LoadString(IDS_TRADING_PAUSE));
        ShowMessageBoxById(owner, IDS_TRADING_PAUSE);
        return {};
    }

    // An outcome of an earlier sending must not pass for this one's; only "unknown" stays, as the lock that it is.
    for (COrder* order : orders) {
        if (order->sendState != SendState::Unknown) {
            order->ResetNewOrderResData();
            order->sendState = SendState::NotSent;
        }
    }
    const int handed = DealMgr()->SendOrder(orders, auth, nullptr, owner, resultWnd, ticket.IsConfirmed(), check);
    ticket.TellOutcomes(copies);
    const auto count = [&](SendState state) {
        return handed ? static_cast<int>(
                   std::ranges::count_if(orders, [&](const COrder* order) { return order->sendState == state; }))
                      : 0;
    };
    return {handed, count(SendState::Accepted), count(SendState::Unknown), std::move(copies)};
}

bool AreOrdersUnderWay()
{
    return CSending::AreThereAny();
}
