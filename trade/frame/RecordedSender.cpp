/*
 * Sends stored orders in such a way that the store holds them as locked before the broker gets
 * them, and afterwards passes on what became of them. SendLocked does the sending and LookUp asks
 * about orders that were left without an answer; both paths end in TakeOutcomes, which hands the
 * results to the derived class through Settle. The set m_lookedUp connects the two paths and keeps
 * LookUp from asking again about an order while a question is open.
 */
#include "trade/frame/RecordedSender.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"

namespace {

constexpr UINT IDS_NOT_RECORDED = 48864;       // 無法儲存暫存委託，委託未送出
constexpr UINT IDS_DELETED_MEANWHILE = 48868;  // 確認期間委託已被刪除，全部未送出

}  // namespace

const MessageMap CRecordedSender::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_ORDERS_LOOKED_UP, &CRecordedSender::OnOrdersLookedUp},
                                                 {WM_LOGIN_EVENT, &CRecordedSender::OnLoginEvent},
                                             }};

CRecordedSender::CRecordedSender(CWnd* parent)
    : m_lookUps(*DealMgr(), {})
{
    // The window must exist before AddNotifyWnd, which gets its handle.
    CreateMessageWindow(parent);
    m_lookUps.CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
}

CRecordedSender::~CRecordedSender()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

TradeSend CRecordedSender::SendLocked(COrderTicket ticket, const Lock& lock)
{
    std::vector<COrder> locked = ticket.GetOrders();
    // These copies go into the store, not to the broker. Their state Unknown is what LookUp
    // selects by, so an order whose sending is cut off can still be asked about.
    for (COrder& order : locked) {
        DealMgr()->GetOrderTDate(&order);
        order.ResetNewOrderResData();
        order.sendState = SendState::Unknown;
    }
    bool isRecorded = false;
    const auto findProblem = [&]() -> std::optional<CString> {
        // The first call stores the locked orders; later calls only check that all of them are
        // still there.
        if (std::exchange(isRecorded, true)) {
            const bool areThere = std::ranges::all_of(locked, [&](const COrder& order) { return IsLocked(order.cid); });
            return areThere ? std::nullopt : std::optional(LoadString(IDS_DELETED_MEANWHILE));
        }
        return lock(locked) ? std::nullopt : std::optional(LoadString(IDS_NOT_RECORDED));
    };
    // Messages are served during the sending, so this object may be gone afterwards. Members may
    // be used only if the window still exists.
    const HWND self = m_hWnd;
    const TradeSend sent = SendTradeOrders(std::move(ticket), nullptr, findProblem);
    if (IsWindow(self))
        TakeOutcomes(sent.orders);
    return sent;
}

void CRecordedSender::LookUp(const std::vector<COrder>& locked)
{
    std::vector<COrder> unanswered;
    // The insertion comes last, so a CID enters the set only if the order passes the other tests.
    std::ranges::copy_if(locked, std::back_inserter(unanswered), [&](const COrder& order) {
        return order.sendState == SendState::Unknown && !OrdersUnderWay().IsUnderWay(order)
               && m_lookUps.CanBeLookedUp(order) && m_lookedUp.insert(order.cid).second;
    });
    if (!unanswered.empty())
        m_lookUps.StartLookUp(CTradeUtility::ArrayOf(unanswered), {});
}

void CRecordedSender::OnOrdersLookedUp(const OrderArray* orders)
{
    TakeOutcomes(CTradeUtility::DupOrderArray(*orders));
}

// Stores what has become of the orders. While the broker is being asked about an order without an answer, m_lookedUp
// contains its CID.
void CRecordedSender::TakeOutcomes(const std::vector<COrder>& outcomes)
{
    for (const COrder& order : outcomes) {
        if (IsUnanswered(order.sendState) && m_lookUps.CanBeLookedUp(order))
            m_lookedUp.insert(order.cid);
        else
            m_lookedUp.erase(order.cid);
    }
    Settle(outcomes);
}

// After a logout no look-up reports back, so m_lookedUp is emptied.
void CRecordedSender::OnLoginEvent(int kind, const VELS_NOTIFY*)
{
    if (kind == VelsNotify::TradeStatus)
        m_lookedUp.clear();
}
