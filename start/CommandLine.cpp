/*
 * Sorts the program's arguments in one pass from left to right, trying install options first, then
 * the launch value, then the two paths, and gathers the rest in `link`.
 */
#include "start/CommandLine.h"

Result<CommandLine> CommandLine::Read(std::span<const char* const> arguments)
{
    CommandLine line;
    const auto next = [&] {
        const CString argument = arguments.front();
        arguments = arguments.subspan(1);
        return argument;
    };
    while (!arguments.empty()) {
        // TakeInstallOption must shorten `arguments` by what it recognises, or this loop would
        // never end.
        if (const std::optional<InstallOption> option = TakeInstallOption(arguments)) {
            line.installOptions.push_back(*option);
            continue;
        }
        const CString argument = next();
        if (argument == "/launchIlvo" || argument == "-launchIlvo") {
            if (!arguments.empty())
                line.launch = "launchIlvo," + next();
            continue;
        }
        Path* const value = argument == "--data"      ? &line.dataFolder
                            : argument == "--picture" ? &line.pictureFile
                                                      : nullptr;
        // Two dashes mark an option, so a misspelt `--dat` ends the start, whereas `-x` goes into
        // the link.
        if (!value && argument.starts_with("--"))
            return Error{0, "unknown option " + argument};
        if (!value)
            line.link += argument + ',';
        else if (!arguments.empty())
            *value = next().c_str();
        else
            return Error{0, argument + " needs a value"};
    }
    return line;
}
