// PATIENCE: how much longer than usual a test waits before it gives up, since a sanitizer makes the program slower.
#pragma once

#include "platform/core/FreedMemory.h"

#ifdef WATCHES_FREED_MEMORY
constexpr int PATIENCE = 10;
#else
constexpr int PATIENCE = 1;
#endif
