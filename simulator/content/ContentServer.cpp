#include "simulator/content/ContentServer.h"

#include "simulator/http/LoopbackServer.h"
#include "simulator/login/LoginService.h"

#include <fmt/chrono.h>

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

// Breaks off where the reply says so.
void SetBody(httplib::Response& response, Content::Reply& reply)
{
    if (!reply.cutAfter)
        return response.set_content(std::move(reply.body), reply.type.c_str());
    const auto body = std::make_shared<std::string>(std::move(reply.body));
    response.set_content_provider(
        body->size(), reply.type.c_str(),
        [body, most = *reply.cutAfter](std::size_t from, std::size_t count, httplib::DataSink& sink) {
            sink.write(body->data() + from, std::min(count, most));
            return false;
        });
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
    if (reply.lastModified != 0)
        response.set_header("Last-Modified",
                            fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(reply.lastModified)));
    // The rest of another file would spoil what is there. The library does not look at this condition.
    const bool isSameFile = !asked.has_header("If-Range")
                            || asked.get_header_value("If-Range") == response.get_header_value("Last-Modified");
    if (reply.ignoresRange || !isSameFile)
        const_cast<httplib::Request&>(asked).ranges.clear();
    SetBody(response, reply);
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
