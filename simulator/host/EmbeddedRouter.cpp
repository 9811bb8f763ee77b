#include "simulator/host/EmbeddedRouter.h"

#include "simulator/host/BrokerHost.h"
#include "simulator/host/BrokerRecords.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"

CEmbeddedRouter::CEmbeddedRouter(std::shared_ptr<CEmbeddedServices> services, Follower follower)
    : m_services(std::move(services))
    , m_follower(std::move(follower))
{
    m_services->Trading().Core().AddListener(*this);
}

CEmbeddedRouter::~CEmbeddedRouter()
{
    m_services->Trading().Core().RemoveListener(*this);
}

int CEmbeddedRouter::Verify(const TORParamVerify& request) const
{
    if (std::ranges::count(AccountNumbers(), request.account) == 0)
        return TORStatus::UnknownAccount;
    const LoginVerdict verdict = m_services->Login().Service().Check({request.userId, request.password});
    if (verdict.code != LoginCode::Accepted)
        return verdict.isLocked ? TORStatus::Locked : TORStatus::WrongPassword;
    return verdict.user.hasOrderRouter ? TORStatus::Good : TORStatus::NoRight;
}

void CEmbeddedRouter::OnAccountNews(const Broker::AccountNews& news)
{
    if (!news.account->owner.empty())
        return;  // leaves out accounts that belong to a single user
    const AccountUpdate update = ToRecord(news);
    const CString ownNumber = CString(news.account->id).Right(7);
    for (cstr number : AccountNumbers()) {
        if (number == ownNumber || number == JOINT_NUMBER)
            m_follower(number, update);
    }
}
