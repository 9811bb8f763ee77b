#include "modules/trade/logic/OrdersUnderWay.h"

#include "modules/trade/logic/OrderSender.h"

using namespace std::chrono_literals;

namespace {

constexpr auto timeOfDoubleClick = 250ms;
constexpr auto timeToAnswer = 5s;   // after this time an order may be lost
constexpr auto shortWait = 500ms;   // after a longer wait, the user may click again before he notices the answer
constexpr auto timeToNotice = 1s;   // how long the user needs to notice a late answer
constexpr auto timeToKeep = 10min;  // time for which orders with an answer are remembered
constexpr auto timeToKeepOpen = 12h;

bool IsSameBusiness(const COrder& first, const COrder& second)
{
    return first.accountId == second.accountId && first.prodId == second.prodId && first.prodId2 == second.prodId2
           && first.GetLegSides() == second.GetLegSides() && first.userPrice == second.userPrice;
}

bool HasSamePrice(const COrder& first, const COrder& second)
{
    return first.priceType == second.priceType && first.price == second.price;
}

bool IsOneAtBroker(const COrder& first, const COrder& second, OrderAction action)
{
    return action == OrderAction::New ? first.cid == second.cid
                                      : first.accountId == second.accountId && first.oid == second.oid;
}

}  // namespace

COrdersUnderWay& OrdersUnderWay()
{
    static COrdersUnderWay orders;
    return orders;
}

COrdersUnderWay::State COrdersUnderWay::Find(const COrder& order, OrderAction action, Same same, const Press& press,
                                             Time now) const
{
    State state = State::None;
    for (const Entry& entry : m_entries) {
        const bool isSame =
            action != OrderAction::New
                ? IsOneAtBroker(entry.order, order, action)
                : IsSameBusiness(entry.order, order) && (same == Same::Side || HasSamePrice(entry.order, order));
        if (isSame && entry.action == action && entry.pressedAt)
            state = std::max(state, StateOf(entry, press, now));
    }
    return state;
}

const COrder* COrdersUnderWay::FindUnanswered(const COrder& order, Time now) const
{
    const auto found = std::ranges::find_if(m_entries, [&](const Entry& entry) {
        return entry.action == OrderAction::New && entry.pressedAt && IsUnanswered(entry, now)
               && IsSameBusiness(entry.order, order);
    });
    return found != m_entries.end() ? &found->order : nullptr;
}

bool COrdersUnderWay::IsUnderWay(const COrder& sent) const
{
    return std::ranges::any_of(m_entries, [&](const Entry& entry) {
        return entry.settledAt == Time::max() && entry.order.cid == sent.cid && entry.action == OrderAction::New;
    });
}

bool COrdersUnderWay::IsAnyUnderWay() const
{
    return std::ranges::count(m_entries, Time::max(), &Entry::settledAt) > 0;
}

void COrdersUnderWay::Begin(std::vector<COrder>& orders, OrderAction action, std::optional<Time> pressedAt, Time now)
{
    std::erase_if(m_entries, [&](const Entry& entry) {
        const bool isOpen = entry.order.sendState == SendState::Unknown || entry.order.keepsCid;
        return now - entry.begunAt > (isOpen ? timeToKeepOpen : timeToKeep);
    });
    std::set<CString> cids;
    for (COrder& order : orders) {
        bool isInDoubt = false;
        if (action == OrderAction::New) {
            const CString kept = order.keepsCid ? order.cid : pressedAt ? FindLostCid(order, cids) : CString();
            isInDoubt = !kept.empty() && !cids.contains(kept);
            order.cid = isInDoubt ? kept : COrderSender::NewCid();
            order.keepsCid = true;
            cids.insert(order.cid);
        }
        Entry& entry = m_entries.emplace_back(order, action, pressedAt, now);
        entry.order.sendState = SendState::Unknown;
        entry.isInDoubt = isInDoubt;
    }
}

