#pragma once

#include "platform/web/engine/ScriptPage.h"

#include <QFile>
#include <fcntl.h>
#include <unistd.h>

// CClient is the client, at the other end of the standard streams. When it ends, so does this process.
class CClient {
public:
    static constexpr qsizetype MOST_LETTERS = 4 << 20;  // of a text: a page can hold the client up with endless ones

    CClient()
    {
        Open(m_input, STDIN_FILENO, QIODevice::ReadOnly);
        Open(m_output, STDOUT_FILENO, QIODevice::WriteOnly);
    }

    int GetInput() const { return m_input.handle(); }

    template <class... Values>
    void Tell(int page, EngineReport report, const Values&... values)
    {
        WriteMessage(m_output, page, report, values...);
    }

    // Waits for the client's next call and serves it.
    void Hear()
    {
        QDataStream stream(&m_input);
        const auto [message] = Read<QByteArray>(stream);
        if (stream.status() != QDataStream::Ok)
            _exit(EXIT_SUCCESS);
        QDataStream values(message);
        const auto [page, call] = Read<int, EngineCall>(values);
        ServeClient(*this, page, call, values);
    }

private:
    // Keeps a standard stream from the processes of the pages, which would inherit it and could speak to the client.
    static void Open(QFile& file, int stream, QIODevice::OpenMode mode)
    {
        if (!file.open(fcntl(stream, F_DUPFD_CLOEXEC, STDERR_FILENO + 1), mode | QIODevice::Unbuffered))
            _exit(EXIT_FAILURE);
        const int nothing = open("/dev/null", O_RDWR | O_CLOEXEC);
        dup2(nothing, stream);
        close(nothing);
    }

    QFile m_input, m_output;
};
