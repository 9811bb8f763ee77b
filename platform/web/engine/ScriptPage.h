// The pages of an engine process. All pages of a process share what they store, in memory only.
#pragma once

#include "platform/web/engine/Messages.h"

class CClient;

void PrepareEngine();  // must be called before the program makes its QApplication

void ServePage(CClient& client, int number, EngineCall call, QDataStream& values);  // serves a call for one page

// Calls `onShown` once an empty page is shown. Where the engine can't show pages, it ends the process.
void ShowEmptyPage(std::function<void()> onShown);

// `tell` hears how much of each file has come that the client takes, by the number that it got from OnFile.
void WatchFiles(std::function<void(int file, int percent)> tell);
void DropFile(int file);

// `text`: a cookie as in the header "Set-Cookie", with the domain.
void SetCookie(const QUrl& site, const QByteArray& text);
void WatchCookies(std::function<void(const QByteArray& text)> tell);  // a deleted cookie has expired
void ForgetCookies();  // for open pages, which would go on sending them after the user has logged out
