#pragma once

#include "protocol/broker/OrderRouter.h"
#include "simulator/broker/Broker.h"

class CEmbeddedServices;

// Follows the embedded broker's one customer, under several account numbers.
class CEmbeddedRouter final : public IOrderRouter, private Broker::IBrokerListener {
public:
    CEmbeddedRouter(std::shared_ptr<CEmbeddedServices> services, Follower follower);
    ~CEmbeddedRouter() override;

    std::vector<CString> AccountNumbers() const override { return {"0000001", "1000001", "1234567"}; }
    int Verify(const TORParamVerify& request) const override;

private:
    void OnAccountNews(const Broker::AccountNews& news) override;

    const std::shared_ptr<CEmbeddedServices> m_services;
    const Follower m_follower;
};
