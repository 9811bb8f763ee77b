/*
 * Serves one connection at a time on a loopback port that the system picks. Each connection brings
 * one request, which is read in full, recorded and answered with the bytes last given to Say; then
 * the server hangs up, stays silent or repeats itself. The script and the requests are shared
 * between the test and the server's thread, so both are guarded.
 */
#include "tests/plugin/ScriptedServer.h"

#include <netinet/in.h>
#include <unistd.h>

namespace {

bool ReadMore(int connection, std::string& bytes)
{
    char buffer[4096];
    const ssize_t count = read(connection, buffer, sizeof buffer);
    bytes.append(buffer, std::max<ssize_t>(count, 0));
    return count > 0;
}

bool Write(int connection, std::string_view bytes)
{
    // Without MSG_NOSIGNAL, writing to a client that has hung up would end the whole test program
    // with SIGPIPE.
    return send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
}

}  // namespace

CScriptedServer::CScriptedServer()
    : m_socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* name = reinterpret_cast<sockaddr*>(&address);
    if (bind(m_socket, name, size) != 0 || listen(m_socket, SOMAXCONN) != 0 || getsockname(m_socket, name, &size) != 0)
        throw std::runtime_error("no port on the loopback address");
    m_port = ntohs(address.sin_port);
    m_thread = std::jthread([this] {
        for (int connection; (connection = accept(m_socket, nullptr, nullptr)) >= 0; close(connection))
            Serve(connection);
    });
}

CScriptedServer::~CScriptedServer()
{
    // This makes the waiting accept fail, which ends the thread's loop. The socket is closed only
    // after the join, so the thread never uses a number that has been given away.
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    close(m_socket);
}

std::string CScriptedServer::Http(std::string_view body, std::string_view headers)
{
    return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n{}\r\n{}", body.size(), headers, body);
}

void CScriptedServer::Serve(int connection)
{
    constexpr std::string_view headEnd = "\r\n\r\n";
    CString bytes;
    while (!bytes.Contains(headEnd)) {
        if (!ReadMore(connection, bytes))
            return;
    }
    Request request{Split(bytes, ' ').at(1), {bytes.substr(bytes.find(headEnd) + headEnd.size())}};
    for (cstr line : Split(bytes.Left(bytes.Find(headEnd)), '\n'))
        request.envelope.headers[line.Left(line.Find(':'))] = Trimmed(line.Mid(line.Find(':') + 1));
    while (std::ssize(request.envelope.bytes) < ToInt(request.envelope.headers["Content-Length"])) {
        if (!ReadMore(connection, request.envelope.bytes))
            return;
    }
    // Recorded before the answer goes out, so a client that has its reply, or waits for one in
    // vain, finds its request here.
    m_requests.With([&](auto& requests) { requests.push_back(request); });

    const auto [answer, then] = m_script.Get();
    Write(connection, answer);
    while (then == Then::Repeat && Write(connection, CString(answer).Right(1 << 16)))
        continue;
    while (then == Then::StaySilent && ReadMore(connection, bytes))
        continue;
}
