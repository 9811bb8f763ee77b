// The pages of an engine process. All pages of a process share what they store, in memory only.
#pragma once

#include "platform/web/engine/Messages.h"

class CClient;

void PrepareEngine(bool isTrusted);  // must be called before the program makes its QGuiApplication

void ServeClient(CClient& client, int number, EngineCall call, QDataStream& values);  // does what the client asks for

void ShowFirstPage(CClient& client);  // tells the client when pages can be shown. Where they can't, ends the process.
