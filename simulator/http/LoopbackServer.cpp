#include "simulator/http/LoopbackServer.h"

#include "platform/core/FreedMemory.h"
#include "platform/core/ScopeExit.h"
#include "simulator/http/Caller.h"

#include <fcntl.h>
#include <future>
#include <list>
#include <poll.h>
#include <sys/un.h>

namespace {

constexpr std::size_t mostHeadBytes = 64 << 10;
constexpr int socketTimeOutSecs = 5;
constexpr int statusBadRequest = 400;

thread_local socket_t t_connection = INVALID_SOCKET;

// CBoundedStream reads a request, and limits its size and its time in all. httplib's own stream limits only the wait
// for each piece. No function says "override", because httplib has changed their number in each of its versions.
class CBoundedStream : public httplib::Stream {
public:
    CBoundedStream(socket_t connection, const CLoopbackServer::Limits& limits)
        : m_connection(connection)
        , m_bytesLeft(mostHeadBytes + limits.mostBodyBytes)
        , m_end(Clock::now() + limits.longestRequest)
    {
    }

    ssize_t read(char* bytes, std::size_t most)
    {
        if (m_unread.empty()) {
            const std::size_t room = Clock::now() < m_end ? std::min(m_buffer.size(), m_bytesLeft) : 0;
            const ssize_t count = room > 0 ? TEMP_FAILURE_RETRY(recv(m_connection, m_buffer.data(), room, 0)) : -1;
            if (count <= 0)
                return count;
            m_bytesLeft -= count;
            m_unread = {m_buffer.data(), static_cast<std::size_t>(count)};
        }
        const std::size_t count = m_unread.copy(bytes, most);
        m_unread.remove_prefix(count);
        return static_cast<ssize_t>(count);
    }

    ssize_t write(const char* bytes, std::size_t count)
    {
        return TEMP_FAILURE_RETRY(send(m_connection, bytes, count, MSG_NOSIGNAL));
    }

    bool is_readable() const { return !m_unread.empty() || IsReadyFor(POLLIN); }
    bool is_writable() const { return IsReadyFor(POLLOUT); }
    bool wait_readable() const { return is_readable(); }
    bool wait_writable() const { return is_writable(); }
    void get_remote_ip_and_port(std::string&, int&) const {}
    void get_local_ip_and_port(std::string&, int&) const {}
    socket_t socket() const { return m_connection; }
    time_t duration() const { return 0; }

private:
    using Clock = std::chrono::steady_clock;

    bool IsReadyFor(short event) const
    {
        pollfd state{m_connection, event, 0};
        return TEMP_FAILURE_RETRY(poll(&state, 1, socketTimeOutSecs * 1000)) > 0 && (state.revents & event) != 0;
    }

    const socket_t m_connection;
    std::size_t m_bytesLeft;
    const Clock::time_point m_end;
    std::array<char, 4096> m_buffer;
    std::string_view m_unread;  // the part of m_buffer that httplib has not read yet
};

// CThreadsOnDemand starts a thread for each request, so that idle pages cost none.
class CThreadsOnDemand {
public:
    explicit CThreadsOnDemand(std::size_t most)
        : m_most(most)
    {
    }

    void Run(std::function<void()> serve)
    {
        using namespace std::chrono_literals;
        const auto hasEnded = [](const auto& request) { return request.wait_for(0s) == std::future_status::ready; };
        for (m_requests.remove_if(hasEnded); m_requests.size() >= m_most; m_requests.remove_if(hasEnded))
            m_requests.front().wait_for(1ms);
        m_requests.push_back(std::async(std::launch::async, std::move(serve)));
    }

private:
    const std::size_t m_most;
    std::list<std::future<void>> m_requests;  // threads of the requests; removing one from the list waits for its end
};

}  // namespace

CLoopbackServer::CLoopbackServer(Limits limits)
    : m_limits(limits)
{
    set_tcp_nodelay(true);
    set_payload_max_length(limits.mostBodyBytes);
    set_socket_options([](socket_t) {});  // httplib's own options let another program listen on the same port
    set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
        // Refuses requests that a foreign web page may have caused. Host: a page that calls this server by another name
        // could read the answers. Origin: the site of the page whose form is sent, or "null" if the browser hides it.
        // Sec-Fetch-Site: "none" only if the client itself has opened the page. Path: limited in length, because
        // httplib's matching of patterns goes one call deeper for each character.
        const std::string origin = request.get_header_value("Origin");
        const bool isForeignForm = request.method == "POST" && !origin.empty() && origin != "http://" + m_host
                                   && request.get_header_value("Sec-Fetch-Site") != "none";
        if (request.get_header_value("Host") == m_host && !isForeignForm && request.path.size() <= m_limits.longestPath)
            return HandlerResponse::Unhandled;
        response.status = statusBadRequest;
        return HandlerResponse::Handled;
    });
}

