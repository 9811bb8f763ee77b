#pragma once

#include "platform/core/Guarded.h"
#include "protocol/envelope/Envelope.h"

#include <thread>

// A server on the loopback address that answers every request with the same bytes, HTTP or not.
class CScriptedServer {
public:
    enum class Then { Close, StaySilent, Repeat };  // Repeat: the last kilobytes, for as long as the client reads

    struct Request {
        CString path;
        Ts::Envelope envelope;
    };

    CScriptedServer();
    ~CScriptedServer();

    static std::string Http(std::string_view body, std::string_view headers = {});  // status 200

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
