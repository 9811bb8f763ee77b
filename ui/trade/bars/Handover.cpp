#include "ui/trade/bars/Handover.h"

#include "modules/trade/logic/OrderSender.h"

#include <utility>

namespace {

bool IsSameBusiness(const COrder& first, const COrder& second)
{
    return first.accountId == second.accountId && first.prodId == second.prodId && first.prodId2 == second.prodId2
           && first.GetLegSides() == second.GetLegSides();
}

}  // namespace

bool CHandover::IsUnderWay(const COrder& order, SecondTry secondTry) const
{
    return std::ranges::any_of(m_underWay, [&](const COrder& earlier) {
        return IsSameBusiness(earlier, order)
               && (secondTry == SecondTry::SameSide
                   || (earlier.priceType == order.priceType && earlier.price == order.price));
    });
}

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

std::vector<COrder> CHandover::Send(std::span<COrder> orders, const std::function<void()>& send)
{
    if (std::ranges::any_of(
            orders, [&](const COrder& order) { return IsUnderWay(order, SecondTry::SamePrice) || IsInDoubt(order); }))
        return {};
    for (COrder& order : orders) {
        // Should a lost copy still arrive, the broker counts both as one order.
        const auto lost = std::ranges::find_if(m_unanswered, std::bind_front(IsSameBusiness, order));
        order.keepsCid = lost != m_unanswered.end();
        order.cid = order.keepsCid ? lost->cid : COrderSender::NewCid();
        if (order.keepsCid)
            m_unanswered.erase(lost);
    }
    m_underWay.insert(m_underWay.end(), orders.begin(), orders.end());
    for (COrder& order : orders)
        order.keepsCid = true;

    send();

    std::vector<COrder> untold;
    for (const COrder& order : orders) {
        if (std::ranges::count(m_underWay, order.cid, &COrder::cid) > 0 && Settle(order))
            untold.push_back(order);
    }
    return untold;
}

bool CHandover::Settle(const COrder& outcome)
{
    const auto isMeant = [&](const COrder& order) { return order.cid == outcome.cid; };
    const auto underWay = std::ranges::find_if(m_underWay, isMeant);
    // A refusal settles a CID that was never in doubt.
    const bool isOver = underWay != m_underWay.end() && !underWay->keepsCid && outcome.sendState == SendState::Refused;
    const bool isOurs = std::erase_if(m_underWay, isMeant) + std::erase_if(m_unanswered, isMeant) > 0;
    if (isOurs && !isOver && (outcome.sendState == SendState::Unknown || outcome.keepsCid))
        m_unanswered.push_back(outcome);
    return isOurs;
}
