#pragma once

#include <string_view>

// PASSING_FILE_START and PASSING_FOLDER_START begin the names of files and folders that only the running program needs.
// After a crash the next start removes them.
constexpr const char* PASSING_FILE_START = ".saving-";
constexpr const char* PASSING_FOLDER_START = ".import-";

// True for a name that nothing else may have, because the next start would remove it.
constexpr bool IsPassingName(std::string_view name)
{
    return name.starts_with(PASSING_FILE_START) || name.starts_with(PASSING_FOLDER_START);
}
