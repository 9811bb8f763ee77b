// Readers for everything that comes from outside: files, packages, answers of servers and brokers, and calls from web
// pages.
#pragma once

#include "platform/core/Files.h"

struct Reader {
    CString name;
    std::function<void(cstr bytes)> read;  // aborts the process when it finds a fault
    std::string sample;
};

std::vector<Reader> PageReaders();
std::vector<Reader> FileReaders();
std::vector<Reader> PackageReaders();
std::vector<Reader> MessageReaders();
std::vector<Reader> BrokerReaders();
std::vector<Reader> ScriptReaders();

void Require(bool holds, std::string_view what);

// Makes a reader that writes the bytes into a file, alone in its folder, and lets `load` read it.
Reader FileReader(const char* name, void (*load)(const Path& folder), std::string sample = {});
