/*
 * Keeps a form from sending the same order twice by accident. MayFollow asks the user about
 * earlier orders that may be live, Send enters the new ones in m_underWay before it runs the
 * caller's function, and Settle takes each outcome and moves its order on to m_accepted, to
 * m_unanswered or out of the lists. The CID ties an outcome to its order. Outcomes that did not
 * reach Settle during the call are settled by Send itself and returned.
 */
#include "ui/trade/bars/Handover.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/OrderSender.h"
#include "modules/trade/logic/TradeFormatUtil.h"

#include <utility>

namespace {

constexpr UINT IDS_ASK_SECOND_ORDER = 45953;  // 前一筆委託尚無回應，可能已成立：%s ... 仍要另外送出 %s 嗎？

// Price and quantity don't count here.
bool IsSameBusiness(const COrder& first, const COrder& second)
{
    return first.accountId == second.accountId && first.prodId == second.prodId && first.prodId2 == second.prodId2
           && first.GetLegSides() == second.GetLegSides();
}

// While a purchase at 100 is under way, one at 101 is a second try under SameSide, but not under
// SamePrice.
bool IsSecondTry(const COrder& earlier, const COrder& order, CHandover::SecondTry secondTry)
{
    return IsSameBusiness(earlier, order)
           && (secondTry == CHandover::SecondTry::SameSide
               || (earlier.priceType == order.priceType && earlier.price == order.price));
}

}  // namespace

bool CHandover::IsUnderWay(const COrder& order, SecondTry secondTry) const
{
    const auto now = std::chrono::steady_clock::now();
    return std::ranges::any_of(m_underWay, [&](const UnderWay& earlier) {
        // After timeToAnswer an order no longer counts here, though it stays in m_underWay until
        // it is settled.
        return now - earlier.since < timeToAnswer && IsSecondTry(earlier, order, secondTry);
    });
}

bool CHandover::SeemsUnderWay(const COrder& order, SecondTry secondTry) const
{
    return IsUnderWay(order, secondTry) || std::ranges::any_of(m_accepted, [&](const Accepted& earlier) {
               return earlier.since > CSeenPicture::GetNoticedTime(earlier.timeToNotice)
                      && IsSecondTry(earlier, order, secondTry);
           });
}

bool CHandover::IsInDoubt(const COrder& order) const
{
    // m_unanswered also holds orders kept for their CID alone; their state is not Unknown, so they
    // raise no doubt.
    return std::ranges::any_of(m_unanswered, [&](const COrder& earlier) {
        return earlier.sendState == SendState::Unknown && IsSameBusiness(earlier, order);
    });
}

bool CHandover::MayFollow(std::span<const COrder> orders, CWnd& owner, SecondTry secondTry)
{
    if (FollowsMissedPress())
        return false;
    std::vector<CString> inDoubt, texts, nextTexts;
    const auto add = [&](const COrder& earlier) {
        inDoubt.push_back(earlier.cid);
        texts.push_back(CTradeFormatUtil::Describe(earlier));
    };
    // Unlike IsUnderWay, this has no time limit: an order that has waited longer than timeToAnswer
    // is asked about too.
    for (const COrder& earlier : m_underWay) {
        if (std::ranges::any_of(orders, [&](const COrder& order) { return IsSecondTry(earlier, order, secondTry); }))
            add(earlier);
    }
    for (const COrder& earlier : m_unanswered) {
        if (earlier.sendState == SendState::Unknown
            && std::ranges::any_of(orders, std::bind_front(IsSameBusiness, earlier)))
            add(earlier);
    }
    if (inDoubt.empty())
        return true;
    std::ranges::transform(orders, std::back_inserter(nextTexts), CTradeFormatUtil::Describe);
    if (!AskUser(&owner, Format(LoadString(IDS_ASK_SECOND_ORDER), Join(texts, "\n"), Join(nextTexts, "\n"))))
        return false;
    // Goes by the CIDs noted before the question, because the lists may change while it is open.
    // Once forgotten, these orders neither hold up Send nor pass their CIDs on to the new ones.
    const auto isTold = [&](const COrder& earlier) { return std::ranges::count(inDoubt, earlier.cid) > 0; };
    std::erase_if(m_underWay, isTold);
    std::erase_if(m_unanswered, isTold);
    return true;
}

std::vector<COrder> CHandover::Send(std::span<COrder> orders, const std::function<void()>& send)
{
    // One such order holds back the whole group, and `send` is not called.
    if (std::ranges::any_of(
            orders, [&](const COrder& order) { return IsUnderWay(order, SecondTry::SamePrice) || IsInDoubt(order); }))
        return {};
    for (COrder& order : orders) {
        // Should a lost copy still arrive, the broker counts both as one order.
        const auto lost = std::ranges::find_if(m_unanswered, std::bind_front(IsSameBusiness, order));
        order.keepsCid = lost != m_unanswered.end();
        order.cid = order.keepsCid ? lost->cid : COrderSender::NewCid();
        // A CID is taken over once, so two similar orders in one group don't share it.
        if (order.keepsCid)
            m_unanswered.erase(lost);
    }
    for (COrder& order : orders) {
        // The copy is made before keepsCid is set for every order. Settle can thus tell from the
        // copy whether the CID is new or was taken over.
        m_underWay.push_back({order});
        order.keepsCid = true;
    }

    send();

    std::vector<COrder> untold;
    for (const COrder& order : orders) {
        // An order that Settle was told of during the call is no longer in m_underWay and is left
        // out.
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
    if (underWay != m_underWay.end() && outcome.sendState == SendState::Accepted) {
        const auto now = std::chrono::steady_clock::now();
        const bool hasWaited = now - underWay->pressedAt > CSeenPicture::timeToAim;  // then he presses on
        std::erase_if(m_accepted, [&](const Accepted& earlier) { return now - earlier.since > timeToAnswer; });
        m_accepted.push_back({*underWay, now, hasWaited ? CSeenPicture::timeToAim : CSeenPicture::timeToReact});
    }
    // Invalidates `underWay`, so whatever is needed from that entry has to be read above.
    const bool isOurs = std::erase_if(m_underWay, isMeant) + std::erase_if(m_unanswered, isMeant) > 0;
    if (isOurs && !isOver && (outcome.sendState == SendState::Unknown || outcome.keepsCid))
        m_unanswered.push_back(outcome);
    return isOurs;
}
