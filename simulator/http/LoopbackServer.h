#pragma once

#include <httplib.h>
#include <stop_token>
#include <thread>

// An HTTP server that other users of the machine can reach, and so trusts nobody: requests are limited in size and
// time, each has a connection of its own, and the server's end cuts them all.
class CLoopbackServer : public httplib::Server {
public:
    struct Limits {
        std::size_t threads, longestPath, mostBodyBytes;
    };

    explicit CLoopbackServer(Limits limits);
    ~CLoopbackServer() override;  // waits for the handlers

    bool Start(const char* address);                    // at a free port
    const std::string& Host() const { return m_host; }  // "address:port"

    // For handlers
    std::stop_token Ending() const { return m_stop.get_token(); }
    static void CutConnection();

private:
    bool process_and_close_socket(socket_t connection) override;

    const Limits m_limits;
    std::string m_host;
    std::stop_source m_stop;
    std::atomic<bool> m_hasEnded = false;
    std::jthread m_listener;  // last: it ends, with all its workers, before the rest goes
};
