#pragma once

#include "platform/core/Calendar.h"
#include "platform/core/Files.h"

#include <functional>
#include <memory>

class CHabits;
class CLine;
class CLoginService;
namespace Broker {
class CBroker;
}

// PageSources: the services behind the pages. They outlive the server.
struct PageSources {
    Broker::CBroker& broker;
    const CLoginService& logins;
    const CLine& line;
    const CHabits& habits;
    std::function<CTime()> now;
};

// Serves the broker's pages over HTTP, to the trade plug-in of this process.
class CPageServer {
public:
    static Result<std::unique_ptr<CPageServer>> Open(PageSources sources);
    virtual ~CPageServer() = default;  // cuts off requests that are under way

    virtual CString BaseUrl() const = 0;  // the address of the pages; ends in "/"

    // Tells the server the time that a login has given to a client. The client stamps its requests by a clock that runs
    // on from there, whatever the market's clock does.
    virtual void ExpectClock(CTime serverTime) = 0;
};