CLoopbackServer::~CLoopbackServer()
{
    m_stop.request_stop();
    shutdown(svr_sock_, SHUT_RDWR);
    m_listener = {};
    close(svr_sock_);
    close(m_socketFile);
}

bool CLoopbackServer::Start(const char* address)
{
    stop();  // after a port that could not be had, httplib tries no other before this call
    const int port = bind_to_any_port(address);
    // Calls listen once more, for a longer queue: httplib lets only five connections wait, and the sixth would be held
    // up for a second.
    if (port < 0 || ::listen(svr_sock_, SOMAXCONN) != 0)
        return false;
    BeginToListen(fmt::format("{}:{}", address, port));
    return true;
}

Result<Path> CLoopbackServer::StartPrivately()
{
    // The socket lies among the temporary files, because a data folder on a USB stick may not be able to hold one.
    const Result<Path> folder = MakeTemporaryFolder();
    if (!folder)
        return folder.error();
    std::error_code ignored;
    const ScopeExit removeName([&] { std::filesystem::remove_all(*folder, ignored); });

    // sun_path holds about a hundred bytes, so it names the folder by its descriptor.
    const int place = open(folder->c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
    const ScopeExit closePlace([&] { close(place); });
    sockaddr_un address{AF_UNIX};
    fmt::format_to_n(address.sun_path, sizeof address.sun_path - 1, "/proc/self/fd/{}/socket", place);
    svr_sock_ = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const bool isBound = ::bind(svr_sock_, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    m_socketFile = open(address.sun_path, O_PATH | O_CLOEXEC);
    if (!isBound || m_socketFile < 0 || ::listen(svr_sock_, SOMAXCONN) != 0)
        return Error{0, "no socket can be made in " + folder->string()};
    BeginToListen("localhost");
    return Path(fmt::format("/proc/self/fd/{}", m_socketFile));
}

void CLoopbackServer::CutConnection()
{
    shutdown(t_connection, SHUT_RDWR);
}

void CLoopbackServer::BeginToListen(std::string host)
{
    m_host = std::move(host);
    m_listener = std::jthread([this] { Listen(); });
}

// Listen replaces httplib's own function, and refuses strangers before they get a thread. Otherwise a stranger who
// calls thousands of times would hold up the client's orders.
void CLoopbackServer::Listen()
{
    using namespace std::chrono_literals;
    CThreadsOnDemand threads(m_limits.threads);
    while (!m_stop.stop_requested()) {
        const socket_t connection = accept4(svr_sock_, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0) {
            std::this_thread::sleep_for(1ms);  // accept4 fails when the process has no descriptor left: try again soon
        } else if (IsFromOtherUser(connection)) {
            // cutAtOnce frees the port of the connection at once. Otherwise it stays in use for a minute, and strangers
            // could leave no port for the client.
            constexpr linger cutAtOnce{1, 0};
            setsockopt(connection, SOL_SOCKET, SO_LINGER, &cutAtOnce, sizeof cutAtOnce);
            close(connection);
        } else {
            threads.Run([this, connection] { Serve(connection); });
        }
    }
}

// HandleRequest is a template because httplib has also taken the addresses of both ends since 0.15. Nobody here reads
// them.
template <class Stream>
void CLoopbackServer::HandleRequest(Stream& stream)
{
    bool isClosed = false;
    if constexpr (requires { process_request(stream, true, isClosed, nullptr); })
        process_request(stream, true, isClosed, nullptr);
    else
        process_request(stream, "", 0, "", 0, true, isClosed, nullptr);
}

void CLoopbackServer::Serve(socket_t connection)
{
    t_connection = connection;
    const ScopeExit hangUp([&] { close(connection); });
    const std::stop_callback cut(m_stop.get_token(), [&] { shutdown(connection, SHUT_RDWR); });
    constexpr timeval longestWait{socketTimeOutSecs, 0};
    for (const int option : {SO_RCVTIMEO, SO_SNDTIMEO})
        setsockopt(connection, SOL_SOCKET, option, &longestWait, sizeof longestWait);
    CBoundedStream stream(connection, m_limits);
    HandleRequest(stream);
    WipeStack();
}
