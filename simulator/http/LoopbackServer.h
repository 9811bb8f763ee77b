#pragma once

#include "platform/core/Files.h"

#include <httplib.h>
#include <stop_token>
#include <thread>

// An HTTP server for programs of its own user. It refuses programs of other users, and web pages that call it by
// another name. Requests are limited in size and time. Each has a connection of its own, which is cut when the server
// ends.
class CLoopbackServer : public httplib::Server {
public:
    struct Limits {
        std::size_t threads, longestPath, mostBodyBytes;
        std::chrono::milliseconds longestRequest{10'000};  // time until the last byte of a request has come
    };

    explicit CLoopbackServer(Limits limits);
    ~CLoopbackServer() override;  // waits until all requests have been handled

    bool Start(const char* address);                    // listens at a free port
    const std::string& Host() const { return m_host; }  // the server's address, as "address:port"

    // StartPrivately listens at a socket file instead of a port, because strangers could use up all ports. Returns the
    // path of the socket, which only this process can call.
    Result<Path> StartPrivately();

    // Asks functions that handle requests to stop, because the server ends.
    std::stop_token Ending() const { return m_stop.get_token(); }
    static void CutConnection();

private:
    void BeginToListen(std::string host);
    void Listen();
    void Serve(socket_t connection);
    template <class Stream>
    void HandleRequest(Stream& stream);

    const Limits m_limits;
    std::string m_host;
    int m_socketFile = -1;  // descriptor of the private socket, whose name has been deleted
    std::stop_source m_stop;
    std::jthread m_listener;  // accepts connections; declared last, so that it ends before the members that it uses
};
