// Hands addresses and files to other programs. Nothing goes through a shell.
#pragma once

#include "platform/core/Files.h"

#include <stop_token>

// Starts a program that goes on when this one ends. It reads `input` from its standard input. Secrets must go there:
// all users of the machine can read the arguments.
bool StartProgram(const Path& program, const std::vector<CString>& arguments = {}, std::string_view input = {});

// Runs a program and waits for its end, so it is for worker threads. Returns the exit code; nullopt when the program
// did not start or crashed. A request of `stop` ends the program.
std::optional<int> RunProgram(const Path& program, const std::vector<CString>& arguments, std::stop_token stop,
                              std::string_view input = {});

// Opens an address in the user's browser or mail program. Only http, https and mailto are allowed: addresses come from
// pages and servers, and other schemes could start any program.
bool OpenDefaultBrowser(cstr url);
bool IsExternalUrl(cstr url);  // true: OpenDefaultBrowser would open it

// OpenSecretAddress opens an address that holds a ticket or a key. All users of the machine can read the browser's
// command line, so the browser only gets the name of a private file, which leads it to the address and is soon deleted.
bool OpenSecretAddress(cstr url);

// How many addresses and files were handed to the desktop so far. Without a screen there is no desktop: they are only
// counted.
int CountHandedToDesktop();

// Unopened: why an address could not be opened. NoProgram: the desktop has no program for it. NoServer: its port is 0,
// as in "http://host:0/". OnUnopenedAddress sets the function that is told.
enum class Unopened { NoProgram, NoServer };
void OnUnopenedAddress(std::function<void(Unopened why)> tell);

// Opens a file or folder in the desktop's program for it. Only for files that the user chose or this program wrote;
// refuses executable files.
bool OpenDocument(const Path& file);
