#pragma once

#include "protocol/broker/OrderRouter.h"

#include <memory>

class IBrokerSession;
class ILoginServer;
class IQuoteFeed;

// All that the service modules talk to. What it makes keeps it alive.
class IServers {
public:
    virtual ~IServers() = default;

    virtual std::shared_ptr<IQuoteFeed> OpenQuoteFeed() = 0;
    virtual std::shared_ptr<ILoginServer> OpenLoginServer() = 0;
    virtual std::unique_ptr<IBrokerSession> OpenBrokerSession(cstr applicationId) = 0;
    virtual std::unique_ptr<IOrderRouter> OpenOrderRouter(IOrderRouter::Follower follower) = 0;
};

// Before the modules start. The caller keeps the servers.
void SetServers(std::weak_ptr<IServers> servers);
std::shared_ptr<IServers> GetServers();  // null: there are none
