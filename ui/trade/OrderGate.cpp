#include "ui/trade/OrderGate.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/Wnd.h"

namespace {

bool SkipsConfirmation(const OrderArray& orders)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    return settings && std::ranges::all_of(orders, [&](const COrder* order) {
               return settings->SkipsConfirmation(order->dealType);
           });
}

}  // namespace

COrderTicket::COrderTicket(const OrderArray& orders, int auth, CWnd* window, bool isConfirmed)
    : m_given(orders)
    , m_shown(CTradeUtility::DupOrderArray(orders))
    , m_auth(auth)
    , m_window(HandleOf(window))
    , m_isConfirmed(isConfirmed)
{
}

COrderTicket COrderTicket::WithoutPress(const OrderArray& orders, int auth)
{
    return {orders, auth, nullptr, true};
}

CWnd* COrderTicket::GetWindow() const
{
    return CWnd::FromHandle(m_window);
}

void COrderTicket::TellOutcomes(const std::vector<COrder>& outcomes) const
{
    for (std::size_t i = 0; i < outcomes.size(); ++i)
        *m_given[i] = outcomes[i];
}

std::optional<COrderTicket> COrderGate::Admit(CWnd& window, const OrderArray& orders, int auth,
                                              std::span<const CRect> shownAt, Asks asks)
{
    const bool isInDoubt = FollowsMissedPress()
                           || std::ranges::any_of(shownAt, [&](const CRect& part) { return IsCovered(window, part); });
    const bool mustAsk = asks == Asks::AsSet ? !SkipsConfirmation(orders) : asks == Asks::Always;
    return COrderTicket(orders, auth, &window, !isInDoubt && !mustAsk);
}
