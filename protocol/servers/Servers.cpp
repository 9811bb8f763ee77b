/*
 * Keeps one guarded weak reference to the servers, which GetServers turns into an owning pointer
 * for its caller.
 */
#include "protocol/servers/Servers.h"

#include "platform/core/Guarded.h"

namespace {

Guarded<std::weak_ptr<IServers>> s_servers;

}  // namespace

void SetServers(std::weak_ptr<IServers> servers)
{
    s_servers.Exchange(std::move(servers));
}

std::shared_ptr<IServers> GetServers()
{
    return s_servers.Get().lock();
}
