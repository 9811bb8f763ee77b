/*
 * Matches answers to requests by a cookie that grows with each start, so a late answer to a
 * replaced or cancelled request is ignored.
 */
#include "modules/trade/logic/WindowQuery.h"

#include "modules/trade/logic/DealMgr.h"

bool CWindowQuery::Start(ITSObject* service, const TSRequestPtr& request, const NyTP_ACCOUNT_INFO& account,
                         NyTP_NOTIFYPARAM notify)
{
    Cancel();
    NyTP_ACCOUNT_INFO asker;
    notify.cookie = ++m_cookie;
    // m_request is set only after each step has succeeded, so a failure leaves nothing under way.
    if (request && CDealMgr::BuildRequestAccInfo(service, asker, account.accountId, OrderSource::ByHand, account.kind)
        && request->SetAccountInfo(asker) >= 0 && request->Call(notify) >= 0)
        m_request = request;
    return IsUnderWay();
}

std::optional<TSResultPtr> CWindowQuery::TakeResult(LPARAM cookie)
{
    if (!m_request || cookie != m_cookie)
        return std::nullopt;
    // Clears m_request, so an answer can be taken only once.
    return std::exchange(m_request, nullptr)->GetResult();
}

void CWindowQuery::Cancel()
{
    if (const TSRequestPtr request = std::exchange(m_request, nullptr))
        request->Cancel();
}
