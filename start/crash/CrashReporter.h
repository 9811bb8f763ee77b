// Writes the call stack of a crash into the day's report, "velYYYYMMDD.rpt" in the log folder.
#pragma once

#include "platform/core/Files.h"

// Call this once, on the main thread. The program still dies by the same signal.
void InstallCrashReporter(const Path& folder);
