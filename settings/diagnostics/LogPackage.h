#pragma once

#include "platform/core/Files.h"

// The logs of the last days as one packed text, for the broker's support.
Result<> PackLogs(const Path& file);
