// Handing things to other programs. Nothing goes through a shell.
#pragma once

#include "platform/core/Files.h"

// The program goes on when we end.
bool StartProgram(const Path& program, const std::vector<CString>& arguments = {});

// In the user's browser or mail program. Only http, https and mailto: addresses come from pages and servers,
// and other schemes could start anything.
bool OpenDefaultBrowser(cstr url);
bool IsExternalUrl(cstr url);  // one that the above would open

// A file or folder that the user chose or we wrote, with the desktop's program for it. Refuses executable files.
bool OpenDocument(const Path& file);
