#include "platform/system/MessageSocket.h"

#include "platform/core/ScopeExit.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

constexpr int WAITING_CALLERS = 16;
constexpr char TEXT_MARK = 'T';  // leads each packet, so that an empty text differs from a hang-up

// A name in the abstract namespace leaves no file behind.
sockaddr_un AddressOf(cstr name)
{
    sockaddr_un address{.sun_family = AF_UNIX};
    name.copy(address.sun_path + 1, sizeof(address.sun_path) - 1);
    return address;
}

int OpenSocket()
{
    constexpr timeval patience{.tv_sec = 2};
    const int opened = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    setsockopt(opened, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);  // also limits connecting
    return opened;
}

bool IsOwnUser(int socket)
{
    ucred peer{};
    socklen_t length = sizeof peer;
    return getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &length) == 0 && peer.uid == getuid();
}

bool Connect(int socket, cstr name)
{
    const sockaddr_un address = AddressOf(name);
    return connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 && IsOwnUser(socket);
}

std::optional<CString> ReceiveText(int caller)
{
    constexpr timeval patience{.tv_sec = 2};
    setsockopt(caller, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    std::string packet(1 + LONGEST_MESSAGE_BYTES, '\0');
    const ssize_t length = IsOwnUser(caller) ? recv(caller, packet.data(), packet.size(), 0) : 0;
    return length > 0 ? std::optional<CString>(packet.substr(1, length - 1)) : std::nullopt;
}

}  // namespace

CMessageReceiver::CMessageReceiver(cstr name)
    : m_socket(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0))
{
    const sockaddr_un address = AddressOf(name);
    if (bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        listen(m_socket, WAITING_CALLERS);
    else
        m_isNameTaken = errno == EADDRINUSE;
}

CMessageReceiver::~CMessageReceiver()
{
    shutdown(m_socket, SHUT_RDWR);  // ends the thread's wait
    m_thread = {};
    close(m_socket);
}

void CMessageReceiver::Start(std::function<void(CString)> received)
{
    if (m_isNameTaken || m_thread.joinable())
        return;
    m_thread = std::jthread([listening = m_socket, received = std::move(received)] {
        for (int caller; (caller = TEMP_FAILURE_RETRY(accept4(listening, nullptr, nullptr, SOCK_CLOEXEC))) >= 0;) {
            if (std::optional<CString> text = ReceiveText(caller))
                received(*std::move(text));
            close(caller);
        }
    });
}

bool SendMessageToName(cstr name, cstr text)
{
    const int receiver = OpenSocket();
    const ScopeExit closing([&] { close(receiver); });
    const std::string packet = TEXT_MARK + text;
    return text.size() <= LONGEST_MESSAGE_BYTES && Connect(receiver, name)
           && send(receiver, packet.data(), packet.size(), MSG_NOSIGNAL) == std::ssize(packet);
}

bool HasReceiver(cstr name)
{
    const int receiver = OpenSocket();
    const ScopeExit closing([&] { close(receiver); });
    return Connect(receiver, name);
}
