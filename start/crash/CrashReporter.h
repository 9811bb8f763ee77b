// Writes the call stack of a crash into the day's report, "velYYYYMMDD.rpt" in the log folder.
#pragma once

#include "platform/core/Files.h"

// Makes a crash write a report before the program dies by the same signal. Call this once, on the main thread.
void InstallCrashReporter(const Path& folder);
