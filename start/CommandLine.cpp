#include "start/CommandLine.h"

Result<CommandLine> CommandLine::Read(std::span<const char* const> arguments)
{
    CommandLine line;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const CString argument = arguments[i];
        if (argument == "/launchIlvo" || argument == "-launchIlvo") {
            if (++i < arguments.size())
                line.launch = CString("launchIlvo,") + arguments[i];
            continue;
        }
        Path* const value = argument == "--data"      ? &line.dataFolder
                            : argument == "--picture" ? &line.pictureFile
                                                      : nullptr;
        if (!value && argument.starts_with("--"))
            return Error{0, "unknown option " + argument};
        if (!value)
            line.link += argument + ',';
        else if (++i < arguments.size())
            *value = arguments[i];
        else
            return Error{0, argument + " needs a value"};
    }
    return line;
}
