#pragma once

#include "protocol/broker/OrderRouter.h"
#include "simulator/broker/Broker.h"

class CEmbeddedServices;

// Reports each change of the accounts that all users without accounts of their own share. A change is reported under
// the account's own number, and again under JOINT_NUMBER, which stands for all accounts together.
class CEmbeddedRouter final : public IOrderRouter, private Broker::IBrokerListener {
public:
    CEmbeddedRouter(std::shared_ptr<CEmbeddedServices> services, Follower follower);
    ~CEmbeddedRouter() override;

    std::vector<CString> AccountNumbers() const override { return {"0000001", "1000001", JOINT_NUMBER}; }
    int Verify(const TORParamVerify& request) const override;

private:
    static constexpr const char* JOINT_NUMBER = "1234567";

    void OnAccountNews(const Broker::AccountNews& news) override;

    const std::shared_ptr<CEmbeddedServices> m_services;
    const Follower m_follower;
};
