#pragma once

#include "platform/web/engine/Messages.h"

#include <QFile>

// CClient: the client, which reads what this process writes.
class CClient : public QFile {
public:
    static constexpr qsizetype MOST_LETTERS = 4 << 20;  // of a text: a page can hold the client up with endless ones

    template <class... Values>
    void Tell(int page, EngineReport report, const Values&... values)
    {
        WriteMessage(*this, page, report, values...);
    }
};
