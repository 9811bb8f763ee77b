#pragma once

#include "platform/core/Files.h"

// Starts the program in a data folder of its own on a paused market, logs the demo user in, and saves a picture of the
// main frame with its first page. Returns the exit code.
int RunForPicture(const Path& pictureFile, cstr link);
