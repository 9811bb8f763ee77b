#include "simulator/content/ContentServer.h"

#include "simulator/http/LoopbackServer.h"
#include "simulator/login/LoginService.h"

#include <fmt/chrono.h>
#include <random>

namespace {

constexpr CLoopbackServer::Limits limits{.threads = 64, .longestPath = 200, .mostBodyBytes = 16 << 20};
constexpr std::size_t mostFormBytes = 64 << 10;
constexpr int statusOk = 200, statusTooLarge = 413;

// AddressByChance: one of this machine's 16 million loopback addresses, but not 127.0.0.1. Browsers store cookies and
// service workers by address. At an address that was used before, those of another user's program could still be there.
CString AddressByChance()
{
    std::random_device random;
    std::uniform_int_distribution number(1, 254);
    return fmt::format("127.{}.{}.{}", number(random), number(random), number(random));
}

CString UserOf(const CLoginService& login, const httplib::Request& request)
{
    constexpr std::string_view cookieStart = "NyD_COOKIE=";
    CString key = request.get_header_value("NyD-COOKIE");
    for (CString cookie : Split(request.get_header_value("Cookie"), ';')) {
        if (cookie.Trim().starts_with(cookieStart) && key.empty())
            key = cookie.substr(cookieStart.size());
    }
    return login.UserOfSession(key);
}

// ReadBody keeps the whole body of a request in memory. So it takes more than mostFormBytes only from a user who is
// logged in.
bool ReadBody(const CLoginService& login, httplib::Request& request, const httplib::ContentReader& read)
{
    const std::size_t most = UserOf(login, request).empty() ? mostFormBytes : limits.mostBodyBytes;
    const auto append = [&](const char* bytes, std::size_t count) {
        return request.body.append(bytes, count).size() <= most;
    };
    if (request.is_multipart_form_data() || !read(append))
        return false;
    if (request.get_header_value("Content-Type").starts_with("application/x-www-form-urlencoded"))
        httplib::detail::parse_query_text(request.body, request.params);
    return true;
}

// Sends the reply's body. With `cutAfter` the connection breaks off after so many bytes, as a tester has asked.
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
                             asked.body,
                             UserOf(sources.login, asked)};
    Content::Reply reply = Content::Answer(request);
    reply.headers.insert(
        {{"Cache-Control", "no-store"},
         {"X-Content-Type-Options", "nosniff"},
         {"Content-Security-Policy", "default-src 'self' data: 'unsafe-inline'; frame-ancestors 'none'"}});
    response.headers.insert(reply.headers.begin(), reply.headers.end());
    if (reply.lastModified != 0)
        response.set_header("Last-Modified",
                            fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(reply.lastModified)));
    // Sends the whole file if it has changed since the client got the first part of it ("If-Range"): old and new parts
    // don't fit together.
    const bool isSameFile = !asked.has_header("If-Range")
                            || asked.get_header_value("If-Range") == response.get_header_value("Last-Modified");
    if (reply.ignoresRange || !isSameFile)
        const_cast<httplib::Request&>(asked).ranges.clear();
    SetBody(response, reply);
    // httplib itself sets the status of a good reply: 206 instead of 200 if the client has asked for a part only.
    if (reply.status != statusOk)
        response.status = reply.status;
}

}  // namespace

CContentServer::CContentServer(const Content::Sources& sources)
    : m_sources(sources)
    , m_address(AddressByChance())
    , m_server(std::make_unique<CLoopbackServer>(limits))
{
    const auto serve = [this](const httplib::Request& request, httplib::Response& response) {
        Serve(m_sources, request, response);
    };
    const auto serveBody = [this](httplib::Request request, httplib::Response& response,
                                  const httplib::ContentReader& read) {
        if (ReadBody(m_sources.login, request, read))
            Serve(m_sources, request, response);
        else
            response.status = statusTooLarge;
    };
    m_server->Get(".*", serve).Post(".*", serveBody).Put(".*", serveBody);
}

CContentServer::~CContentServer() = default;

CString CContentServer::Host()
{
    const std::scoped_lock lock(m_starting);
    const bool runs = !m_server->Host().empty() || m_server->Start(m_address.c_str());
    return runs ? CString(m_server->Host()) : CString(m_address + ":0");
}
