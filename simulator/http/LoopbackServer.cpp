#include "simulator/http/LoopbackServer.h"

#include "platform/core/ScopeExit.h"

#include <fstream>
#include <future>
#include <list>

namespace {

constexpr std::size_t mostHeadBytes = 64 << 10;
constexpr int socketTimeOutSecs = 5;
constexpr int statusBadRequest = 400;

thread_local socket_t t_connection = INVALID_SOCKET;

// The library reads for as long as something comes, and limits only the wait for each piece.
class CBoundedStream : public httplib::Stream {
public:
    CBoundedStream(httplib::Stream& inner, const CLoopbackServer::Limits& limits)
        : m_inner(inner)
        , m_mostBytes(mostHeadBytes + limits.mostBodyBytes)
        , m_end(Clock::now() + limits.longestRequest)
    {
    }

    ssize_t read(char* bytes, std::size_t most) override
    {
        const bool mayGoOn = m_readBytes <= m_mostBytes && Clock::now() < m_end;
        const ssize_t count = mayGoOn ? m_inner.read(bytes, most) : -1;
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
    using Clock = std::chrono::steady_clock;

    httplib::Stream& m_inner;
    const std::size_t m_mostBytes;
    const Clock::time_point m_end;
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

// IsFromOwnUser asks the kernel's table of connections: TCP itself does not tell whose program is at the other end.
bool IsFromOwnUser(socket_t connection)
{
    sockaddr_in peer{}, own{};
    socklen_t peerSize = sizeof peer, ownSize = sizeof own;
    if (getpeername(connection, reinterpret_cast<sockaddr*>(&peer), &peerSize) != 0
        || getsockname(connection, reinterpret_cast<sockaddr*>(&own), &ownSize) != 0)
        return false;
    const std::string ends = fmt::format(" {:08X}:{:04X} {:08X}:{:04X} ", peer.sin_addr.s_addr, ntohs(peer.sin_port),
                                         own.sin_addr.s_addr, ntohs(own.sin_port));

    // tries: reading can skip a line while other connections end, and the client's own order would be turned away.
    for (int tries = 0; tries < 3; ++tries) {
        std::ifstream table("/proc/self/net/tcp");
        for (std::string line; std::getline(table, line);) {
            if (const std::size_t found = line.find(ends); found != line.npos) {
                std::istringstream rest(line.substr(found + ends.size()));
                std::string state, queues, timer, retries;
                uid_t user = 0;
                return rest >> state >> queues >> timer >> retries >> user && user == geteuid();
            }
        }
    }
    return false;
}

}  // namespace

CLoopbackServer::CLoopbackServer(Limits limits)
    : m_limits(limits)
{
    new_task_queue = [limits] { return new CThreadsOnDemand(limits.threads); };
    set_tcp_nodelay(true);
    set_payload_max_length(limits.mostBodyBytes);
    set_socket_options([](socket_t) {});  // by default another program could listen on the same port
    set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
        // Host: by another name for this address a foreign page would get at the answers. Path: the matcher of patterns
        // goes one call deeper for each character.
        if (request.get_header_value("Host") == m_host && request.path.size() <= m_limits.longestPath)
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
    if (!IsFromOwnUser(connection)) {
        // cutAtOnce: a connection that ends in order stays in the table above for a minute, and thousands slow it down.
        constexpr linger cutAtOnce{1, 0};
        setsockopt(connection, SOL_SOCKET, SO_LINGER, &cutAtOnce, sizeof cutAtOnce);
        return false;
    }
    const std::stop_callback cut(m_stop.get_token(), [&] { shutdown(connection, SHUT_RDWR); });
    const auto serve = [&](httplib::Stream& stream) {
        CBoundedStream bounded(stream, m_limits);
        bool isClosed = false;
        return process_request(bounded, true, isClosed, nullptr);
    };
    return httplib::detail::process_client_socket(connection, socketTimeOutSecs, 0, socketTimeOutSecs, 0, serve);
}
