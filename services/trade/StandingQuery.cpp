#include "services/trade/StandingQuery.h"

#include "modules/log/Log.h"

#include <utility>

namespace {

constexpr std::chrono::seconds LONGEST_WAIT{120};

}  // namespace

CStandingQuery::CStandingQuery(Plan plan, Clock::time_point firstAt)
    : m_plan(std::move(plan))
    , m_dueAt(firstAt)
{
}

CStandingQuery::~CStandingQuery()
{
    if (m_request)
        m_request->Cancel();
}

void CStandingQuery::Serve(const NyTP_NOTIFYPARAM& notify, Clock::time_point now)
{
    if (m_request && (!m_request->IsRunning() || now >= m_giveUpAt))
        Finish();
    if (m_request || now < m_dueAt)
        return;
    m_dueAt = now + m_plan.period;
    m_giveUpAt = now + LONGEST_WAIT;
    m_request = m_plan.make();
    if (m_request && m_request->Call(notify) < 0)
        Finish();
}

void CStandingQuery::Finish()
{
    const TSResultPtr result = m_request->GetResult();
    std::exchange(m_request, nullptr)->Cancel();
    if (result && m_plan.take(*result))
        return;
    if (result)
        MainLog().Error("{} GetResultCode() is {}", m_plan.name, result->GetResultCode());
    else
        MainLog().Error("{} GetResult fail.", m_plan.name);
    m_retry.AskAgain();
}
