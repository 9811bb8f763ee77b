#include "trade/bucket/BucketSender.h"

#include "modules/trade/logic/DealMgr.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/StoredOrders.h"
#include "ui/trade/bars/OrderDraft.h"

CBucketSender::CBucketSender(CBucketOrderMgr& store)
    : m_store(store)
{
    s_sender = this;
}

TradeSend CBucketSender::Send(cstr tabKey, COrderTicket ticket)
{
    return SendLocked(std::move(ticket), [&](const std::vector<COrder>& locked) {
        const CBucketTabItem* tab = m_store.FindTab(tabKey);
        const auto isFree = [&](const COrder& order) {
            const COrder* stored = tab ? tab->FindOrder(order.bucketKey) : nullptr;
            return stored && stored->sendState != SendState::Unknown;
        };
        // Sends nothing if another window has just sent or removed one of these orders.
        if (!std::ranges::all_of(locked, isFree))
            return false;
        for (const COrder& order : locked)
            m_store.ReplaceOrder({}, tabKey, order);
        return m_store.Save();
    });
}

void CBucketSender::LookUpUnanswered(cstr tabKey)
{
    const CBucketTabItem* tab = m_store.FindTab(tabKey);
    if (!tab)
        return;
    std::vector<COrder> usable;
    std::ranges::copy_if(tab->GetOrders(), std::back_inserter(usable), IsUsable);
    std::ranges::for_each(usable, CompleteFromCodes);
    LookUp(usable);
}

void CBucketSender::Settle(const std::vector<COrder>& outcomes)
{
    for (const COrder& outcome : outcomes)
        Settle(outcome);
    m_store.Save();
}

bool CBucketSender::IsLocked(cstr cid) const
{
    return std::ranges::any_of(m_store.GetAllTabs(), [&](const auto& tab) {
        return std::ranges::any_of(tab->GetOrders(), [&](const COrder& order) {
            return order.sendState == SendState::Unknown && order.cid == cid;
        });
    });
}

void CBucketSender::Settle(const COrder& outcome)
{
    for (const auto& tab : m_store.GetAllTabs()) {
        std::vector<COrder> waiting;
        std::ranges::copy_if(tab->GetOrders(), std::back_inserter(waiting), [&](const COrder& order) {
            return IsUnanswered(order.sendState) && order.cid == outcome.cid;
        });
        for (COrder& order : waiting) {
            const bool isAccepted = outcome.sendState == SendState::Accepted;
            // The user may have changed an order that the broker did not list. The row is then another order, and
            // stays.
            const bool isChanged = order.sendState == SendState::Missing && !HasSameTerms(order, outcome);
            order.sendState = isAccepted || isChanged ? SendState::NotSent : outcome.sendState;
            order.resultText = isAccepted ? CString() : outcome.resultText;
            // Unticks an accepted order, so that it is sent again only when the user ticks it. It then counts as begun
            // on the day on which it was sent.
            order.isTicked &= outcome.isTicked && !isAccepted;
            if (isAccepted)
                order.readyDay = DealMgr()->GetMarketDay(order);
            if (isAccepted && !isChanged && !tab->KeepsOrdersNow())
                m_store.RemoveOrder({}, tab->key, order.bucketKey);
            else
                m_store.ReplaceOrder({}, tab->key, order);
        }
    }
}
