#pragma once

#include "platform/core/String.h"

// The drawings of a tab, "[symbol]tool:area:...|tool:area:...[symbol]...", from a page of that version to ours.
CString UpgradeDrawings(cstr store, int version);
