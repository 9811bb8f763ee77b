#include "trade/frame/RecordedSender.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"

namespace {

constexpr UINT IDS_NOT_RECORDED = 48864;       // 無法儲存暫存委託，委託未送出
constexpr UINT IDS_DELETED_MEANWHILE = 48868;  // 確認期間委託已被刪除，全部未送出

COrder AsLocked(COrder order)
{
    order.sendState = SendState::Unknown;
    return order;
}

}  // namespace

const MessageMap CRecordedSender::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_ORDERS_LOOKED_UP, &CRecordedSender::OnOrdersLookedUp},
                                                 {WM_LOGIN_EVENT, &CRecordedSender::OnLoginEvent},
                                             }};

CRecordedSender::CRecordedSender(CWnd* parent)
    : m_lookUps(*DealMgr(), {})
{
    CreateMessageWindow(parent);
    m_lookUps.CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
}

CRecordedSender::~CRecordedSender()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

TradeSend CRecordedSender::SendLocked(std::vector<COrder>& orders, CWnd& owner, COrderGate::Asks asks, const Lock& lock)
{
    std::set<CString> keptCids;
    for (COrder& order : orders) {
        DealMgr()->GetOrderTDate(&order);
        order.ResetNewOrderResData();
        order.sendState = SendState::NotSent;
        if (!order.keepsCid || !keptCids.insert(order.cid).second)
            order.cid = COrderSender::NewCid();
        order.keepsCid = true;
        m_underWay[order.cid].reset();
    }
    std::vector<COrder> locked;
    std::ranges::transform(orders, std::back_inserter(locked), AsLocked);

    const HWND self = m_hWnd, ownerWindow = owner.m_hWnd;
    const bool isRecorded = lock(locked);
    const auto findDeleted = [&]() -> std::optional<CString> {
        if (std::ranges::all_of(locked, [&](const COrder& order) { return IsLocked(order.cid); }))
            return std::nullopt;
        return LoadString(IDS_DELETED_MEANWHILE);
    };
    std::optional<COrderTicket> ticket =
        isRecorded ? COrderGate::Admit(owner, CTradeUtility::ArrayOf(orders), AUTH_OPTION::New, {}, asks)
                   : std::nullopt;
    const TradeSend sent = ticket ? SendTradeOrders(std::move(*ticket), nullptr, findDeleted) : TradeSend();
    for (COrder& order : orders)
        order.keepsCid = order.keepsCid && keptCids.contains(order.cid);
    if (!IsWindow(self))
        return sent;
    std::vector<COrder> unsettled;
    for (COrder& order : orders) {
        const auto underWay = m_underWay.extract(order.cid);
        if (underWay && underWay.mapped())
            order = *underWay.mapped();
        else if (underWay)
            unsettled.push_back(order);
    }
    for (const COrder& order : unsettled) {
        if (order.sendState == SendState::Unknown && m_lookUps.CanBeLookedUp(order))  // else after the next login
            m_lookedUp.insert(order.cid);
    }
    Settle(unsettled);
    if (!isRecorded)
        ShowMessageBoxById(FromHandle(ownerWindow), IDS_NOT_RECORDED);
    return sent;
}

void CRecordedSender::LookUp(const std::vector<COrder>& locked)
{
    std::vector<COrder> unanswered;
    std::ranges::copy_if(locked, std::back_inserter(unanswered), [&](const COrder& order) {
        return order.sendState == SendState::Unknown && !m_underWay.contains(order.cid)
               && m_lookUps.CanBeLookedUp(order) && m_lookedUp.insert(order.cid).second;
    });
    if (!unanswered.empty())
        m_lookUps.StartLookUp(CTradeUtility::ArrayOf(unanswered), {});
}

void CRecordedSender::OnOrdersLookedUp(const OrderArray* orders)
{
    std::vector<COrder> outcomes;
    for (const COrder* order : *orders) {
        outcomes.push_back(*order);
        if (order->sendState == SendState::Unknown)
            continue;
        m_lookedUp.erase(order->cid);
        if (const auto underWay = m_underWay.find(order->cid); underWay != m_underWay.end())
            underWay->second = *order;
    }
    Settle(outcomes);
}

// A logout ends the look-ups that are under way, without a word of it.
void CRecordedSender::OnLoginEvent(int kind, const VELS_NOTIFY*)
{
    if (kind == VelsNotify::TradeStatus)
        m_lookedUp.clear();
}
