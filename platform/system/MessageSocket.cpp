/*
 * Passes texts between processes as single packets over Unix sockets. A receiver locks a file that
 * belongs to its name, listens at a random address and writes that address into the file, where a
 * sender reads it. The receiver's thread takes one connection at a time, reads one packet and
 * hands on the text with its connection. Whoever gets them can answer through Confirm, for which
 * DeliverToName waits. The connection closes when the last owner of the CCaller lets go.
 */
#include "platform/system/MessageSocket.h"

#include "platform/core/Files.h"
#include "platform/core/ScopeExit.h"

#include <fcntl.h>
#include <random>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

constexpr int WAITING_CALLERS = 16;
constexpr char TEXT_MARK = 'T';  // first byte of each packet, so that an empty text differs from a closed connection

Path LockFile(cstr name)
{
    return DataFolder() / (name + ".lock").c_str();
}

CString NewAddress()
{
    std::random_device random;
    return fmt::format("pelmkorvan-{}-{}-{:08x}{:08x}", getuid(), DataFolderHash(), random(), random());
}

// An address in the abstract namespace, which leaves no file behind.
sockaddr_un AbstractAddress(cstr text)
{
    // The zero byte left at the start of sun_path puts the name into the abstract namespace. Bind
    // and connect both pass the whole structure, so the zeros after the text belong to the name
    // and must be the same on both sides.
    sockaddr_un address{.sun_family = AF_UNIX};
    text.copy(address.sun_path + 1, sizeof(address.sun_path) - 1);
    return address;
}

int OpenSocket()
{
    constexpr timeval patience{.tv_sec = 2};
    const int opened = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    // Limits the time for sending and for connecting, both to two seconds.
    setsockopt(opened, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    return opened;
}

// The kernel supplies the peer's user, so the other side cannot claim to be someone else.
bool IsOwnUser(int socket)
{
    ucred peer{};
    socklen_t length = sizeof peer;
    return getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &length) == 0 && peer.uid == getuid();
}

bool Connect(int socket, cstr name)
{
    const sockaddr_un address = AbstractAddress(ReadFile(LockFile(name)).value_or({}));
    // The owner of the address is known only after connecting, but is still checked before any
    // text is sent.
    return connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 && IsOwnUser(socket);
}

void SetPatience(int socket, std::chrono::milliseconds patience)
{
    // 1500 ms becomes 1 s and 500000 µs. Zero would mean waiting without limit, so the patience
    // must be above it.
    const timeval time{patience.count() / 1000, patience.count() % 1000 * 1000};
    setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &time, sizeof time);
}

bool Send(int socket, cstr name, cstr text)
{
    const std::string packet = TEXT_MARK + text;
    // MSG_NOSIGNAL turns a connection closed by the receiver into a failed send instead of a
    // SIGPIPE that ends the process.
    return text.size() <= LONGEST_MESSAGE_BYTES && Connect(socket, name)
           && send(socket, packet.data(), packet.size(), MSG_NOSIGNAL) == std::ssize(packet);
}

}  // namespace

CCaller::~CCaller()
{
    close(m_socket);
}

std::optional<CString> CCaller::ReceiveText() const
{
    // One thread serves all callers, so one that connects and stays silent may hold it up only
    // this long.
    SetPatience(m_socket, std::chrono::seconds(2));
    std::string packet(1 + LONGEST_MESSAGE_BYTES, '\0');
    const ssize_t length = IsOwnUser(m_socket) ? recv(m_socket, packet.data(), packet.size(), 0) : 0;
    // The packet "T2330" has length 5 and gives "2330"; "T" alone gives an empty text. Length 0
    // means that the caller closed without sending, as HasReceiver does.
    return length > 0 ? std::optional<CString>(packet.substr(1, length - 1)) : std::nullopt;
}

void CCaller::Confirm() const
{
    // Does not wait, because the caller may be gone or slow and this can run on the main thread.
    send(m_socket, &TEXT_MARK, 1, MSG_NOSIGNAL | MSG_DONTWAIT);
}

// Takes the name, unless another program has it. In a data folder that can only be read no lock is possible: then any
// client may take the name.
CMessageReceiver::CMessageReceiver(cstr name)
{
    (void)MakeFolders(DataFolder());
    // O_CLOEXEC keeps the descriptor from programs started later, which would otherwise hold the
    // lock after this one ends.
    m_lockFile = open(LockFile(name).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    m_isNameTaken = flock(m_lockFile, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (m_isNameTaken)
        return;
    m_socket = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    const CString text = NewAddress();
    const sockaddr_un address = AbstractAddress(text);
    // The address is written only once the socket listens, so whoever reads it can connect at
    // once. Callers then queue until Start accepts them.
    if (bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0
        && listen(m_socket, WAITING_CALLERS) == 0 && ftruncate(m_lockFile, 0) == 0)
        (void)!pwrite(m_lockFile, text.data(), text.size(), 0);
}

CMessageReceiver::~CMessageReceiver()
{
    shutdown(m_socket, SHUT_RDWR);  // wakes the thread, which is waiting for texts, so that it can end
    // Assigning an empty jthread joins the old one. The socket is closed only after that, since
    // its number could be reused while the thread still accepts on it.
    m_thread = {};
    close(m_socket);
    close(m_lockFile);
}

void CMessageReceiver::Start(std::function<void(CString)> received)
{
    Start([received = std::move(received)](CString text, const std::shared_ptr<const CCaller>&) {
        received(std::move(text));
    });
}

void CMessageReceiver::Start(std::function<void(CString, std::shared_ptr<const CCaller>)> received)
{
    if (m_isNameTaken || m_thread.joinable())
        return;
    m_thread = std::jthread([listening = m_socket, received = std::move(received)] {
        for (int socket; (socket = TEMP_FAILURE_RETRY(accept4(listening, nullptr, nullptr, SOCK_CLOEXEC))) >= 0;) {
            auto caller = std::make_shared<const CCaller>(socket);
            if (std::optional<CString> text = caller->ReceiveText())
                received(*std::move(text), std::move(caller));
        }
    });
}

bool SendMessageToName(cstr name, cstr text)
{
    const int receiver = OpenSocket();
    const ScopeExit closing([&] { close(receiver); });
    return Send(receiver, name, text);
}

bool DeliverToName(cstr name, cstr text, std::chrono::milliseconds patience)
{
    const int receiver = OpenSocket();
    const ScopeExit closing([&] { close(receiver); });
    SetPatience(receiver, patience);
    char answer = 0;
    // The patience covers only the wait for the answer. A receiver that closes without Confirm
    // makes recv return 0, which counts as not delivered.
    return Send(receiver, name, text) && recv(receiver, &answer, 1, 0) == 1;
}

bool HasReceiver(cstr name)
{
    const int receiver = OpenSocket();
    const ScopeExit closing([&] { close(receiver); });
    return Connect(receiver, name);
}
