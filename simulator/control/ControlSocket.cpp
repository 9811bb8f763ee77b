#include "simulator/control/ControlSocket.h"

#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

using CDescriptor = CControlSocket::CDescriptor;

constexpr std::size_t MOST_LINE_BYTES = 64 << 10;
constexpr std::size_t MOST_CLIENTS = 16;
constexpr timeval SEND_TIMEOUT{2, 0};

CDescriptor NewSocket()
{
    return CDescriptor(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
}

Error SystemError(const Path& file)
{
    return {.detail = fmt::format("cannot open {}: {}", file.string(), std::strerror(errno))};
}

bool SendLine(const CDescriptor& socket, std::string line)
{
    line += '\n';
    return send(socket.Get(), line.data(), line.size(), MSG_NOSIGNAL) == std::ssize(line);
}

}  // namespace

CDescriptor& CDescriptor::operator=(CDescriptor&& other) noexcept
{
    std::swap(m_number, other.m_number);
    return *this;
}

CDescriptor::~CDescriptor()
{
    if (m_number >= 0)
        close(m_number);
}

Result<std::unique_ptr<CControlSocket>> CControlSocket::Open(const Path& file, Runner run)
{
    // Names the folder by its descriptor, because a socket's address has room for only about a hundred bytes.
    const CDescriptor folder(open(file.parent_path().c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC));
    sockaddr_un address{AF_UNIX};
    fmt::format_to_n(address.sun_path, sizeof address.sun_path - 1, "/proc/self/fd/{}/{}", folder.Get(),
                     file.filename().string());
    const auto* anyAddress = reinterpret_cast<const sockaddr*>(&address);

    if (connect(NewSocket().Get(), anyAddress, sizeof address) == 0)
        return Error{.detail = file.string() + " is served by another process"};
    unlink(file.c_str());
    CDescriptor listening = NewSocket();
    if (bind(listening.Get(), anyAddress, sizeof address) != 0 || listen(listening.Get(), MOST_CLIENTS) != 0)
        return SystemError(file);
    return std::make_unique<CControlSocket>(file, std::move(listening), std::move(run));
}

CControlSocket::CControlSocket(Path file, CDescriptor listening, Runner run)
    : m_file(std::move(file))
    , m_listening(std::move(listening))
    , m_wakeUp(eventfd(0, EFD_CLOEXEC))
    , m_run(std::move(run))
    , m_thread([this](std::stop_token stop) { Serve(stop); })
{
}

CControlSocket::~CControlSocket()
{
    unlink(m_file.c_str());
}

void CControlSocket::Serve(std::stop_token stop)
{
    const std::stop_callback wakeUp(stop, [this] { eventfd_write(m_wakeUp.Get(), 1); });
    while (!stop.stop_requested()) {
        std::vector<pollfd> watched;
        for (const Client& client : m_clients)
            watched.push_back({client.socket.Get(), POLLIN});
        watched.push_back({m_wakeUp.Get(), POLLIN});
        watched.push_back({m_listening.Get(), POLLIN});
        if (poll(watched.data(), watched.size(), -1) <= 0)
            continue;

        for (std::size_t i = m_clients.size(); i-- > 0;) {
            if (watched[i].revents != 0 && !Answer(m_clients[i]))
                m_clients.erase(m_clients.begin() + static_cast<std::ptrdiff_t>(i));
        }
        if (watched.back().revents != 0)
            Accept();
    }
}

void CControlSocket::Accept()
{
    CDescriptor socket(accept4(m_listening.Get(), nullptr, nullptr, SOCK_CLOEXEC));
    ucred peer{};
    socklen_t size = sizeof peer;
    const bool isOwnUser =
        getsockopt(socket.Get(), SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == geteuid();
    if (!isOwnUser || m_clients.size() == MOST_CLIENTS)
        return;
    setsockopt(socket.Get(), SOL_SOCKET, SO_SNDTIMEO, &SEND_TIMEOUT, sizeof SEND_TIMEOUT);
    m_clients.push_back({std::move(socket)});
}

bool CControlSocket::Answer(Client& client) const
{
    char bytes[4096];
    const ssize_t count = recv(client.socket.Get(), bytes, sizeof bytes, 0);
    if (count <= 0)
        return false;
    client.unread.append(bytes, count);

    for (std::size_t end; (end = client.unread.find('\n')) != std::string::npos; client.unread.erase(0, end + 1)) {
        if (!SendLine(client.socket, m_run(std::string_view(client.unread).substr(0, end))))
            return false;
    }
    if (client.unread.size() <= MOST_LINE_BYTES)
        return true;
    SendLine(client.socket, "error the line is too long");
    return false;
}
