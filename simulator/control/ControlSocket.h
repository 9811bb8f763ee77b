#pragma once

#include "platform/core/Files.h"

#include <functional>
#include <thread>

// A local socket that takes one command a line and gives one answer a line, to this user only.
class CControlSocket {
public:
    // Runner: carries out a command, and returns the answer. It is called on the socket's thread.
    using Runner = std::function<std::string(std::string_view command)>;

    static Result<std::unique_ptr<CControlSocket>> Open(const Path& file, Runner run);
    ~CControlSocket();

    // CDescriptor: a file descriptor that is closed when the object goes.
    class CDescriptor {
    public:
        explicit CDescriptor(int number = -1)
            : m_number(number)
        {
        }
        CDescriptor(CDescriptor&& other) noexcept { std::swap(m_number, other.m_number); }
        CDescriptor& operator=(CDescriptor&& other) noexcept;
        ~CDescriptor();

        int Get() const { return m_number; }

    private:
        int m_number = -1;
    };

    CControlSocket(Path file, CDescriptor listening, Runner run);

private:
    struct Client {
        CDescriptor socket;
        std::string unread;
    };

    void Serve(std::stop_token stop);
    void Accept();
    bool Answer(Client& client) const;  // answers a client's commands; false: it has gone, or must be cut off

    const Path m_file;
    const CDescriptor m_listening;
    const CDescriptor m_wakeUp;
    const Runner m_run;
    std::vector<Client> m_clients;
    std::jthread m_thread;
};
