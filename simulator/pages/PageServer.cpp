#include "simulator/pages/PageServer.h"

#include "platform/core/Encoding.h"
#include "platform/core/ScopeExit.h"
#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Envelope.h"
#include "simulator/pages/Pages.h"

#include <future>
#include <httplib.h>
#include <list>

namespace {

constexpr const char* loopback = "127.0.0.1";
constexpr std::size_t mostHeadBytes = 64 << 10, mostRequestBytes = 1 << 20, mostUnpackedBytes = 1 << 10;
constexpr std::size_t mostThreads = 256;  // a slow answer takes one, and an order must find one free
constexpr int socketTimeOutSecs = 5;
constexpr int statusBadRequest = 400;

thread_local socket_t t_connection = INVALID_SOCKET;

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

// The library reads a line of the head for as long as it goes on.
class CBoundedStream : public httplib::Stream {
public:
    explicit CBoundedStream(httplib::Stream& inner)
        : m_inner(inner)
    {
    }

    ssize_t read(char* bytes, std::size_t most) override
    {
        const ssize_t count = m_readBytes <= mostHeadBytes + mostRequestBytes ? m_inner.read(bytes, most) : -1;
        m_readBytes += std::max<ssize_t>(count, 0);
        return count;
    }

    ssize_t write(const char* bytes, std::size_t count) override { return m_inner.write(bytes, count); }
    bool is_readable() const override { return m_inner.is_readable(); }
    bool is_writable() const override { return m_inner.is_writable(); }
    void get_remote_ip_and_port(std::string& ip, int& port) const override { m_inner.get_remote_ip_and_port(ip, port); }
    void get_local_ip_and_port(std::string& ip, int& port) const override { m_inner.get_local_ip_and_port(ip, port); }
    socket_t socket() const override { return m_inner.socket(); }

private:
    httplib::Stream& m_inner;
    std::size_t m_readBytes = 0;
};

// A thread for each request, so that idle pages cost none. Only the listener calls it.
class CThreadsOnDemand : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> serve) override
    {
        using namespace std::chrono_literals;
        const auto hasEnded = [](const auto& request) { return request.wait_for(0s) == std::future_status::ready; };
        for (m_requests.remove_if(hasEnded); m_requests.size() >= mostThreads; m_requests.remove_if(hasEnded))
            m_requests.front().wait_for(1ms);
        m_requests.push_back(std::async(std::launch::async, std::move(serve)));
    }

    void shutdown() override { m_requests.clear(); }

private:
    std::list<std::future<void>> m_requests;  // each waits for its thread when it goes
};

class CHttpPageServer : public CPageServer, private httplib::Server {
public:
    explicit CHttpPageServer(PageSources sources)
        : m_sources(std::move(sources))
        , m_pages(m_sources)
    {
        new_task_queue = [] { return new CThreadsOnDemand; };
        set_tcp_nodelay(true);
        set_payload_max_length(mostRequestBytes);
        set_socket_options([](socket_t) {});  // by default another program could listen on the same port
        Post(R"(/+ts/+(\w{1,40})\.aspx)", HandlerWithContentReader(std::bind_front(&CHttpPageServer::Serve, this)));
        set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
            // The matcher of patterns goes one call deeper for each character.
            constexpr std::size_t longestPath = 80;
            response.status = request.path.size() > longestPath ? statusBadRequest : response.status;
            return request.path.size() > longestPath ? HandlerResponse::Handled : HandlerResponse::Unhandled;
        });
    }

    ~CHttpPageServer() override
    {
        m_stop.request_stop();
        stop();
    }

    bool Start()
    {
        m_port = bind_to_any_port(loopback);
        // The library lets only five connections wait; a sixth would be held up for a second.
        if (m_port < 0 || ::listen(svr_sock_, SOMAXCONN) != 0)
            return false;
        m_listener = std::jthread([this] {
            listen_after_bind();
            m_hasEnded = true;
        });
        // Until it runs it cannot be stopped.
        while (!is_running() && !m_hasEnded)
            std::this_thread::yield();
        return is_running();
    }

    CString BaseUrl() const override { return fmt::format("http://{}:{}/ts/", loopback, m_port); }
    void ExpectClock(CTime serverTime) override { m_pages.ExpectClock(serverTime); }

private:
    // One request a connection; Serve can cut it, and so does the end of the server.
    bool process_and_close_socket(socket_t connection) override
    {
        t_connection = connection;
        const ScopeExit close([&] { httplib::detail::close_socket(connection); });
        const std::stop_callback cut(m_stop.get_token(), [&] { shutdown(connection, SHUT_RDWR); });
        const auto serve = [&](httplib::Stream& stream) {
            CBoundedStream bounded(stream);
            bool isClosed = false;
            return process_request(bounded, true, isClosed, nullptr);
        };
        return httplib::detail::process_client_socket(connection, socketTimeOutSecs, 0, socketTimeOutSecs, 0, serve);
    }

    void Serve(const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& read)
    {
        const std::optional<Pages::CForm> form = ReadForm(request, read);
        if (!form) {
            response.status = statusBadRequest;
            return;
        }
        const std::optional<CString> xml = m_pages.Answer(request.matches[1].str(), *form, m_stop.get_token());
        if (!xml) {
            shutdown(t_connection, SHUT_RDWR);
            return;
        }

        // Every other answer is enciphered, so that a client meets both kinds.
        Ts::Envelope answer{ToBig5Xml(*xml)};
        if (++m_answerCount % 2 == 0)
            Encipher(answer, m_sources.now());
        if (answer.bytes.size() > mostUnpackedBytes
            && request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos)
            Pack(answer);
        response.headers.insert(answer.headers.begin(), answer.headers.end());
        response.set_content(answer.bytes, "application/octet-stream");  // the library would pack a text once more
    }

    const PageSources m_sources;
    Pages::CPages m_pages;
    std::stop_source m_stop;
    std::atomic<unsigned> m_answerCount = 0;
    std::atomic<bool> m_hasEnded = false;
    int m_port = -1;
    std::jthread m_listener;  // last: it ends, with all its workers, before the rest goes
};

}  // namespace

Result<std::unique_ptr<CPageServer>> CPageServer::Open(PageSources sources)
try {
    Ts::CEncryptEngine::Get();
    auto server = std::make_unique<CHttpPageServer>(std::move(sources));
    if (!server->Start())
        return Error{0, "the broker's pages find no port on the loopback address"};
    return std::unique_ptr<CPageServer>(std::move(server));
} catch (const std::runtime_error& error) {
    return Error{0, error.what()};
}
