#pragma once

// Start of the names of files that only the running program needs: after a crash the next start removes them.
constexpr const char* PASSING_FILE_START = ".saving-";
