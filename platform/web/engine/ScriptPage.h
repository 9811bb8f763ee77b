// The pages of an engine process. All pages of a process share what they store, in memory only.
#pragma once

#include "platform/core/Guarded.h"
#include "platform/web/engine/Messages.h"

constexpr qsizetype MOST_LETTERS = 4 << 20;  // of a text for the client: a page can hold it up with endless ones

// Must be called before the program makes its QGuiApplication. `client` takes what the client is told.
void PrepareEngine(bool isTrusted, QIODevice& client);

void ServeClient(int number, EngineCall call, QDataStream& values);  // does what the client asks for

void ShowFirstPage();  // tells the client when pages can be shown. Where they can't, ends the process.
inline Guarded<std::map<pid_t, std::time_t>> s_lastUses;  // by a page's process: when the user has acted in it last
