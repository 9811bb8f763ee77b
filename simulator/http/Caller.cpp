#include "simulator/http/Caller.h"

#include "platform/core/ScopeExit.h"

#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

bool IsFromOtherUser(int connection)
{
    sockaddr_in caller{}, own{};
    socklen_t callerSize = sizeof caller, ownSize = sizeof own;
    if (getpeername(connection, reinterpret_cast<sockaddr*>(&caller), &callerSize) != 0
        || getsockname(connection, reinterpret_cast<sockaddr*>(&own), &ownSize) != 0)
        return true;  // the caller has hung up

    struct {
        nlmsghdr head{sizeof(nlmsghdr) + sizeof(inet_diag_req_v2), SOCK_DIAG_BY_FAMILY, NLM_F_REQUEST, 0, 0};
        inet_diag_req_v2 socket{.sdiag_family = AF_INET, .sdiag_protocol = IPPROTO_TCP, .idiag_states = ~0U};
    } question;
    question.socket.id = {.idiag_sport = caller.sin_port,
                          .idiag_dport = own.sin_port,
                          .idiag_src = {caller.sin_addr.s_addr},
                          .idiag_dst = {own.sin_addr.s_addr},
                          .idiag_cookie = {INET_DIAG_NOCOOKIE, INET_DIAG_NOCOOKIE}};
    struct {
        nlmsghdr head;
        inet_diag_msg socket;
    } answer{};

    // kernel: its table in /proc says the same, but is slow to read once a stranger has filled it with connections, and
    // orders would wait.
    const int kernel = socket(AF_NETLINK, SOCK_DGRAM | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    const ScopeExit hangUp([&] { close(kernel); });
    const bool isTold = send(kernel, &question, sizeof question, 0) == sizeof question
                        && recv(kernel, &answer, sizeof answer, 0) == sizeof answer
                        && answer.head.nlmsg_type == SOCK_DIAG_BY_FAMILY;
    return isTold && (answer.socket.idiag_uid != geteuid() || answer.socket.idiag_inode == 0);
}
