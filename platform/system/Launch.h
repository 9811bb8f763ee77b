// Handing things to other programs. Nothing goes through a shell.
#pragma once

#include "platform/core/Files.h"

#include <stop_token>

// The program goes on when we end. It finds `input` on its standard input: what other users may not see is no argument.
bool StartProgram(const Path& program, const std::vector<CString>& arguments = {}, std::string_view input = {});

// For a worker: waits for its end and answers the exit code; nothing when it did not start or crashed. When `stop` is
// asked for, the program is ended.
std::optional<int> RunProgram(const Path& program, const std::vector<CString>& arguments, std::stop_token stop);

// In the user's browser or mail program. Only http, https and mailto: addresses come from pages and servers,
// and other schemes could start anything.
bool OpenDefaultBrowser(cstr url);
bool IsExternalUrl(cstr url);  // true: OpenDefaultBrowser would open it

// OpenSecretAddress is for an address that holds a ticket or a key. All users of the machine can read the browser's
// command line: there stands only the name of a file of our user's own, which sends the browser on and soon goes.
bool OpenSecretAddress(cstr url);

// How many addresses and files were handed to the desktop so far. Without a screen there is no desktop, and they are
// only counted.
int CountHandedToDesktop();

// `tell` is called whenever the desktop has no program for such an address, or its server no port: "http://host:0/".
enum class Unopened { NoProgram, NoServer };
void OnUnopenedAddress(std::function<void(Unopened why)> tell);

// A file or folder that the user chose or we wrote, with the desktop's program for it. Refuses executable files.
bool OpenDocument(const Path& file);
