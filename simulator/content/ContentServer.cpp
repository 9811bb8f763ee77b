#include "simulator/content/ContentServer.h"

#include "simulator/http/LoopbackServer.h"
#include "simulator/login/LoginService.h"

namespace {

constexpr const char* address = "127.0.0.2";  // of its own, because cookies do not tell ports apart
constexpr CLoopbackServer::Limits limits{.threads = 64, .longestPath = 200, .mostBodyBytes = 16 << 20};
constexpr int statusOk = 200, statusBadRequest = 400;

CString KeyOf(const Content::Request& request)
{
    constexpr std::string_view cookieStart = "NyD_COOKIE=";
    for (CString cookie : Split(request.Header("Cookie"), ';')) {
        if (cookie.Trim().starts_with(cookieStart) && request.Header("NyD-COOKIE").empty())
            return cookie.substr(cookieStart.size());
    }
    return request.Header("NyD-COOKIE");
}

void Serve(const Content::Sources& sources, const httplib::Request& asked, httplib::Response& response)
{
    Content::Request request{sources,
                             asked.method,
                             asked.path,
                             {asked.params.begin(), asked.params.end()},
                             {asked.headers.begin(), asked.headers.end()},
                             asked.body};
    request.user = sources.login.UserOfSession(KeyOf(request));
    Content::Reply reply = Content::Answer(request);
    reply.headers.insert(
        {{"Cache-Control", "no-store"},
         {"X-Content-Type-Options", "nosniff"},
         {"Content-Security-Policy", "default-src 'self' data: 'unsafe-inline'; frame-ancestors 'none'"}});
    response.headers.insert(reply.headers.begin(), reply.headers.end());
    response.set_content(reply.body, reply.type.c_str());
    if (reply.status != statusOk)  // else the library chooses, by whether a range was asked for
        response.status = reply.status;
}

}  // namespace

CContentServer::CContentServer(const Content::Sources& sources)
    : m_sources(sources)
    , m_server(std::make_unique<CLoopbackServer>(limits))
{
    const auto serve = [this, server = m_server.get()](const httplib::Request& request, httplib::Response& response) {
        // Another name for this address is how a foreign page would get at the answers.
        if (request.get_header_value("Host") == server->Host())
            Serve(m_sources, request, response);
        else
            response.status = statusBadRequest;
    };
    m_server->Get(".*", serve).Post(".*", serve).Put(".*", serve);
}

CContentServer::~CContentServer() = default;

Result<> CContentServer::Start()
{
    return m_server->Start(address) ? Result<>() : Error{0, "the content server finds no port on the loopback address"};
}

CString CContentServer::Host() const
{
    return m_server->Host();
}
