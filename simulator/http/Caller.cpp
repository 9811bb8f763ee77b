#include "simulator/http/Caller.h"

#include "platform/core/ScopeExit.h"

#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <optional>

namespace {

// The user who owns the socket at `end`, for a connection within this machine. Nothing when the kernel knows no such
// socket.
std::optional<uid_t> UserOf(const sockaddr_in& end, const sockaddr_in& otherEnd)
{
    struct {
        nlmsghdr head{sizeof(nlmsghdr) + sizeof(inet_diag_req_v2), SOCK_DIAG_BY_FAMILY, NLM_F_REQUEST, 0, 0};
        inet_diag_req_v2 socket{.sdiag_family = AF_INET, .sdiag_protocol = IPPROTO_TCP, .idiag_states = ~0U};
    } question;
    question.socket.id = {.idiag_sport = end.sin_port,
                          .idiag_dport = otherEnd.sin_port,
                          .idiag_src = {end.sin_addr.s_addr},
                          .idiag_dst = {otherEnd.sin_addr.s_addr},
                          .idiag_cookie = {INET_DIAG_NOCOOKIE, INET_DIAG_NOCOOKIE}};
    struct {
        nlmsghdr head;
        inet_diag_msg socket;
    } answer{};

    // Asks the kernel directly. Its table in /proc is slow to read once a stranger has filled it with connections, and
    // orders would wait.
    const int kernel = socket(AF_NETLINK, SOCK_DGRAM | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    const ScopeExit hangUp([&] { close(kernel); });
    const bool isTold = send(kernel, &question, sizeof question, 0) == sizeof question
                        && recv(kernel, &answer, sizeof answer, 0) == sizeof answer
                        && answer.head.nlmsg_type == SOCK_DIAG_BY_FAMILY && answer.socket.idiag_inode != 0;
    return isTold ? std::optional(answer.socket.idiag_uid) : std::nullopt;
}

// True if the kernel doesn't tell which user has opened a connection: callers can't be checked then, and all are let
// in. Tries this with a connection of our own. If none can be made, returns false, or a stranger could get in by
// occupying all ports.
bool IsKernelSilent()
{
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int client = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const ScopeExit hangUp([&] {
        close(client);
        close(listener);
    });
    sockaddr_in server{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}}, own{};
    socklen_t serverSize = sizeof server, ownSize = sizeof own;
    const auto address = [](sockaddr_in& end) { return reinterpret_cast<sockaddr*>(&end); };
    const bool isConnected = bind(listener, address(server), serverSize) == 0 && listen(listener, 1) == 0
                             && getsockname(listener, address(server), &serverSize) == 0
                             && connect(client, address(server), serverSize) == 0
                             && getsockname(client, address(own), &ownSize) == 0;
    return isConnected && UserOf(own, server) != geteuid();
}

}  // namespace

bool IsFromOtherUser(int connection)
{
    sockaddr_in caller{}, own{};
    socklen_t callerSize = sizeof caller, ownSize = sizeof own;
    if (getpeername(connection, reinterpret_cast<sockaddr*>(&caller), &callerSize) != 0
        || getsockname(connection, reinterpret_cast<sockaddr*>(&own), &ownSize) != 0)
        return true;  // the caller has hung up
    if (caller.sin_family == AF_UNIX)
        return false;  // the caller uses a socket file, which only this user can open
    static const bool isKernelSilent = IsKernelSilent();
    // UserOf returns nothing if the caller has hung up. He then counts as another user, since his request would still
    // be carried out.
    return !isKernelSilent && UserOf(caller, own) != geteuid();
}
