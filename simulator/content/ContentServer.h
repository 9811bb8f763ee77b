#pragma once

#include "simulator/content/Page.h"

class CLoopbackServer;

// Serves the pages that have registered themselves (Page.h). The first call of Host starts it.
class CContentServer {
public:
    explicit CContentServer(const Content::Sources& sources);
    ~CContentServer();

    // "address:port", another address at each start. Port 0 when nobody can listen because others hold all ports; the
    // next call tries again.
    CString Host();

private:
    const Content::Sources m_sources;
    const CString m_address;
    std::mutex m_starting;
    std::unique_ptr<CLoopbackServer> m_server;
};
