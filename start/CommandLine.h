#pragma once

#include "platform/core/Files.h"
#include "start/installer/InstallCommands.h"

#include <span>

struct CommandLine {
    // Reads the program's arguments, without its own name. Fails when an option lacks its value.
    static Result<CommandLine> Read(std::span<const char* const> arguments);

    Path dataFolder;   // --data FOLDER
    Path pictureFile;  // --picture FILE
    // The value of /launchIlvo: holds the login's password and token, and must never be shown.
    CString launch;
    std::vector<InstallOption> installOptions;  // if there are any, the program only runs these, and ends
    CString link;                               // all other arguments, each followed by a comma: "x,tick,2330.TW,"
};