void COrdersUnderWay::Leave(const OrderArray& orders, OrderAction action, Time now)
{
    for (const COrder* order : orders) {
        if (Entry* entry = FindEntry(*order, action))
            entry->leftAt = now;
    }
}

void COrdersUnderWay::Doubt(const COrder& order)
{
    if (Entry* entry = FindEntry(order, OrderAction::New))
        entry->isInDoubt = true;
}

void COrdersUnderWay::Settle(COrder& outcome, OrderAction action, Time now)
{
    Entry* const settled = FindEntry(outcome, action);
    if (!settled)
        return;
    settled->isInDoubt |= outcome.sendState == SendState::Unknown;
    outcome.keepsCid &= settled->isInDoubt;  // keeps the CID only if an earlier copy of the order may still arrive
    settled->order = outcome;
    settled->settledAt = now;
    std::erase_if(m_entries, [&](const Entry& earlier) {
        return &earlier != settled && earlier.action == action && IsOneAtBroker(earlier.order, outcome, action);
    });
    const auto place = std::ranges::find(m_entries, settled, [](Entry& entry) { return &entry; });
    m_entries.splice(m_entries.end(), m_entries, place);
}

void COrdersUnderWay::End(std::vector<COrder>& orders, OrderAction action, Time now)
{
    for (COrder& order : orders) {
        const Entry* entry = FindEntry(order, action);
        if (entry && entry->settledAt == Time::max()) {
            COrder unsent = order;
            unsent.sendState = SendState::NotSent;
            Settle(unsent, action, now);
            order.keepsCid = unsent.keepsCid;
        } else if (entry && action == OrderAction::New) {
            order = entry->order;
        }
    }
}

bool COrdersUnderWay::IsUnanswered(const Entry& entry, Time now)
{
    const bool isSettled = entry.settledAt != Time::max();
    return isSettled ? entry.order.sendState == SendState::Unknown : entry.leftAt < now - timeToAnswer;
}

COrdersUnderWay::State COrdersUnderWay::StateOf(const Entry& entry, const Press& press, Time now)
{
    if (press.seriesBeganAt < *entry.pressedAt + timeOfDoubleClick)
        return State::JustSent;
    if (IsUnanswered(entry, now))
        return State::Unanswered;
    if (entry.settledAt == Time::max())
        return entry.leftAt == Time::max() ? State::Asked : State::UnderWay;
    const bool hasWaited = entry.order.sendState == SendState::Accepted && entry.settledAt - entry.leftAt > shortWait;
    const bool isUnaware = press.seen < entry.settledAt || (hasWaited && press.at < entry.settledAt + timeToNotice);
    return isUnaware ? State::UnderWay : State::None;
}

// Finds the newest entry, because the same order may have been sent again while the first sending was waiting.
COrdersUnderWay::Entry* COrdersUnderWay::FindEntry(const COrder& order, OrderAction action)
{
    const auto isIt = [&](const Entry& entry) {
        return entry.action == action && IsOneAtBroker(entry.order, order, action);
    };
    const auto found = std::find_if(m_entries.rbegin(), m_entries.rend(), isIt);
    return found != m_entries.rend() ? &*found : nullptr;
}

// The CID of an equal order that the broker does not know, to be used again. Orders stored in a bucket have CIDs of
// their own.
CString COrdersUnderWay::FindLostCid(const COrder& order, const std::set<CString>& taken) const
{
    const auto found = std::ranges::find_if(m_entries, [&](const Entry& entry) {
        return entry.action == OrderAction::New && entry.pressedAt && entry.settledAt != Time::max()
               && entry.order.sendState != SendState::Unknown && entry.order.keepsCid && entry.order.bucketKey.empty()
               && !taken.contains(entry.order.cid) && IsSameBusiness(entry.order, order);
    });
    return found != m_entries.end() && order.bucketKey.empty() ? found->order.cid : CString();
}
