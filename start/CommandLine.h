#pragma once

#include "platform/core/Files.h"
#include "start/installer/InstallCommands.h"

#include <span>

struct CommandLine {
    // `arguments` come without the program's own name. Fails when one of our options lacks its value.
    static Result<CommandLine> Read(std::span<const char* const> arguments);

    Path dataFolder;   // --data FOLDER
    Path pictureFile;  // --picture FILE
    CString launch;    // /launchIlvo VALUE, as a command: data for the broker's login, never to be shown
    std::vector<InstallOption> installOptions;  // with one of these options the program does only that, and ends
    CString link;                               // all other arguments, each followed by a comma: "x,tick,2330.TW,"
};
