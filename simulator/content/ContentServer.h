#pragma once

#include "platform/core/Result.h"
#include "simulator/content/Page.h"

class CLoopbackServer;

// Serves the pages that have registered themselves (Page.h), for as long as it lives.
class CContentServer {
public:
    explicit CContentServer(const Content::Sources& sources);
    ~CContentServer();

    Result<> Start();
    CString Host() const;  // "127.0.0.2:port"; empty unless it runs

private:
    const Content::Sources m_sources;
    std::unique_ptr<CLoopbackServer> m_server;
};
