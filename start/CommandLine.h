#pragma once

#include "platform/core/Files.h"
#include "start/installer/InstallCommands.h"

#include <span>

struct CommandLine {
    // Reads the program's arguments, without its own name. Fails when an option lacks its value.
    static Result<CommandLine> Read(std::span<const char* const> arguments);

    Path dataFolder;   // folder for the files of this run, given as --data FOLDER
    Path pictureFile;  // file for a picture of the main frame, given as --picture FILE
    // The value of /launchIlvo: holds the login's password and token, and must never be shown.
    CString launch;
    std::vector<InstallOption> installOptions;  // if there are any, the program only runs these, and ends
    CString link;                               // all other arguments, each followed by a comma: "x,tick,2330.TW,"
};
