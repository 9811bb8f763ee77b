#pragma once

#include "platform/core/Files.h"

// Writes the logs of the last days into one compressed text file, for the broker's support.
Result<> PackLogs(const Path& file);
