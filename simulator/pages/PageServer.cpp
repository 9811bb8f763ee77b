#include "simulator/pages/PageServer.h"

#include "platform/core/Encoding.h"
#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Envelope.h"
#include "simulator/http/LoopbackServer.h"
#include "simulator/pages/Pages.h"

namespace {

constexpr std::size_t longestPath = 80, mostRequestBytes = 1 << 20, mostUnpackedBytes = 1 << 10;
constexpr std::size_t mostThreads = 256;  // slow answers keep their threads, and an order must still find a free one
constexpr int statusBadRequest = 400;

std::optional<Pages::CForm> ReadForm(const httplib::Request& request, const httplib::ContentReader& read)
{
    Ts::Envelope envelope{{}, {request.headers.begin(), request.headers.end()}};
    const bool isWhole = !request.is_multipart_form_data() && read([&](const char* bytes, std::size_t count) {
        return envelope.bytes.append(bytes, count).size() <= mostRequestBytes;
    });
    const bool isEnciphered = IsEnciphered(envelope);
    const auto text = Unwrap(std::move(envelope), mostRequestBytes);
    if (!isWhole || !text || (isEnciphered && !text->ends_with(Ts::cipherMark)))
        return std::nullopt;
    return Pages::CForm(*text);
}

class CHttpPageServer : public CPageServer {
public:
    explicit CHttpPageServer(PageSources sources)
        : m_sources(std::move(sources))
        , m_pages(m_sources)
    {
        m_server.Post(R"(/+ts/+(\w{1,40})\.aspx)",
                      httplib::Server::HandlerWithContentReader(std::bind_front(&CHttpPageServer::Serve, this)));
    }

    Result<> Start()
    {
        const Result<Path> socket = m_server.StartPrivately();
        if (!socket)
            return socket.error();
        m_baseUrl = fmt::format("http://unix:{}:/ts/", socket->string());
        return {};
    }

    CString BaseUrl() const override { return m_baseUrl; }
    void ExpectClock(CTime serverTime) override { m_pages.ExpectClock(serverTime); }

private:
    void Serve(const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read)
    {
        const std::optional<Pages::CForm> form = ReadForm(request, read);
        if (!form) {
            response.status = statusBadRequest;
            return;
        }
        const std::optional<CString> xml = m_pages.Answer(request.matches[1].str(), *form, m_server.Ending());
        if (!xml) {
            CLoopbackServer::CutConnection();
            return;
        }

        // Every second answer is encrypted, so that clients meet both kinds.
        Ts::Envelope answer{ToBig5Xml(*xml)};
        if (++m_answerCount % 2 == 0)
            Encipher(answer, m_sources.now());
        if (answer.bytes.size() > mostUnpackedBytes
            && request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos)
            Pack(answer);
        response.headers.insert(answer.headers.begin(), answer.headers.end());
        response.set_content(answer.bytes, "application/octet-stream");  // a type that httplib does not compress again
    }

    CString m_baseUrl;
    const PageSources m_sources;
    Pages::CPages m_pages;
    std::atomic<unsigned> m_answerCount = 0;
    // declared last, so that the server's threads end before the members that they use
    CLoopbackServer m_server{{mostThreads, longestPath, mostRequestBytes}};
};

}  // namespace

Result<std::unique_ptr<CPageServer>> CPageServer::Open(PageSources sources)
try {
    Ts::CEncryptEngine::Get();
    auto server = std::make_unique<CHttpPageServer>(std::move(sources));
    if (const Result<> started = server->Start(); !started)
        return started.error();
    return std::unique_ptr<CPageServer>(std::move(server));
} catch (const std::runtime_error& error) {
    return Error{0, error.what()};
}
