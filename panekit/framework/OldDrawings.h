#pragma once

#include "platform/core/String.h"

// Converts the stored drawings of a tab from an older page version. Format:
// "[symbol]tool:area:...|tool:area:...[symbol]...".
CString UpgradeDrawings(cstr store, int version);
