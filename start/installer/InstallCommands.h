// "./run /Word value": what an installer has the program do without a window.
#pragma once

#include "platform/core/Result.h"

#include <span>

// InstallOption: a word with its value, which is empty for words that take none.
struct InstallOption {
    CString word, value;
};

// Takes an installer's word, in any letter case, off the front of the arguments, with its value. Nothing when another
// argument stands there.
std::optional<InstallOption> TakeInstallOption(std::span<const char* const>& arguments);

// Runs the options in their order. One that fails is logged and does not hold up the next.
void ProcessInstallCommands(const std::vector<InstallOption>& options);

// Does the whole run: settings, resources and log are opened and closed again. No window, no services.
int RunInstallCommands(const std::vector<InstallOption>& options);
