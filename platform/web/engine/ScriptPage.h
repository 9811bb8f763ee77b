// The pages of an engine process. All pages of a process share what they store, in memory only.
#pragma once

#include "platform/web/engine/Messages.h"

class CClient;

void PrepareEngine();  // must be called before the program makes its QApplication

void ServeClient(CClient& client, int number, EngineCall call, QDataStream& values);  // does what the client asks for

// Calls `onShown` once an empty page is shown. Where the engine can't show pages, it ends the process.
void ShowEmptyPage(std::function<void()> onShown);

void WatchFiles(CClient& client);    // tells the client how much of its files has come
void WatchCookies(CClient& client);  // tells the client of each cookie that is set or deleted
