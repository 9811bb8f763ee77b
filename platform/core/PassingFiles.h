#pragma once

// PASSING_FILE_START begins the names of files that only the running program needs. After a crash the next start
// removes such files.
constexpr const char* PASSING_FILE_START = ".saving-";
