#pragma once

#include "protocol/broker/OrderRouter.h"

#include <memory>

class IBrokerSession;
class ILoginServer;
class IQuoteFeed;

// Opens the connections of all service modules: quotes, login, brokers and order router. An open connection keeps the
// IServers alive.
class IServers {
public:
    virtual ~IServers() = default;

    virtual std::shared_ptr<IQuoteFeed> OpenQuoteFeed() = 0;
    virtual std::shared_ptr<ILoginServer> OpenLoginServer() = 0;
    virtual std::unique_ptr<IBrokerSession> OpenBrokerSession(cstr applicationId) = 0;
    virtual std::unique_ptr<IOrderRouter> OpenOrderRouter(IOrderRouter::Follower follower) = 0;
};

// Sets the servers that the service modules connect to. Must be called before the modules start. The caller must keep
// `servers` alive.
void SetServers(std::weak_ptr<IServers> servers);
std::shared_ptr<IServers> GetServers();  // null when no servers are set
