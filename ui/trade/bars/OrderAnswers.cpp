/*
 * Turns the broker's answers to a form's orders into the one message that the user sees. Await
 * notes the CIDs of the pieces being sent, Take picks the answers to them and combines equal ones,
 * Tell decides whether an answer may replace the one shown, and GetNotice words it. m_awaited
 * covers earlier orders too, while m_last stands for the latest, so a late answer is still taken
 * but can't hide that of a later order.
 */
#include "ui/trade/bars/OrderAnswers.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "ui/trade/bars/OrderDraft.h"

using Words = CTradeFormatUtil;

namespace {

constexpr UINT IDS_ACCEPTED = 45635;           // 委託成功 %s：%s
constexpr UINT IDS_WAITS_FOR_OPENING = 45645;  // 預約單 %s：%s
constexpr UINT IDS_REFUSED = 45636;            // 委託失敗：%s
constexpr UINT IDS_OTHER_REFUSED = 45950;      // %s 委託失敗：%s

}  // namespace

void COrderAnswers::Await(const std::vector<COrder>& pieces)
{
    // Drops even a refusal, which LeaveLast would keep. Earlier CIDs stay in m_awaited.
    ForgetLast();
    for (const COrder& piece : pieces)
        m_last.cids.insert(piece.cid);
    m_awaited.insert(m_last.cids.begin(), m_last.cids.end());
}

void COrderAnswers::LeaveLast()
{
    m_last.cids.clear();
    if (m_last.told && m_last.told->sendState == SendState::Accepted)
        m_last.told.reset();
}

std::vector<COrder> COrderAnswers::Take(const std::vector<COrder>& pieces)
{
    // The map sorts by this key, and false comes before true, so accepted orders are first. Pieces
    // of 1000 and 1000 accepted and 500 refused become two orders, 2000 and then 500.
    std::map<std::tuple<bool, SendState, CString>, COrder> outcomes;
    for (const COrder& piece : pieces) {
        if (!m_awaited.contains(piece.cid))  // another form has sent this piece, or its answer has come before
            continue;
        // A piece without an answer stays awaited, so that a later look-up can still report it.
        if (!IsUnanswered(piece.sendState))
            m_awaited.erase(piece.cid);
        const bool isAccepted = piece.sendState == SendState::Accepted;
        COrder& outcome = outcomes[{!isAccepted, piece.sendState, isAccepted ? CString() : piece.resultText}];
        // The assignment below overwrites the sum so far, so it is saved first and added again.
        const int before = outcome.vol;
        (outcome = piece).vol += before;
    }
    const auto orders = std::views::values(outcomes);
    return {orders.begin(), orders.end()};
}

void COrderAnswers::Tell(const COrder& answered)
{
    // After the user's next entry the CIDs are empty, and an answer to an earlier order may be
    // shown again.
    const bool isLaterOneTold = !IsOfLast(answered) && !m_last.cids.empty() && m_last.told;
    // An unknown outcome is no news, nor is a failure without a text.
    const bool hasNews = answered.sendState == SendState::Accepted
                         || (answered.sendState != SendState::Unknown && !answered.resultText.empty());
    if (hasNews && !isLaterOneTold)
        m_last.told = answered;
}

COrderAnswers::Notice COrderAnswers::GetNotice(const COrder& inForm) const
{
    if (!m_last.told)
        return {};
    const COrder& told = *m_last.told;
    const CString order = Words::Describe(told);
    if (told.sendState == SendState::Accepted)
        return {Format(LoadString(told.isPreOrder ? IDS_WAITS_FOR_OPENING : IDS_ACCEPTED), told.orderNo, order)};
    if (told.sendState == SendState::Missing)
        return {order + "　" + told.resultText, true};
    return {HasSameTerms(told, inForm) ? Format(LoadString(IDS_REFUSED), told.resultText)
                                       : Format(LoadString(IDS_OTHER_REFUSED), order, told.resultText),
            true};
}

bool COrderAnswers::DropOldNotice()
{
    if (!m_last.told || m_last.told->sendState != SendState::Accepted || !COrderUtil::HasBeenChanged(*m_last.told))
        return false;
    m_last.told.reset();
    return true;
}
