#include "ui/trade/bars/Handover.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/windows/Messages.h"

#include <utility>

namespace {

bool IsSameBusiness(const COrder& first, const COrder& second)
{
    return first.accountId == second.accountId && first.prodId == second.prodId && first.prodId2 == second.prodId2
           && first.GetLegSides() == second.GetLegSides();
}

bool IsOpenCase(const COrder& order)
{
    return order.sendState == SendState::Unknown || order.keepsCid;
}

}  // namespace

bool CHandover::IsInDoubt(const COrder& order) const
{
    return std::ranges::any_of(m_unanswered, [&](const COrder& earlier) {
        return earlier.sendState == SendState::Unknown && IsSameBusiness(earlier, order);
    });
}

void CHandover::ForgetDoubts()
{
    std::erase_if(m_unanswered, [](const COrder& order) { return order.sendState == SendState::Unknown; });
}

void CHandover::Send(std::vector<COrder>& orders, HWND receiver)
{
    OrderArray array = CTradeUtility::ArrayOf(orders);
    Send(orders, [&] { ::SendMessage(receiver, WM_TRADE_FRAME, TradeFrame::SendOrders, ToParam(&array)); });
}

void CHandover::Send(std::span<COrder> orders, const std::function<void()>& send)
{
    if (m_isUnderWay || std::ranges::any_of(orders, [&](const COrder& order) { return IsInDoubt(order); }))
        return;
    // Should a lost copy still arrive, the broker counts both as one order.
    for (COrder& order : orders) {
        const auto lost = std::ranges::find_if(m_unanswered, std::bind_front(IsSameBusiness, order));
        if (lost != m_unanswered.end()) {
            order.cid = lost->cid;
            order.keepsCid = true;
            m_unanswered.erase(lost);
        }
    }

    m_isUnderWay = true;
    send();
    m_isUnderWay = false;

    for (COrder& order : orders) {
        for (const COrder& settled : m_settledMeanwhile) {
            if (order.sendState == SendState::Unknown && settled.cid == order.cid)
                order = settled;
        }
        if (IsOpenCase(order))
            m_unanswered.push_back(order);
    }
    m_settledMeanwhile.clear();
}

bool CHandover::Settle(const COrder& lookedUp)
{
    const auto earlier = std::ranges::find(m_unanswered, lookedUp.cid, &COrder::cid);
    if (earlier == m_unanswered.end()) {
        if (m_isUnderWay)
            m_settledMeanwhile.push_back(lookedUp);
        return false;
    }
    if (IsOpenCase(lookedUp))
        *earlier = lookedUp;
    else
        m_unanswered.erase(earlier);
    return true;
}
