#pragma once

#include "platform/core/Guarded.h"
#include "protocol/envelope/Envelope.h"

#include <thread>

// CScriptedServer: a server on the loopback address that answers every request with the same bytes, valid HTTP or not.
class CScriptedServer {
public:
    // Repeat: sends its last kilobytes again and again, as long as the client reads
    enum class Then { Close, StaySilent, Repeat };

    struct Request {
        CString path;
        Ts::Envelope envelope;
    };

    CScriptedServer();
    ~CScriptedServer();

    // makes an HTTP reply with the status 200
    static std::string Http(std::string_view body, std::string_view headers = {});

    CString Url() const { return fmt::format("http://127.0.0.1:{}/ts/", m_port); }
    void Say(std::string bytes, Then then = Then::Close) { m_script.Exchange({std::move(bytes), then}); }
    std::vector<Request> TakeRequests() { return m_requests.Exchange({}); }
    bool HasRequest() const { return !m_requests.Get().empty(); }

private:
    void Serve(int connection);

    int m_socket, m_port = 0;
    Guarded<std::pair<std::string, Then>> m_script;
    Guarded<std::vector<Request>> m_requests;
    std::jthread m_thread;
};
