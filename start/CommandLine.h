#pragma once

#include "platform/core/Files.h"
#include "start/installer/InstallCommands.h"

#include <span>

struct CommandLine {
    // Without the program's own name. Fails for an option of ours that lacks its value.
    static Result<CommandLine> Read(std::span<const char* const> arguments);

    Path dataFolder;   // --data FOLDER
    Path pictureFile;  // --picture FILE
    CString launch;    // /launchIlvo VALUE, as a command: data for the broker's login, never to be shown
    std::vector<InstallOption> installOptions;  // with one of them the program does that, and ends
    CString link;                               // all other arguments, each followed by a comma: "x,tick,2330.TW,"
};
