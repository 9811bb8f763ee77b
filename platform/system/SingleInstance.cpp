#include "platform/system/SingleInstance.h"

#include "platform/core/Files.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/Messaging.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

constexpr std::size_t LONGEST_TEXT_BYTES = 64 << 10;
constexpr int WAITING_CALLERS = 16;
constexpr char TEXT_MARK = 'T';  // leads each packet, so that an empty text differs from a hang-up

// A name in the abstract namespace leaves no file behind.
sockaddr_un AddressOf(cstr name)
{
    sockaddr_un address{.sun_family = AF_UNIX};
    name.copy(address.sun_path + 1, sizeof(address.sun_path) - 1);
    return address;
}

void LimitWaiting(int socket)
{
    constexpr timeval patience{.tv_sec = 2};
    setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
}

// Such names are open to all users of the machine, so both sides check the other.
bool IsOwnUser(int socket)
{
    ucred peer{};
    socklen_t length = sizeof peer;
    return getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &length) == 0 && peer.uid == getuid();
}

std::optional<CString> ReceiveText(int caller)
{
    std::string packet(1 + LONGEST_TEXT_BYTES, '\0');
    LimitWaiting(caller);
    const ssize_t length = IsOwnUser(caller) ? recv(caller, packet.data(), packet.size(), 0) : 0;
    return length > 0 ? std::optional<CString>(packet.substr(1, length - 1)) : std::nullopt;
}

}  // namespace

CSingleInstance::CSingleInstance()
    : m_name(fmt::format("pelmkorvan-{}-{}", getuid(), DataFolderHash().c_str()))
    , m_socket(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0))
{
    const sockaddr_un address = AddressOf(m_name);
    if (bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        listen(m_socket, WAITING_CALLERS);
    else
        m_isFirst = errno != EADDRINUSE;
}

CSingleInstance::~CSingleInstance()
{
    shutdown(m_socket, SHUT_RDWR);  // ends the listener's wait
    m_listener = {};
    close(m_socket);
}

void CSingleInstance::Listen(std::function<void(cstr)> received)
{
    if (!m_isFirst || m_received)
        return;
    m_received = std::make_shared<std::function<void(cstr)>>(std::move(received));
    m_listener = std::jthread([listening = m_socket, handler = std::weak_ptr(m_received)] {
        for (int caller; (caller = TEMP_FAILURE_RETRY(accept4(listening, nullptr, nullptr, SOCK_CLOEXEC))) >= 0;
             close(caller))
            if (const std::optional<CString> text = ReceiveText(caller))
                PostCall([handler, text] {
                    if (const auto tell = handler.lock())
                        (*tell)(*text);
                });
    });
}

bool CSingleInstance::SendToFirst(cstr text) const
{
    const int first = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    const ScopeExit closing([&] { close(first); });
    LimitWaiting(first);
    const sockaddr_un address = AddressOf(m_name);
    const std::string packet = TEXT_MARK + text;
    return text.size() <= LONGEST_TEXT_BYTES
           && connect(first, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 && IsOwnUser(first)
           && send(first, packet.data(), packet.size(), MSG_NOSIGNAL) == std::ssize(packet);
}
