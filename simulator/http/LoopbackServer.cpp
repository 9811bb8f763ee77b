#include "simulator/http/LoopbackServer.h"

#include "platform/core/ScopeExit.h"

#include <future>
#include <list>

namespace {

constexpr std::size_t mostHeadBytes = 64 << 10;
constexpr int socketTimeOutSecs = 5;
constexpr int statusBadRequest = 400;

thread_local socket_t t_connection = INVALID_SOCKET;

// The library reads a line of the head for as long as it goes on.
class CBoundedStream : public httplib::Stream {
public:
    CBoundedStream(httplib::Stream& inner, std::size_t mostBytes)
        : m_inner(inner)
        , m_mostBytes(mostBytes)
    {
    }

    ssize_t read(char* bytes, std::size_t most) override
    {
        const ssize_t count = m_readBytes <= m_mostBytes ? m_inner.read(bytes, most) : -1;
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
    const std::size_t m_mostBytes;
    std::size_t m_readBytes = 0;
};

// A thread for each request, so that idle pages cost none. Only the listener calls it.
class CThreadsOnDemand : public httplib::TaskQueue {
public:
    explicit CThreadsOnDemand(std::size_t most)
        : m_most(most)
    {
    }

    void enqueue(std::function<void()> serve) override
    {
        using namespace std::chrono_literals;
        const auto hasEnded = [](const auto& request) { return request.wait_for(0s) == std::future_status::ready; };
        for (m_requests.remove_if(hasEnded); m_requests.size() >= m_most; m_requests.remove_if(hasEnded))
            m_requests.front().wait_for(1ms);
        m_requests.push_back(std::async(std::launch::async, std::move(serve)));
    }

    void shutdown() override { m_requests.clear(); }

private:
    const std::size_t m_most;
    std::list<std::future<void>> m_requests;  // each waits for its thread when it goes
};

}  // namespace

CLoopbackServer::CLoopbackServer(Limits limits)
    : m_limits(limits)
{
    new_task_queue = [limits] { return new CThreadsOnDemand(limits.threads); };
    set_tcp_nodelay(true);
    set_payload_max_length(limits.mostBodyBytes);
    set_socket_options([](socket_t) {});  // by default another program could listen on the same port
    set_pre_routing_handler([limits](const httplib::Request& request, httplib::Response& response) {
        // The matcher of patterns goes one call deeper for each character.
        if (request.path.size() <= limits.longestPath)
            return HandlerResponse::Unhandled;
        response.status = statusBadRequest;
        return HandlerResponse::Handled;
    });
}

CLoopbackServer::~CLoopbackServer()
{
    m_stop.request_stop();
    stop();
}

bool CLoopbackServer::Start(const char* address)
{
    const int port = bind_to_any_port(address);
    // The library lets only five connections wait; a sixth would be held up for a second.
    if (port < 0 || ::listen(svr_sock_, SOMAXCONN) != 0)
        return false;
    m_host = fmt::format("{}:{}", address, port);
    m_listener = std::jthread([this] {
        listen_after_bind();
        m_hasEnded = true;
    });
    // Until it runs it cannot be stopped.
    while (!is_running() && !m_hasEnded)
        std::this_thread::yield();
    return is_running();
}

void CLoopbackServer::CutConnection()
{
    shutdown(t_connection, SHUT_RDWR);
}

bool CLoopbackServer::process_and_close_socket(socket_t connection)
{
    t_connection = connection;
    const ScopeExit close([&] { httplib::detail::close_socket(connection); });
    const std::stop_callback cut(m_stop.get_token(), [&] { shutdown(connection, SHUT_RDWR); });
    const auto serve = [&](httplib::Stream& stream) {
        CBoundedStream bounded(stream, mostHeadBytes + m_limits.mostBodyBytes);
        bool isClosed = false;
        return process_request(bounded, true, isClosed, nullptr);
    };
    return httplib::detail::process_client_socket(connection, socketTimeOutSecs, 0, socketTimeOutSecs, 0, serve);
}
