// Everything that reads what comes from outside: files, packages, answers of servers and brokers, and what pages say.
#pragma once

#include "platform/core/Files.h"

struct Reader {
    CString name;
    std::function<void(cstr bytes)> read;  // aborts when the outcome cannot be right
    std::string sample;
};

std::vector<Reader> PageReaders();
std::vector<Reader> FileReaders();
std::vector<Reader> PackageReaders();
std::vector<Reader> MessageReaders();
std::vector<Reader> BrokerReaders();
std::vector<Reader> ScriptReaders();

void Require(bool holds, std::string_view what);

// Makes a reader that puts the bytes into a file of an otherwise empty folder.
Reader FileReader(const char* name, void (*load)(const Path& folder), std::string sample = {});
