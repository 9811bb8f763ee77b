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
    LeaveLast();
    for (const COrder& piece : pieces)
        m_last.cids.insert(piece.cid);
    m_awaited.insert(m_last.cids.begin(), m_last.cids.end());
}

std::vector<COrder> COrderAnswers::Take(const std::vector<COrder>& pieces)
{
    std::map<std::tuple<bool, SendState, CString>, COrder> outcomes;
    for (const COrder& piece : pieces) {
        if (!m_awaited.contains(piece.cid))  // another form's, or told already
            continue;
        if (piece.sendState != SendState::Unknown)
            m_awaited.erase(piece.cid);
        const bool isAccepted = piece.sendState == SendState::Accepted;
        COrder& outcome = outcomes[{!isAccepted, piece.sendState, isAccepted ? CString() : piece.resultText}];
        const int before = outcome.vol;
        (outcome = piece).vol += before;
    }
    const auto orders = std::views::values(outcomes);
    return {orders.begin(), orders.end()};
}

void COrderAnswers::Tell(const COrder& answered, const COrder& inForm)
{
    const bool isLaterOneTold = !IsOfLast(answered) && !m_last.cids.empty() && !m_last.notice.text.empty();
    if (isLaterOneTold || answered.sendState == SendState::Unknown)
        return;
    const CString order = Words::Describe(answered);
    if (answered.sendState == SendState::Accepted) {
        const UINT textId = answered.isPreOrder ? IDS_WAITS_FOR_OPENING : IDS_ACCEPTED;
        m_last.notice = {Format(LoadString(textId), answered.orderNo, order)};
        m_last.accepted = answered;
    } else if (cstr reason = answered.resultText; !reason.empty()) {
        m_last.notice = {HasSameTerms(answered, inForm) ? Format(LoadString(IDS_REFUSED), reason)
                                                        : Format(LoadString(IDS_OTHER_REFUSED), order, reason),
                         true};
        m_last.accepted.reset();
    }
}

bool COrderAnswers::DropOldNotice()
{
    if (!m_last.accepted || !COrderUtil::HasBeenChanged(*m_last.accepted))
        return false;
    m_last.notice = {};
    m_last.accepted.reset();
    return true;
}
