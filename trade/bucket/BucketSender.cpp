#include "trade/bucket/BucketSender.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/StoredOrders.h"

namespace {

constexpr UINT IDS_NOT_RECORDED = 48864;  // 無法儲存暫存匣，委託未送出

// The broker is asked for the orders of the day; of an earlier one he would say that he has none.
bool CanBeLookedUp(const COrder& order)
{
    COrder today = order;
    return order.sendState == SendState::Unknown && IsUsable(order) && DealMgr()->GetOrderTDate(&today)
           && today.tradeDate == order.tradeDate;
}

COrder Locked(COrder order)
{
    order.ResetNewOrderResData();
    order.sendState = SendState::Unknown;
    return order;
}

}  // namespace

const MessageMap CBucketSender::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_ORDERS_LOOKED_UP, &CBucketSender::OnOrdersLookedUp},
                                           }};

CBucketSender::CBucketSender(CBucketOrderMgr& store)
    : m_store(store)
    , m_lookUps(*DealMgr(), {})
{
    s_sender = this;
    CreateMessageWindow();
    m_lookUps.CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
}

CBucketSender::~CBucketSender()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    s_sender = nullptr;
}

TradeSend CBucketSender::Send(cstr tabKey, const std::vector<CString>& orderKeys, CWnd& owner, BOOL noConfirm)
{
    const CBucketTabItem* tab = m_store.FindTab(tabKey);
    std::vector<COrder> orders;
    std::set<CString> keptCids;
    for (cstr key : orderKeys) {
        const COrder* stored = tab ? tab->FindOrder(key) : nullptr;
        if (!stored || stored->sendState == SendState::Unknown)
            return {};
        COrder& order = orders.emplace_back(*stored);
        CompleteFromCodes(order);
        DealMgr()->GetOrderTDate(&order);
        order.ResetNewOrderResData();
        order.sendState = SendState::NotSent;
        if (!order.keepsCid || !keptCids.insert(order.cid).second)
            order.cid = COrderSender::NewCid();
        order.keepsCid = true;
        m_awaitedCids.insert(order.cid);
    }
    for (const COrder& order : orders)
        m_store.ReplaceOrder({}, tabKey, Locked(order));

    const HWND self = m_hWnd, ownerWindow = owner.m_hWnd;
    const bool isRecorded = m_store.Save();
    const TradeSend sent =
        isRecorded ? SendTradeOrders(CTradeUtility::ArrayOf(orders), AUTH_OPTION::New, &owner, nullptr, noConfirm)
                   : TradeSend();
    if (!IsWindow(self))
        return sent;
    for (COrder& order : orders) {
        order.keepsCid = order.keepsCid && keptCids.contains(order.cid);
        Settle(order);
    }
    m_store.Save();
    if (!isRecorded)
        ShowMessageBoxById(FromHandle(ownerWindow), IDS_NOT_RECORDED);
    return sent;
}

void CBucketSender::LookUpUnanswered(cstr tabKey)
{
    const CBucketTabItem* tab = m_store.FindTab(tabKey);
    if (!tab)
        return;
    std::vector<COrder> unanswered;
    for (const COrder& order : tab->GetOrders()) {
        if (CanBeLookedUp(order) && m_awaitedCids.insert(order.cid).second)
            CompleteFromCodes(unanswered.emplace_back(order));
    }
    if (!unanswered.empty())
        m_lookUps.StartLookUp(CTradeUtility::ArrayOf(unanswered), {});
}

void CBucketSender::OnOrdersLookedUp(const OrderArray* orders)
{
    for (const COrder* order : *orders)
        Settle(*order);
}

// Only what is still locked is touched: a look-up may have ended before the sending returned.
void CBucketSender::Settle(const COrder& outcome)
{
    if (outcome.sendState != SendState::Unknown)
        m_awaitedCids.erase(outcome.cid);
    for (const auto& tab : m_store.GetAllTabs()) {
        std::vector<COrder> waiting;
        std::ranges::copy_if(tab->GetOrders(), std::back_inserter(waiting), [&](const COrder& order) {
            return order.sendState == SendState::Unknown && order.cid == outcome.cid;
        });
        for (COrder& order : waiting) {
            const bool isAccepted = outcome.sendState == SendState::Accepted;
            order.sendState = isAccepted ? SendState::NotSent : outcome.sendState;
            order.resultText = isAccepted ? CString() : outcome.resultText;
            order.keepsCid = !isAccepted && outcome.keepsCid;
            if (isAccepted && !tab->keepsOrders)
                m_store.RemoveOrder({}, tab->key, order.bucketKey);
            else
                m_store.ReplaceOrder({}, tab->key, order);
        }
    }
}
