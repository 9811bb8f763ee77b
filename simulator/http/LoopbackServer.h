#pragma once

#include "platform/core/Files.h"

#include <httplib.h>
#include <stop_token>
#include <thread>

// An HTTP server for programs of its own user. Programs of others, and pages that call this address by another name,
// get nothing. Requests are limited in size and time, each has a connection of its own, and the server's end cuts them
// all.
class CLoopbackServer : public httplib::Server {
public:
    struct Limits {
        std::size_t threads, longestPath, mostBodyBytes;
        std::chrono::milliseconds longestRequest{10'000};  // time until the last byte of a request has come
    };

    explicit CLoopbackServer(Limits limits);
    ~CLoopbackServer() override;  // waits until all requests have been handled

    bool Start(const char* address);                    // listens at a free port
    const std::string& Host() const { return m_host; }  // "address:port"

    // StartPrivately needs no port, since strangers could use up all ports. It answers the path of a socket that only
    // this process can call. The socket's name lies among the temporary files for a moment, because a data folder on a
    // USB stick may not be able to hold a socket.
    Result<Path> StartPrivately();

    // For functions that handle requests
    std::stop_token Ending() const { return m_stop.get_token(); }
    static void CutConnection();

private:
    void BeginToListen(std::string host);
    void Listen();
    void Serve(socket_t connection);

    const Limits m_limits;
    std::string m_host;
    int m_socketFile = -1;  // descriptor of the private socket, whose name has been deleted
    std::stop_source m_stop;
    std::jthread m_listener;  // declared last, so that the thread and its workers end before the other members go
};
