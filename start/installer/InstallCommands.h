// Commands that an installer has the program run without a window: "./run /Word value".
#pragma once

#include "platform/core/Result.h"

#include <span>

// InstallOption: a word with its value, which is empty for words that take none.
struct InstallOption {
    CString word, value;
};

// Removes a command and its value from the front of `arguments`, and returns them. nullopt if the first argument is no
// command. Ignores upper and lower case.
std::optional<InstallOption> TakeInstallOption(std::span<const char* const>& arguments);

// Runs the options in their order. One that fails is logged and does not hold up the next.
void ProcessInstallCommands(const std::vector<InstallOption>& options);

// Runs the program for these options only: opens settings, resources and log, and closes them again. Returns the exit
// code.
int RunInstallCommands(const std::vector<InstallOption>& options);
